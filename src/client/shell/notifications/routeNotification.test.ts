/*
 * Checks where each kind of notification leads and how the actor's name is cut from its text.
 * Records pass through the real conversion to items first, so the cases also depend on
 * `toNotificationItem`.
 */
import { expect, test } from 'vitest';
import { toNotificationItem } from '#/services/state/notificationActions.ts';
import type { NotificationItem } from '#/services/state/notifications.ts';
import type { NotificationRecord } from '#/shared/wire/notifications.ts';
import { routeNotification, withoutActor } from './routeNotification.ts';

/**
 * Name and username differ on purpose of the text cases below, where either form may open the
 * sentence.
 */
const actor = { id: 'usr_2', username: 'obi', name: 'Obi Ade', avatar: 'obi.jpg', isVerified: false };
/**
 * The overrides are spread last, so each case states only what differs from a like of a post with
 * no post id.
 */
const item = (record: Partial<NotificationRecord>): NotificationItem =>
  toNotificationItem({
    id: 'n',
    text: '',
    commentId: null,
    mediaThumbnail: null,
    isRead: true,
    createdAt: 0,
    actor,
    postId: null,
    isReel: false,
    type: 'like',
    targetType: 'post',
    targetId: '',
    ...record,
  });

/**
 * Shared by the cases about comments. Where a case sets `postId` or `type` itself, the order of
 * the spread decides which value wins.
 */
const comment = { targetType: 'comment', targetId: 'cmt_1', commentId: 'cmt_1', postId: 'post_1' } as const;

// A reel is recognised by either sign: `reel_1` without the flag, or `clip_1` with `isReel` set. A
// tip on a profile targets `usr_1` but opens the actor, `usr_2`. When a comment has no post id, a
// tip leads to the wallet and a like to Home.
test.each<[string, Partial<NotificationRecord>, object]>([
  ['a follow', { type: 'follow', targetType: 'profile', targetId: 'usr_2' }, { to: 'profile', creator: { id: 'usr_2' } }],
  ['a tip', { type: 'tip', targetType: 'profile', targetId: 'usr_1' }, { to: 'profile', creator: { id: 'usr_2' } }],
  ['a follow by a deleted user', { type: 'follow', targetType: 'profile', targetId: 'usr_2', actor: null }, { to: 'home' }],
  ['a comment', { type: 'comment', targetId: 'post_1', postId: 'post_1' }, { to: 'post', id: 'post_1', comments: true }],
  ['a reply', { type: 'comment', ...comment }, { to: 'post', id: 'post_1', comments: true, commentId: 'cmt_1' }],
  ['a liked comment', { type: 'like', ...comment }, { to: 'post', id: 'post_1', comments: true, commentId: 'cmt_1' }],
  ['a tip on a comment', { type: 'tip', ...comment }, { to: 'post', id: 'post_1', comments: true, commentId: 'cmt_1' }],
  ['a tip on a comment in the journal', { type: 'tip', ...comment, postId: null }, { to: 'wallet' }],
  ['a like of a deleted comment', { type: 'like', ...comment, postId: null }, { to: 'home' }],
  ['a comment on a reel', { type: 'comment', targetId: 'reel_1', postId: 'reel_1' }, { to: 'reel', id: 'reel_1' }],
  ['a reply under a reel', { type: 'comment', ...comment, postId: 'clip_1', isReel: true }, { to: 'reel', id: 'clip_1' }],
  ['a liked reel', { targetType: 'reel', targetId: 'reel_1', postId: 'reel_1', isReel: true }, { to: 'reel', id: 'reel_1' }],
  ['a liked post', { targetId: 'post_1', postId: 'post_1' }, { to: 'post', id: 'post_1', comments: false }],
  [
    'a message',
    { type: 'message', targetType: 'conversation', targetId: 'conv_1' },
    { to: 'messages', recipient: { id: 'usr_2', conversationId: 'conv_1' } },
  ],
  ['a message from a deleted user', { type: 'message', targetType: 'conversation', targetId: 'conv_1', actor: null }, { to: 'messages' }],
])('routes %s', (_name, record, route) => {
  // Compares only the fields a case lists, so the creator and recipient need no more than their
  // ids.
  expect(routeNotification(item(record))).toMatchObject(route);
});

// Only a leading name goes: in the second case the later "obi" stays. "Someone" counts as a name
// too, and text that starts with no name is left whole.
test.each([
  ['Obi Ade liked your post.', 'liked your post.'],
  ['obi liked obi back', 'liked obi back'],
  ['Someone liked your post.', 'liked your post.'],
  ['started following you', 'started following you'],
])('"%s" is shown as "%s" after the handle', (text, shown) => {
  expect(withoutActor(item({ text }))).toBe(shown);
});

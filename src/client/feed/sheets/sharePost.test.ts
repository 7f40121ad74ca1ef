// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { createStore } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { registerPostList } from '#/services/state/posts.ts';
import { fakeApi } from '#/services/testing/fakePage.ts';
import { copyPostLink, sharePost } from './sharePost.ts';

const post = { id: 'post_1', creator: { id: 'usr_ada' }, caption: ' ', category: 'Music', likes: 0, shares: 4 } as FeedPost;

/** Toasts and sheet closings, in order. */
const events = vi.hoisted((): string[] => []);
vi.mock('#/services/lib/notify.ts', () => ({ notify: (text: string, kind = 'success') => events.push(`${kind}: ${text}`) }));

const list = createStore({ post });
registerPostList(list, 'post');
const shares = () => list.get().post.shares;
const card = { post, onClose: () => void events.push('closed') };

const writeText = vi.fn(async (_text: string) => undefined);
beforeEach(() => {
  events.length = 0;
  list.reset();
  writeText.mockReset();
  vi.stubGlobal('navigator', { clipboard: { writeText } });
  window.history.replaceState(null, '', '/?oauth_handoff=secret');
  setIdentity('usr_me', 'me');
});

test('a copied link points to the post and includes nothing from the current URL', async () => {
  const sent = fakeApi(() => ({ shares: 9 }));
  await copyPostLink(card);
  expect(writeText).toHaveBeenCalledWith(`${window.location.origin}/?post=post_1`);
  expect(events).toEqual(['success: Post link copied to clipboard', 'closed']);
  await vi.waitFor(() => expect(shares()).toBe(9));
  expect(sent.map(({ path }) => path)).toContain('/api/posts/post_1/engagement');
});

test("a repost's link points to the original post", async () => {
  fakeApi(() => ({}));
  await copyPostLink({ ...card, post: { ...post, id: 'repost_17', parentPostId: 'post_1' } });
  expect(writeText).toHaveBeenCalledWith(`${window.location.origin}/?post=post_1`);
});

test('a clipboard failure leaves the sheet open and counts no share', async () => {
  const sent = fakeApi(() => ({}));
  writeText.mockRejectedValue(new Error('No.'));
  await copyPostLink(card);
  expect(events).toEqual(['error: Could not copy the link. Please try again.']);
  expect(sent).toEqual([]);
});

test("without a system share sheet the text is copied; a guest's share is not counted", async () => {
  setIdentity(null, null);
  const sent = fakeApi(() => ({ shares: 9 }));
  await sharePost(card, 'External apps');
  expect(writeText).toHaveBeenCalledWith(`Check out this post on Kelumi\n${window.location.origin}/?post=post_1`);
  expect(events).toEqual(['closed', 'success: Share link copied. You can paste it into another app.']);
  expect([sent.length, shares()]).toEqual([0, 4]);
});

test('Stories opens the system share sheet, and the share is counted', async () => {
  fakeApi(() => ({ shares: 9 }));
  const share = vi.fn(async () => undefined);
  vi.stubGlobal('navigator', { share });
  await sharePost(card, 'Stories');
  expect([share.mock.calls.length, events]).toEqual([1, ['closed', 'gold: Ready to share via Stories']]);
  await vi.waitFor(() => expect(shares()).toBe(9));
});

test('dismissing the system share sheet counts no share', async () => {
  const sent = fakeApi(() => ({}));
  vi.stubGlobal('navigator', { share: () => Promise.reject(new DOMException('Dismissed', 'AbortError')) });
  await sharePost(card, 'External apps');
  expect([events, sent]).toEqual([['closed'], []]);
});

import { CREATORS } from '#/services/demo/creators.ts';
import type { CreatorProfile } from '#/services/records.ts';
import type { Recipient } from '#/services/state/navigation.ts';
import type { NotificationItem } from '#/services/state/notifications.ts';

export type NotificationRoute =
  | { to: 'profile'; creator: CreatorProfile }
  | { to: 'post'; id: string; comments: boolean; commentId?: string }
  | { to: 'reel'; id: string }
  | { to: 'messages'; recipient?: Recipient }
  | { to: 'wallet' }
  /** The target no longer exists. */
  | { to: 'home' };

/** Where a click on a notification navigates to. The first matching rule wins. */
export function routeNotification(item: NotificationItem): NotificationRoute {
  const { type, targetType, targetId = '', commentId, isReel } = item;
  // A comment id alone cannot be opened: journal comments and deleted comments have no post.
  const postId = item.postId ?? (targetType === 'comment' ? '' : targetId);

  const creator = item.creatorObj ?? CREATORS[targetId];
  const profile: NotificationRoute = creator ? { to: 'profile', creator } : { to: 'home' };
  const post = (comments: boolean): NotificationRoute => {
    if (!postId) return { to: 'home' };
    return isReel ? { to: 'reel', id: postId } : { to: 'post', id: postId, comments, commentId };
  };

  if (targetType === 'profile' || type === 'follow') return profile;
  if (targetType === 'reel') return postId ? { to: 'reel', id: postId } : { to: 'home' };
  if (postId && (targetType === 'comment' || type === 'comment')) return post(true);
  if (targetType === 'conversation' || type === 'message') {
    return { to: 'messages', recipient: item.creatorObj && { ...item.creatorObj, conversationId: targetId } };
  }
  if (type === 'tip') return { to: 'wallet' };
  if (targetType === 'post' || type === 'like') return post(Boolean(commentId));
  return creator ? profile : post(false);
}

/** The text without the leading name, which the row already shows in bold. */
export function withoutActor({ text, actorName, actorUsername }: NotificationItem): string {
  const name = [actorUsername, actorName, 'Someone'].find((known) => text.startsWith(`${known} `));
  return name ? text.slice(name.length + 1) : text;
}

import { currentUserId } from '../../accountScope.ts';
import { engage } from '../../engage.ts';
import { notifyFailure, storedText } from '../../lib/index.ts';
import { engagement, likesUpdated, markLiked } from '../engagement.ts';
import { findPost, homeFeed } from '../homeFeed.ts';
import { openOnboarding } from '../onboarding.ts';
import { updatePost } from '../posts.ts';
import { keepPendingLike, takePendingLike } from './likedIds.ts';
import { recordView } from './viewRecorder.ts';

function isLiked(id: string): boolean {
  const post = findPost(homeFeed.get().posts, id);
  return post?.isLikedByMe ?? engagement.get().likedIds.has(id);
}

/**
 * Applies an already saved like to every list; it sends no request for the like. For a guest it stores the like for after sign-up and
 * opens the sign-up sheet. Omit `wanted` to invert the state. Pass the server's `count` if you have it; otherwise the count changes by
 * one.
 */
export function toggleLike(id: string, wanted?: boolean, count?: number): void {
  recordView(id);
  if (!currentUserId()) {
    keepPendingLike(id);
    openOnboarding();
    return;
  }
  const was = isLiked(id);
  const now = wanted ?? !was;
  const change = Number(now) - Number(was);
  const hasChanged = change !== 0 || engagement.get().likedIds.has(id) !== now;
  markLiked(id, now);
  if (typeof count === 'number') updatePost(id, { isLikedByMe: now, likes: count });
  else updatePost(id, ({ likes }) => ({ isLikedByMe: now, likes: Math.max(0, likes + change) }));
  if (hasChanged) likesUpdated.send();
}

async function sendPendingLike(id: string): Promise<void> {
  try {
    const { likes } = await engage(id, 'like', { liked: true }, 'Like could not be saved.');
    updatePost(id, { isLikedByMe: true, likes });
    markLiked(id, true);
    // The liked list may have loaded before this like was saved.
    likesUpdated.send();
  } catch (error) {
    notifyFailure(error, 'Your Like could not be saved. Please try again.');
  }
}

const wasWelcomed = storedText('kelumi_wumble_welcomed_v1');

/** Sends the like for which a guest has just signed up or signed in. */
export function applyPendingLikeAfterSignUp(): void {
  wasWelcomed.write('true');
  const id = takePendingLike();
  if (id) sendPendingLike(id);
}

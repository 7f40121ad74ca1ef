import { currentUserId } from '../../accountScope.ts';
import { readData } from '../../api/readData.ts';
import { authService } from '../../auth/index.ts';
import { failureText, notify, storedText } from '../../lib/index.ts';
import { engagement, likesUpdated, markLiked } from '../engagement.ts';
import { findPost, homeFeed, patchPost } from '../homeFeed.ts';
import { openOnboarding } from '../onboarding.ts';
import { patchReel } from '../reels.ts';
import { postEngagement } from './engagementCalls.ts';
import { keepPendingLike, takePendingLike } from './likedIds.ts';
import { recordView } from './viewRecorder.ts';

function isLiked(id: string): boolean {
  const post = findPost(homeFeed.get().posts, id);
  return post?.isLikedByMe ?? engagement.get().likedIds.has(id);
}

/**
 * Keeps the lists in step with a like that a card has saved, and remembers a guest's like for after the sign-up.
 * Without a wanted state the like is turned over.
 */
export function toggleLike(id: string, wanted?: boolean): void {
  recordView(id);
  if (!currentUserId()) {
    keepPendingLike(id);
    openOnboarding();
    return;
  }
  const was = isLiked(id);
  const now = wanted ?? !was;
  const change = Number(now) - Number(was);
  const counted = (count: number | undefined) => Math.max(0, (count || 0) + change);
  markLiked(id, now);
  patchPost(id, ({ likes }) => ({ likes: counted(likes), isLikedByMe: now }));
  if (change === 0) return;
  patchReel(id, ({ likesCount }) => ({ likesCount: counted(likesCount) }));
  likesUpdated.send();
}

async function sendPendingLike(id: string): Promise<void> {
  try {
    const { likes } = readData(await postEngagement(id, { action: 'like', liked: true }), 'Like could not be saved.');
    patchPost(id, { isLikedByMe: true, likes });
    markLiked(id, true);
    // The account's own lists may have been read before the like was in them.
    likesUpdated.send();
  } catch (error) {
    notify(failureText(error, 'Your Like could not be saved. Please try again.'), 'gold');
  }
}

const welcomed = storedText('kelumi_wumble_welcomed_v1');

/** Whoever has just signed in gets the like that they left as a guest. */
export function applyPendingLikeAfterSignUp(): void {
  authService.clearPendingProviderOnboarding();
  welcomed.write('true');
  const id = takePendingLike();
  if (id) sendPendingLike(id);
}

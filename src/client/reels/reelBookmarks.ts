/*
 * Keeps a reel's bookmark state in step with the server. Toggling goes through the shared like
 * switch, which calls send, and the saved answer is written to the reel store and announced to
 * other parts of the app. A separate refresh reads the current state. Both paths use one request
 * sequence, so an older refresh cannot overwrite a newer save.
 */
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import { StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { latestOnly, notifyFailure } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { getReelBookmarks } from '#/services/reelsService.ts';
import { emitActionNotification } from '#/services/state/actionNotices.ts';
import { bookmarksUpdated, markBookmarked } from '#/services/state/engagement.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { setReelBookmarks } from '#/services/state/reels.ts';

const ADDED = { type: 'bookmark', title: 'Reel Bookmarked', message: 'Reel saved to bookmarks' } as const;
const REMOVED = { type: 'unbookmark', title: 'Bookmark Removed', message: 'Removed from bookmarks' } as const;

const refreshes = latestOnly();

export async function refreshBookmarks(reelId: string): Promise<void> {
  // Taken before the request is sent, so that the order of requests decides which answer counts,
  // not the order in which they arrive.
  const isLatest = refreshes.start();
  try {
    const bookmarks = await whileCurrent(getReelBookmarks(reelId));
    if (bookmarks && isLatest()) setReelBookmarks(reelId, bookmarks);
  } catch (error) {
    // A stale response is dropped without a word and other errors are only logged, so callers need
    // no error handling and the store keeps its previous values.
    if (!(error instanceof StaleResponse)) console.warn('[KELUMI] Could not refresh Reel bookmark count.', error);
  }
}

export type ReelBookmark = ReturnType<typeof useReelBookmark>;

/** The bookmark state and action of one reel. */
export function useReelBookmark({ id, isBookmarkedByMe, bookmarkCount }: ReelItem) {
  // A reel that was built from a post record has neither field until its first refresh.
  const { liked, count, set } = useLikeSwitch({
    liked: Boolean(isBookmarkedByMe),
    count: bookmarkCount ?? 0,
    async send(bookmarked) {
      // Sends the wanted state rather than a command to flip it. If this rejects, none of the
      // store updates below run.
      const saved = await whileCurrent(engage(id, 'bookmark', { bookmarked }));
      // Discards a refresh in flight, whose response may predate this change.
      refreshes.start();
      setReelBookmarks(id, saved);
      markBookmarked(id, saved.isBookmarkedByMe);
      bookmarksUpdated.send();
      return saved.bookmarkCount;
    },
    onSaved: (isSaved) => emitActionNotification(isSaved ? ADDED : REMOVED),
    onFailed: (error) => notifyFailure(error, 'Could not update this bookmark. Please try again.'),
  });
  // Without an account the check yields a falsy value and set is not called, so the switch does
  // not move.
  const toggleReelBookmark = () => requireAccount('Sign in to save Reels to your bookmarks.') && set(!liked);
  return { isSaved: liked, count, toggle: toggleReelBookmark };
}

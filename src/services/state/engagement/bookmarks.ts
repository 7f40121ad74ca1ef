/*
 * Flips whether the signed-in account has saved a post. The saved ids change at once, the request
 * follows, and a failure flips them back. The notification and the refresh signal go out only
 * after a success.
 */
import { identityKey } from '../../accountScope.ts';
import { engage } from '../../engage.ts';
import { optimistic } from '../../lib/index.ts';
import { emitActionNotification } from '../actionNotices.ts';
import { bookmarksUpdated, engagement, markBookmarked } from '../engagement.ts';
import { requireAccount } from '../onboarding.ts';
import { recordView } from './viewRecorder.ts';

const ADDED = { type: 'bookmark', title: 'Post Bookmarked', message: 'Post saved to bookmarks' } as const;
const REMOVED = { type: 'unbookmark', title: 'Bookmark Removed', message: 'Removed from bookmarks' } as const;

export async function toggleBookmark(postId: string): Promise<void> {
  if (!requireAccount('Sign in to save posts to your bookmarks.')) return;
  recordView(postId);
  // Remembers who pressed, because the account can change while the request runs; after a switch
  // neither the rollback nor the notification may touch the new account.
  const account = identityKey();
  const bookmarked = !engagement.get().bookmarkedIds.has(postId);
  const isDone = await optimistic({
    apply: () => markBookmarked(postId, bookmarked),
    undo: () => {
      if (identityKey() === account) markBookmarked(postId, !bookmarked);
    },
    send: () => engage(postId, 'bookmark', { bookmarked }),
    failure: 'Could not update your bookmark.',
  });
  if (!isDone || identityKey() !== account) return;
  emitActionNotification(bookmarked ? ADDED : REMOVED);
  bookmarksUpdated.send();
}

import { currentUserId } from '../../accountScope.ts';
import { readData } from '../../api/readData.ts';
import { optimistic } from '../../lib/index.ts';
import { emitActionNotification } from '../actionNotices.ts';
import { bookmarksUpdated, engagement, markBookmarked } from '../engagement.ts';
import { postEngagement } from './engagementCalls.ts';
import { recordView } from './viewRecorder.ts';

const ADDED = { type: 'bookmark', title: 'Post Bookmarked', message: 'Post saved to bookmarks' } as const;
const REMOVED = { type: 'unbookmark', title: 'Bookmark Removed', message: 'Removed from bookmarks' } as const;

/** Guests have no bookmarks. */
export async function toggleBookmark(postId: string): Promise<void> {
  if (!currentUserId()) return;
  recordView(postId);
  const bookmarked = !engagement.get().bookmarkedIds.has(postId);
  const isDone = await optimistic({
    apply: () => markBookmarked(postId, bookmarked),
    undo: () => markBookmarked(postId, !bookmarked),
    send: async () => readData(await postEngagement(postId, { action: 'bookmark', bookmarked }), 'Could not update this bookmark.'),
    failure: 'Could not update your bookmark.',
    kind: 'gold',
  });
  if (!isDone) return;
  emitActionNotification(bookmarked ? ADDED : REMOVED);
  bookmarksUpdated.send();
}

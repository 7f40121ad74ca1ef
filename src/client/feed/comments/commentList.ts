import { apiClient } from '#/services/api/apiClient.ts';
import { isNotFound } from '#/services/api/lookUp.ts';
import { postPath } from '#/services/api/postPath.ts';
import { readData } from '#/services/api/readData.ts';
import { engage } from '#/services/engage.ts';
import { createStore, latestOnly } from '#/services/lib/index.ts';
import type { PostComment } from '#/services/records.ts';
import { COMMENTS_PER_PAGE, type CommentRecord, commentCursor, type EngagementSummary } from '#/shared/wire/comments.ts';
import { mergeComments, threadComments, toPostComment, withLike } from './commentTree.ts';

interface CommentsState {
  /** The comments, each with its replies. */
  list: PostComment[];
  isLoading: boolean;
  hasFailed: boolean;
  /** The server holds more than was loaded. */
  hasMore: boolean;
}

const BEGINNING: CommentsState = { list: [], isLoading: true, hasFailed: false, hasMore: false };

/** Pages come the oldest first, and no order is right without the rest: so many are fetched before any is shown. */
const PAGES_AT_ONCE = 10;

/** The comments of one post at a time, as the server holds them and as they were changed here since. */
export function createCommentList() {
  const store = createStore(BEGINNING);
  const loads = latestOnly();
  let postId = '';
  let known: PostComment[] = [];
  let cursor = '';
  let lastDeed: Promise<unknown> = Promise.resolve();

  const read = (records: CommentRecord[] | undefined) => (records ?? []).map((record) => toPostComment(record, postId));

  /** Fetches the next pages, and further ones until a wanted comment is among them. */
  async function loadOn(wantedId?: string): Promise<void> {
    const isCurrent = loads.join();
    const isMissing = () => Boolean(wantedId) && known.every(({ id }) => id !== wantedId);
    let hasMore = true;
    try {
      for (let page = 1; hasMore && (page <= PAGES_AT_ONCE || isMissing()); page += 1) {
        const after = cursor && `?after=${encodeURIComponent(cursor)}`;
        const answer = await apiClient.get<EngagementSummary>(`${postPath(postId)}/engagement${after}`);
        if (!isCurrent()) return;
        const { comments } = readData(answer, 'Could not load comments.');
        known = mergeComments(known, read(comments));
        const last = comments?.at(-1);
        if (last) cursor = commentCursor(last);
        hasMore = comments?.length === COMMENTS_PER_PAGE;
      }
    } finally {
      if (isCurrent()) store.set({ list: threadComments(known), hasMore });
    }
  }

  /**
   * Does something that the server answers with its list, and shows that list. One deed waits for the one before: so no
   * answer knows less than what is shown already.
   */
  async function send(deed: () => Promise<EngagementSummary>): Promise<EngagementSummary> {
    const turn = lastDeed.then(deed);
    lastDeed = turn.catch(() => {});
    const answer = await turn;
    if (answer.postId !== postId) return answer;
    const comments = read(answer.comments);
    const isWhole = comments.length < COMMENTS_PER_PAGE;
    known = isWhole ? comments : mergeComments(known, comments);
    store.set({ list: threadComments(known), hasFailed: false, ...(isWhole && { hasMore: false }) });
    return answer;
  }

  return {
    store,

    async load(id: string): Promise<void> {
      const isCurrent = loads.start();
      postId = id;
      known = [];
      cursor = '';
      store.reset();
      try {
        await loadOn();
      } catch (error) {
        if (!isCurrent()) return;
        console.warn('[KELUMI] Could not load persisted comments.', error);
        // The server does not know the posts that this device made up: nobody has commented on them.
        store.set(isNotFound(error) ? { hasMore: false } : { hasFailed: true });
      }
      if (isCurrent()) store.set({ isLoading: false });
    },

    loadOn,

    send,

    async saveLike(commentId: string, liked: boolean): Promise<void> {
      const id = postId;
      await send(async () => {
        const answer = await engage(id, 'comment_like', { commentId, liked });
        // The answer holds the first page only, and the comment may lie behind it.
        known = known.map((comment) => (comment.id === commentId ? withLike(comment, liked) : comment));
        return answer;
      });
    },

    /** A change that stays on this device, until the server's list comes again. */
    edit(change: (list: PostComment[]) => PostComment[]): void {
      store.set(({ list }) => ({ list: change(list) }));
    },
  };
}

export type CommentList = ReturnType<typeof createCommentList>;

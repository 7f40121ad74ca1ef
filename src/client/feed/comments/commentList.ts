import { isNotFound } from '#/services/api/lookUp.ts';
import { isLocalPost } from '#/services/blankPost.ts';
import { getCommentsPage } from '#/services/commentsService.ts';
import { engage } from '#/services/engage.ts';
import { createStore, latestOnly } from '#/services/lib/index.ts';
import { reportGone } from '#/services/postGone.ts';
import type { PostComment } from '#/services/records.ts';
import { COMMENTS_PER_PAGE, type CommentRecord, type EngagementSummary } from '#/shared/wire/comments.ts';
import { mergeComments, threadComments, toPostComment, withLike } from './commentTree.ts';

interface CommentsState {
  /** Top-level comments with their replies nested. */
  list: PostComment[];
  isLoading: boolean;
  hasFailed: boolean;
  /** The server has more comments than were loaded. */
  hasMore: boolean;
}

const INITIAL_STATE: CommentsState = { list: [], isLoading: true, hasFailed: false, hasMore: false };

/** The server pages oldest first but the client sorts, so this many pages are fetched before any comment is shown. */
const PAGES_AT_ONCE = 10;

/** The comments of one post at a time: the server's list plus any local edits. */
export function createCommentList() {
  const store = createStore(INITIAL_STATE);
  const loads = latestOnly();
  let postId = '';
  let loaded: PostComment[] = [];
  let cursor = '';
  let queue: Promise<unknown> = Promise.resolve();

  const toComments = (records: CommentRecord[] | undefined) => (records ?? []).map((record) => toPostComment(record, postId));

  /** Fetches the next batch of pages, and keeps going until `wantedId` (if given) is loaded. */
  async function loadMore(wantedId?: string): Promise<void> {
    const isCurrent = loads.join();
    const isMissing = () => Boolean(wantedId) && loaded.every(({ id }) => id !== wantedId);
    let hasMore = true;
    try {
      for (let page = 1; hasMore && (page <= PAGES_AT_ONCE || isMissing()); page += 1) {
        const next = await getCommentsPage(postId, cursor);
        if (!isCurrent()) return;
        loaded = mergeComments(loaded, toComments(next.comments));
        ({ cursor, hasMore } = next);
      }
    } finally {
      if (isCurrent()) store.set({ list: threadComments(loaded), hasMore });
    }
  }

  /**
   * Runs a request that responds with the comment list, and shows that list. Requests are queued, so a response is never older
   * than what is already shown.
   */
  async function send(request: () => Promise<EngagementSummary>): Promise<EngagementSummary> {
    const pending = queue.then(request);
    queue = pending.catch(() => {});
    const response = await pending;
    if (response.postId !== postId) return response;
    const comments = toComments(response.comments);
    const isComplete = comments.length < COMMENTS_PER_PAGE;
    loaded = isComplete ? comments : mergeComments(loaded, comments);
    store.set({ list: threadComments(loaded), hasFailed: false, ...(isComplete && { hasMore: false }) });
    return response;
  }

  return {
    store,

    async load(id: string): Promise<void> {
      const isCurrent = loads.start();
      postId = id;
      loaded = [];
      cursor = '';
      store.reset();
      try {
        await loadMore();
      } catch (error) {
        if (!isCurrent()) return;
        console.warn('[KELUMI] Could not load persisted comments.', error);
        // The server does not know local posts, which have no comments.
        const isMissing = isNotFound(error);
        store.set(isMissing ? { hasMore: false } : { hasFailed: true });
        if (isMissing && !isLocalPost(id)) reportGone(id);
      }
      if (isCurrent()) store.set({ isLoading: false });
    },

    loadMore,

    send,

    async saveLike(commentId: string, liked: boolean): Promise<void> {
      const id = postId;
      await send(async () => {
        const response = await engage(id, 'comment_like', { commentId, liked });
        // The response contains only the first page, and this comment may be on a later one.
        loaded = loaded.map((comment) => (comment.id === commentId ? withLike(comment, liked) : comment));
        return response;
      });
    },

    /** Applies a local change, which the server's next list discards. */
    edit(change: (list: PostComment[]) => PostComment[]): void {
      store.set(({ list }) => ({ list: change(list) }));
    },
  };
}

export type CommentList = ReturnType<typeof createCommentList>;

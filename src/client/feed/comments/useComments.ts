import { useEffect, useEffectEvent, useState } from 'react';
import { prefersReducedMotion, useRequest, useStore } from '#/services/lib/index.ts';
import type { PostComment } from '#/services/records.ts';
import { kelumiSubscriptionService } from '#/services/subscriptionService.ts';
import { createCommentList } from './commentList.ts';
import { authorsOf, pathToComment } from './commentTree.ts';

/** Loads a post's comments, and further pages if needed to find `wantedId`. */
export function useComments(postId: string, wantedId: string | undefined) {
  const [comments] = useState(createCommentList);
  const state = useStore(comments.store, (current) => current);
  useEffect(() => {
    comments.load(postId);
  }, [comments, postId]);
  const canLoadMore = !state.isLoading && state.hasMore;
  useEffect(() => {
    // A failure is ignored: the list is still useful without that comment.
    if (wantedId && canLoadMore) comments.loadMore(wantedId).catch(() => {});
  }, [comments, wantedId, canLoadMore]);
  return { comments, ...state };
}

const MAX_AUTHORS = 50;

/** Ids of the authors who have a Comment Creator plan. Empty until they are known. */
export function useCommentCreators(list: PostComment[]): ReadonlySet<string> {
  const authors = authorsOf(list, MAX_AUTHORS).join();
  const { data } = useRequest(authors, () => kelumiSubscriptionService.getPublicCommentCreatorStatus(authors.split(',')));
  return new Set(data?.activeUserIds);
}

/** Scrolls repeatedly: the sheet is still sliding in at first, and images that load later can shift the comment. */
const SCROLL_DELAYS_MS = [150, 450, 800];
const HIGHLIGHT_MS = 5000;

export const commentElementId = (commentId: string): string => `comment-node-${commentId}`;

export function scrollToComment(commentId: string, block: ScrollLogicalPosition = 'center'): void {
  const element = document.getElementById(commentElementId(commentId));
  if (!element) return;
  // Smooth scrolling past hundreds of comments would take seconds.
  const isFar = Math.abs(element.getBoundingClientRect().top) > 2 * window.innerHeight;
  element.scrollIntoView({ block, behavior: isFar || prefersReducedMotion() ? 'auto' : 'smooth' });
}

/** Scrolls to a comment once it has loaded and highlights it briefly. `reveal` receives its ancestors and the comment. */
export function useHighlight(list: PostComment[], wantedId: string | undefined, reveal: (path: PostComment[]) => void): string | undefined {
  const [highlightedId, setHighlightedId] = useState<string>();
  const isLoaded = wantedId !== undefined && pathToComment(list, wantedId).length > 0;
  const revealNow = useEffectEvent((id: string) => reveal(pathToComment(list, id)));
  useEffect(() => {
    if (!isLoaded || !wantedId) return;
    revealNow(wantedId);
    setHighlightedId(wantedId);
    const timers = SCROLL_DELAYS_MS.map((ms) => setTimeout(() => scrollToComment(wantedId), ms));
    timers.push(setTimeout(() => setHighlightedId(undefined), HIGHLIGHT_MS));
    return () => {
      for (const timer of timers) clearTimeout(timer);
      setHighlightedId(undefined);
    };
  }, [wantedId, isLoaded]);
  return highlightedId;
}

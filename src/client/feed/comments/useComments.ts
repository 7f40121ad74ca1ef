import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from '#/services/lib/index.ts';
import type { PostComment } from '#/services/records.ts';
import { kelumiSubscriptionService } from '#/services/subscriptionService.ts';
import { createCommentList } from './commentList.ts';
import { authorsOf, pathToComment } from './commentTree.ts';

/** The comments of a post, loaded anew for every other one, as far as the wanted comment if there is one. */
export function useComments(postId: string, wantedId: string | undefined) {
  const [comments] = useState(createCommentList);
  const state = useStore(comments.store, (now) => now);
  useEffect(() => {
    comments.load(postId);
  }, [comments, postId]);
  const canLoadOn = !state.isLoading && state.hasMore;
  useEffect(() => {
    // It may be gone by now, and the list is of use without it.
    if (wantedId && canLoadOn) comments.loadOn(wantedId).catch(() => {});
  }, [comments, wantedId, canLoadOn]);
  return { comments, ...state };
}

const MOST_LOOKED_UP = 50;
const NOBODY: ReadonlySet<string> = new Set();

/** Who of the writers holds a Comment Creator plan. */
export function useCommentCreators(list: PostComment[]): ReadonlySet<string> {
  const [found, setFound] = useState({ authors: '', holders: NOBODY });
  const authors = authorsOf(list, MOST_LOOKED_UP).join();
  useEffect(() => {
    if (!authors) return;
    let isCurrent = true;
    kelumiSubscriptionService.getPublicCommentCreatorStatus(authors.split(',')).then(
      ({ activeUserIds }) => isCurrent && setFound({ authors, holders: new Set(activeUserIds) }),
      // Without an answer nobody is marked.
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [authors]);
  return found.authors === authors ? found.holders : NOBODY;
}

/** The sheet is still on its way up at the first of these moments, and pictures may push the comment away after it. */
const SCROLLS_AT = [150, 450, 800];
const HIGHLIGHT_TIME = 5000;

export const commentElementId = (commentId: string): string => `comment-node-${commentId}`;

export function scrollToComment(commentId: string, block: ScrollLogicalPosition = 'center'): void {
  const element = document.getElementById(commentElementId(commentId));
  if (!element) return;
  // A roll past hundreds of comments would take seconds.
  const isFar = Math.abs(element.getBoundingClientRect().top) > 2 * window.innerHeight;
  const isCalm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  element.scrollIntoView({ block, behavior: isFar || isCalm ? 'auto' : 'smooth' });
}

/** Leads to one comment as soon as it is there, and marks it for a while. `reveal` gets it with those above it. */
export function useHighlight(list: PostComment[], wantedId: string | undefined, reveal: (path: PostComment[]) => void): string | undefined {
  const [highlightedId, setHighlightedId] = useState<string>();
  const isThere = wantedId !== undefined && pathToComment(list, wantedId).length > 0;
  const revealNow = useEffectEvent((id: string) => reveal(pathToComment(list, id)));
  useEffect(() => {
    if (!isThere || !wantedId) return;
    revealNow(wantedId);
    setHighlightedId(wantedId);
    const timers = SCROLLS_AT.map((ms) => setTimeout(() => scrollToComment(wantedId), ms));
    timers.push(setTimeout(() => setHighlightedId(undefined), HIGHLIGHT_TIME));
    return () => {
      for (const timer of timers) clearTimeout(timer);
      setHighlightedId(undefined);
    };
  }, [wantedId, isThere]);
  return highlightedId;
}

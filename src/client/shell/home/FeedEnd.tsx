import { useEffect, useRef } from 'react';
import { useVisible } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { homeFeed, loadMoreHomePosts } from '#/services/state/homeFeed.ts';
import { search } from '#/services/state/search.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';

/** The next page is requested when the end of the list is this many pixels below the viewport. */
const LOAD_MARGIN = 900;

/** Loads the next page as the user nears the end of the list. */
export function FeedEnd() {
  const ref = useRef<HTMLDivElement>(null);
  const isNear = useVisible(ref, { margin: `${LOAD_MARGIN}px 0px` });
  const { cursor, isLoadingMore } = useStore(homeFeed, (state) => state);
  const searchText = useStore(search, ({ text }) => text);

  // Reruns for each cursor and search: a page of duplicates, or one without matches, leaves the end of the list in view.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new search may load more pages
  useEffect(() => {
    if (!isNear || !cursor) return;
    const load = () => {
      // A page that just arrived may have pushed the end away before the observer reports it.
      const top = ref.current?.getBoundingClientRect().top ?? 0;
      if (top < window.innerHeight + LOAD_MARGIN) loadMoreHomePosts();
    };
    load();
    // After a failure, the next scroll retries.
    window.addEventListener('scroll', load, { passive: true });
    return () => window.removeEventListener('scroll', load);
  }, [isNear, cursor, searchText]);

  return (
    // If the browser anchored the scroll position to this element, it would jump past every page inserted above it.
    <div ref={ref} className="min-h-px [overflow-anchor:none]">
      {isLoadingMore && <FeedSkeleton count={2} />}
    </div>
  );
}

import { useEffect, useRef } from 'react';
import { useVisible } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { homeFeed, loadMoreHomePosts } from '#/services/state/homeFeed.ts';
import { search } from '#/services/state/search.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';

/** How far below the screen the end may be when the next page is asked for, in pixels. */
const REACH = 900;

/** Fetches further posts as the reader comes near the end of the list. */
export function FeedEnd() {
  const ref = useRef<HTMLDivElement>(null);
  const isNear = useVisible(ref, { margin: `${REACH}px 0px` });
  const { cursor, isLoadingMore } = useStore(homeFeed, (state) => state);
  const searchText = useStore(search, ({ text }) => text);

  // Anew for every cursor and search: a page of known posts, or a search without hits, leaves the end where it was.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another search text may read further
  useEffect(() => {
    if (!isNear || !cursor) return;
    const load = () => {
      // The page that has just come may have moved the end away, which is reported later.
      const top = ref.current?.getBoundingClientRect().top ?? 0;
      if (top < window.innerHeight + REACH) loadMoreHomePosts();
    };
    load();
    // After a failure the next movement asks again.
    window.addEventListener('scroll', load, { passive: true });
    return () => window.removeEventListener('scroll', load);
  }, [isNear, cursor, searchText]);

  return (
    <div ref={ref} className="min-h-px">
      {isLoadingMore && <FeedSkeleton count={2} />}
    </div>
  );
}

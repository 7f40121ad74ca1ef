import { useEffect, useRef } from 'react';
import { useStore, useVisible } from '#/client/kit/index.ts';
import { homeFeed, loadMoreHomePosts } from '../stores/homeFeed.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';

/** Fetches further posts as the reader comes near the end of the list. */
export function FeedEnd() {
  const ref = useRef<HTMLDivElement>(null);
  const isNear = useVisible(ref, { margin: '900px 0px' });
  const { cursor, isLoadingMore } = useStore(homeFeed, (state) => state);

  // Anew for every cursor: a page of posts that are known already leaves the end where it was.
  useEffect(() => {
    if (!isNear || !cursor) return;
    loadMoreHomePosts();
    // After a failure the next movement asks again.
    window.addEventListener('scroll', loadMoreHomePosts, { passive: true });
    return () => window.removeEventListener('scroll', loadMoreHomePosts);
  }, [isNear, cursor]);

  return (
    <div ref={ref} className="min-h-px">
      {isLoadingMore && <FeedSkeleton count={2} />}
    </div>
  );
}

import { useEffect } from 'react';
import { useIdentityKey } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import { homeFeed, leaveHomeFeed, loadHomeFeed, openHomeFeed, retryHomeFeed } from '#/services/state/homeFeed.ts';
import { prefetchInitialReels, reels } from '#/services/state/reels.ts';
import { FeedListBoundary } from '../startup/boundaries.tsx';
import { StoriesRow } from '../tabs/StoriesRow.tsx';
import { FeedEnd } from './FeedEnd.tsx';
import { HomeFeedList } from './HomeFeedList.tsx';
import { PullToRefresh } from './PullToRefresh.tsx';
import { UploadCard } from './UploadCard.tsx';

const SUGGESTED_REELS = 2;

/** Loads the feed when Home is shown, when the account changes, and when the network returns after a failure. */
function useHomeFeed(): void {
  const identity = useIdentityKey();
  const isLoaded = useStore(homeFeed, ({ isLoading }) => !isLoading);
  const wantsReels = useStore(reels, (state) => state.reels.length < SUGGESTED_REELS);

  useEffect(() => {
    if (!identity) return;
    openHomeFeed();
    const retry = () => {
      const { error, posts } = homeFeed.get();
      if (error && posts.length === 0) loadHomeFeed();
    };
    window.addEventListener('online', retry);
    return () => {
      window.removeEventListener('online', retry);
      leaveHomeFeed();
    };
  }, [identity]);

  useEffect(() => {
    if (isLoaded && wantsReels) prefetchInitialReels();
  }, [isLoaded, wantsReels]);
}

export function HomeScreen() {
  useHomeFeed();
  return (
    <PullToRefresh>
      <h1 className="sr-only">Home</h1>
      <UploadCard />
      <StoriesRow />
      <FeedListBoundary onReset={retryHomeFeed}>
        <HomeFeedList />
      </FeedListBoundary>
      <FeedEnd />
    </PullToRefresh>
  );
}

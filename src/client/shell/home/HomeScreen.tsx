import { useEffect } from 'react';
import { isBrowsing } from '#/client/common/isBrowsing.ts';
import { useIdentityKey } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import {
  homeFeed,
  leaveHomeFeed,
  loadHomeFeed,
  noteLongAbsence,
  openHomeFeed,
  renewHomeFeed,
  retryHomeFeed,
} from '#/services/state/homeFeed.ts';
import { prefetchInitialReels, reels } from '#/services/state/reels.ts';
import { FeedListBoundary } from '../startup/boundaries.tsx';
import { StoriesRow } from '../tabs/StoriesRow.tsx';
import { FeedEnd } from './FeedEnd.tsx';
import { HomeFeedList } from './HomeFeedList.tsx';
import { PullToRefresh } from './PullToRefresh.tsx';
import { UploadCard } from './UploadCard.tsx';

const SUGGESTED_REELS = 2;

const LONG_ABSENCE_MS = 30 * 60_000;

let hiddenAt = Number.POSITIVE_INFINITY;
document.addEventListener('visibilitychange', () => {
  if (document.hidden) hiddenAt = Date.now();
  else if (Date.now() - hiddenAt >= LONG_ABSENCE_MS) noteLongAbsence();
});

const isAtTop = () => window.scrollY <= 0 && isBrowsing();

/** Loads the feed when Home is shown, when the account changes, after a long absence, and when the network returns after a failure. */
function useHomeFeed(): void {
  const identity = useIdentityKey();
  const isLoaded = useStore(homeFeed, ({ isLoading }) => !isLoading);
  const wantsReels = useStore(reels, (state) => state.reels.length < SUGGESTED_REELS);

  useEffect(() => {
    if (!identity) return;
    if (!renewHomeFeed(isAtTop)) openHomeFeed();
    const renew = () => !document.hidden && renewHomeFeed(isAtTop);
    const retry = () => {
      const { error, posts } = homeFeed.get();
      if (error && posts.length === 0) loadHomeFeed();
      else renew();
    };
    window.addEventListener('online', retry);
    document.addEventListener('visibilitychange', renew);
    return () => {
      document.removeEventListener('visibilitychange', renew);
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

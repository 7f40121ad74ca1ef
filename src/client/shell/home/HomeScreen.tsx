import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/client/accounts/index.ts';
import { useStore } from '#/client/kit/index.ts';
import { FeedListBoundary } from '#/client/startup/boundaries.tsx';
import { identityKey, onAccountChange } from '#/services/accountScope.ts';
import { homeFeed, leaveHomeFeed, loadHomeFeed, retryHomeFeed } from '../stores/homeFeed.ts';
import { prefetchInitialReels, reels } from '../stores/reels.ts';
import { StoriesRow } from '../tabs/StoriesRow.tsx';
import { FeedEnd } from './FeedEnd.tsx';
import { HomeFeedList } from './HomeFeedList.tsx';
import { PullToRefresh } from './PullToRefresh.tsx';
import { UploadCard } from './UploadCard.tsx';

const SUGGESTED_REELS = 2;

/** False until the start has found out who is here. Later attempts to sign in do not count. */
function useKnownReader(): boolean {
  const { status } = useAuth();
  const [isKnown, setKnown] = useState(false);
  if (!isKnown && (status === 'authenticated' || status === 'unauthenticated')) setKnown(true);
  return isKnown;
}

/** Fills the feed whenever Home is shown, and anew for another account. */
function useHomeFeed(): void {
  const identity = useSyncExternalStore(onAccountChange, identityKey);
  const isKnown = useKnownReader();
  const isLoaded = useStore(homeFeed, ({ isLoading }) => !isLoading);
  const wantsReels = useStore(reels, (state) => state.reels.length < SUGGESTED_REELS);

  useEffect(() => {
    if (!isKnown || !identity) return;
    loadHomeFeed();
    return leaveHomeFeed;
  }, [identity, isKnown]);

  useEffect(() => {
    if (isLoaded && wantsReels) prefetchInitialReels();
  }, [isLoaded, wantsReels]);
}

export function HomeScreen() {
  useHomeFeed();
  return (
    <PullToRefresh>
      <UploadCard />
      <StoriesRow />
      <FeedListBoundary onReset={retryHomeFeed}>
        <HomeFeedList />
      </FeedListBoundary>
      <FeedEnd />
    </PullToRefresh>
  );
}

import { SearchX, Sprout, WifiOff } from 'lucide-react';
import { SupportOpportunityCard } from '#/client/common/SupportOpportunityCard.tsx';
import { Button, EmptyState } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { useCurrentUserCard, useHandedness } from '#/services/state/currentUserCard.ts';
import { homeFeed, refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { reels } from '#/services/state/reels.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import { clearSearchText, search } from '#/services/state/search.ts';
import { actOnSupportOpportunity, dismissSupportOpportunity, support } from '#/services/state/support.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';
import { feedEntries, visibleIds } from './feedEntries.ts';
import { HomeFeedItem } from './HomeFeedItem.tsx';
import { SuggestedReel } from './SuggestedReel.tsx';

/** Only these need to know their place, so that a new post on top does not draw all others anew. */
const FIRST_CARDS = 3;

/** The posts, and what stands between them or in their place. */
export function HomeFeedList() {
  const searchText = useStore(search, ({ text }) => text);
  const { canShowInFeed } = useRelationships();
  const postIds = useStore(homeFeed, ({ posts, keptCards }) =>
    visibleIds(posts, { search: searchText, canShow: canShowInFeed, kept: keptCards }),
  );
  const reelCount = useStore(reels, (state) => state.reels.length);
  const reader = { currentUser: useCurrentUserCard(), handedness: useHandedness() };

  if (postIds.length === 0) return <EmptyFeed />;
  return feedEntries(postIds, reelCount).map((entry) => {
    if (entry.kind === 'support') return <SupportSuggestion key={entry.key} />;
    if (entry.kind === 'reel') return <SuggestedReel key={entry.key} turn={entry.turn} {...reader} />;
    return <HomeFeedItem key={entry.key} id={entry.key} postIndex={entry.index < FIRST_CARDS ? entry.index : undefined} {...reader} />;
  });
}

function SupportSuggestion() {
  const opportunity = useStore(support, ({ supportOpportunity }) => supportOpportunity);
  if (!opportunity) return null;
  return (
    <div className="px-4 py-3">
      <SupportOpportunityCard opportunity={opportunity} onSupport={actOnSupportOpportunity} onDismiss={dismissSupportOpportunity} />
    </div>
  );
}

function EmptyFeed() {
  const { isLoading, isRefreshing, error } = useStore(homeFeed, (state) => state);
  const isSearching = useStore(search, ({ text }) => text !== '');
  if (isLoading) return <FeedSkeleton count={2} />;
  if (isSearching) {
    return (
      <EmptyState icon={SearchX} title="No posts match that search yet." action={<Button onClick={clearSearchText}>Clear search</Button>} />
    );
  }
  const tryAgain = (
    <Button variant="accent" busy={isRefreshing} onClick={refreshHomeFeed}>
      Try again
    </Button>
  );
  return error ? (
    <EmptyState icon={WifiOff} title="We couldn't load the Home feed." action={tryAgain}>
      Check your connection and try again.
    </EmptyState>
  ) : (
    <EmptyState icon={Sprout} title="No posts to show yet." action={tryAgain}>
      Published posts will appear here.
    </EmptyState>
  );
}

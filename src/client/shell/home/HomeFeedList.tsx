import { SearchX, Sprout, WifiOff } from 'lucide-react';
import { Button, EmptyState, LazyBoundary, onDemand } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { homeFeed, refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { reels } from '#/services/state/reels.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import { clearSearchText, search } from '#/services/state/search.ts';
import { support } from '#/services/state/support.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';
import { feedEntries, visibleIds } from './feedEntries.ts';
import { HomeFeedItem } from './HomeFeedItem.tsx';
import { SuggestedReel } from './SuggestedReel.tsx';

const SupportOpportunityCard = onDemand(async () => ({
  default: (await import('#/client/common/SupportOpportunityCard.tsx')).SupportOpportunityCard,
}));

/** Only these cards get their index, so that a new post on top does not re-render all the others. */
const FIRST_CARDS = 3;

/** The posts with the suggestions between them, or the empty state. */
export function HomeFeedList() {
  const searchText = useStore(search, ({ text }) => text);
  const { canShowInFeed } = useRelationships();
  const postIds = useStore(homeFeed, ({ posts, keptCards }) =>
    visibleIds(posts, { search: searchText, canShow: canShowInFeed, kept: keptCards }),
  );
  const reelCount = useStore(reels, (state) => state.reels.length);

  if (postIds.length === 0) return <EmptyFeed />;
  return feedEntries(postIds, reelCount).map((entry) => {
    if (entry.kind === 'support') return <SupportSuggestion key={entry.key} />;
    if (entry.kind === 'reel') return <SuggestedReel key={entry.key} reelIndex={entry.reelIndex} />;
    return <HomeFeedItem key={entry.key} id={entry.key} postIndex={entry.index < FIRST_CARDS ? entry.index : undefined} />;
  });
}

function SupportSuggestion() {
  const opportunity = useStore(support, ({ supportOpportunity }) => supportOpportunity);
  if (!opportunity) return null;
  return (
    <LazyBoundary errorFallback={() => null}>
      <div className="px-4 py-3">
        <SupportOpportunityCard opportunity={opportunity} />
      </div>
    </LazyBoundary>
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
    <Button variant="accent" loading={isRefreshing} onClick={refreshHomeFeed}>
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

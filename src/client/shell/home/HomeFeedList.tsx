import { SearchX, Sprout, WifiOff } from 'lucide-react';
import { memo } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { Button, EmptyState, LazyBoundary, onDemand } from '#/client/kit/index.ts';
import { WhoToFollowCarousel } from '#/client/profile/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { CARD_ID_PREFIX } from '#/services/state/feedScroll.ts';
import { homeFeed, refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { reels } from '#/services/state/reels.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import { clearSearchText, search } from '#/services/state/search.ts';
import { support } from '#/services/state/support.ts';
import { CardSlot, type SlotProps } from './CardSlot.tsx';
import { useCardWindow } from './cardWindow.ts';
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
  const { canShowInFeed, isMutuallyBlocked } = useRelationships();
  const postIds = useStore(homeFeed, ({ posts, keptCards, pinned }) => {
    // A post that the user opened is shown even if they muted its author.
    const opened = pinned && !isMutuallyBlocked(relationshipTarget(pinned.creator)) ? [pinned.id] : [];
    return visibleIds(posts, { search: searchText, canShow: canShowInFeed, kept: [...keptCards, ...opened] });
  });
  const reelCount = useStore(reels, (state) => state.reels.length);

  const entries = feedEntries(postIds, reelCount);
  const { shown, onEnter } = useCardWindow(entries.map(({ key }) => key));

  if (postIds.length === 0) return <EmptyFeed />;
  return entries.map((entry, index) => {
    const { key } = entry;
    if (entry.kind === 'people') return <PeopleSuggestions key={key} />;
    if (entry.kind === 'support') return <SupportSuggestion key={key} />;
    const slot = { id: key, index, isWanted: shown.has(key), onEnter };
    if (entry.kind === 'reel') return <ReelSlot key={key} {...slot} reelIndex={entry.reelIndex} />;
    return <PostSlot key={key} {...slot} postIndex={entry.index < FIRST_CARDS ? entry.index : undefined} />;
  });
}

const PostSlot = memo(function PostSlot({ postIndex, ...slot }: SlotProps & { postIndex?: number }) {
  return (
    <CardSlot {...slot} cardId={CARD_ID_PREFIX + slot.id}>
      <HomeFeedItem id={slot.id} postIndex={postIndex} />
    </CardSlot>
  );
});

const ReelSlot = memo(function ReelSlot({ reelIndex, ...slot }: SlotProps & { reelIndex: number }) {
  return (
    <CardSlot {...slot} className="[--card-height:34rem]">
      <SuggestedReel reelIndex={reelIndex} />
    </CardSlot>
  );
});

/** Has its height before the chunk arrives, so that the posts below do not jump. */
const PeopleSuggestions = () => (
  <div className="h-75 border-b border-hairline large-text:h-84">
    <LazyBoundary errorFallback={() => null}>
      <WhoToFollowCarousel />
    </LazyBoundary>
  </div>
);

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

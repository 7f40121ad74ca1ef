/*
 * Draws one reel between Home posts, chosen by its position in the shared reels list. The card's
 * code may still be loading, so a skeleton stands in for it, and an item boundary named after the
 * reel wraps both.
 */
import { HomeReelCard } from '#/client/feed/index.ts';
import { LazyBoundary, Skeleton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { reels } from '#/services/state/reels.ts';
import { FeedItemBoundary } from '../startup/boundaries.tsx';

/** A suggested reel between the posts of the Home feed. */
export function SuggestedReel({ reelIndex }: { reelIndex: number }) {
  const reel = useStore(reels, (state) => state.reels[reelIndex]);
  // No reel at this index means no row at all, rather than a skeleton that might never be
  // replaced.
  if (!reel) return null;
  return (
    <FeedItemBoundary itemId={`reel_${reel.id}`}>
      <div className="[contain-intrinsic-height:auto_var(--card-height)] [content-visibility:auto]">
        <LazyBoundary fallback={<SuggestedReelSkeleton />}>
          <HomeReelCard key={reel.id} reel={reel} />
        </LazyBoundary>
      </div>
    </FeedItemBoundary>
  );
}

function SuggestedReelSkeleton() {
  return (
    <div role="status" aria-label="Loading suggested Reel" className="px-4 py-3">
      <Skeleton className="h-130 w-full rounded-media" />
    </div>
  );
}

import { Suspense } from 'react';
import { type Handedness, HomeReelCard } from '#/client/feed/index.ts';
import { Skeleton } from '#/client/kit/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { engagement } from '#/services/state/engagement.ts';
import { openProfile, openReels } from '#/services/state/navigation.ts';
import { openComments } from '#/services/state/overlays.ts';
import { reels } from '#/services/state/reels.ts';
import { FeedItemBoundary } from '../startup/boundaries.tsx';

interface SuggestedReelProps {
  /** Place in the reels list. */
  turn: number;
  currentUser?: CreatorProfile;
  handedness: Handedness;
}

/** A reel between the posts of the Home feed. */
export function SuggestedReel({ turn, currentUser, handedness }: SuggestedReelProps) {
  const reel = useStore(reels, (state) => state.reels[turn]);
  const isLiked = useStore(engagement, ({ likedIds }) => reel !== undefined && likedIds.has(reel.id));
  if (!reel) return null;
  return (
    <FeedItemBoundary itemId={`reel_${reel.id}`}>
      <div className="[contain-intrinsic-height:auto_760px] [content-visibility:auto]">
        <Suspense fallback={<SuggestedReelSkeleton />}>
          <HomeReelCard
            key={reel.id}
            reel={reel}
            currentUser={currentUser}
            handedness={handedness}
            isLiked={isLiked}
            onToggleLike={toggleLike}
            onSelectReel={openReels}
            onOpenProfile={openProfile}
            onOpenComments={openComments}
            onAddToast={notify}
          />
        </Suspense>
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

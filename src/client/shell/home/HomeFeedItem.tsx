import { memo } from 'react';
import { FeedCard } from '#/client/feed/index.ts';
import { LazyBoundary } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { findPost, homeFeed } from '#/services/state/homeFeed.ts';
import { openPostShare } from '#/services/state/overlays.ts';
import { FeedItemBoundary } from '../startup/boundaries.tsx';
import { FeedSkeleton } from './FeedSkeleton.tsx';

// Home always needs the card, so its chunk loads in parallel with the first posts.
FeedCard.preload();

interface HomeFeedItemProps {
  id: string;
  postIndex?: number;
}

/** Subscribes to a single post, so that a change to another post does not re-render it. */
export const HomeFeedItem = memo(function HomeFeedItem({ id, postIndex }: HomeFeedItemProps) {
  const post = useStore(homeFeed, ({ posts }) => findPost(posts, id));
  if (!post) return null;
  return (
    <FeedItemBoundary itemId={id}>
      <LazyBoundary fallback={<FeedSkeleton />}>
        <FeedCard post={post} postIndex={postIndex} trackViews onOpenShareModal={openPostShare} />
      </LazyBoundary>
    </FeedItemBoundary>
  );
});

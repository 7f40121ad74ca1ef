import { memo, Suspense } from 'react';
import { FeedCard, type Handedness } from '#/client/feed/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { toggleBookmark } from '#/services/state/engagement/bookmarks.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { quotePost, repostPost } from '#/services/state/engagement/localPosts.ts';
import { failUpload, retryUpload } from '#/services/state/engagement/uploadProgress.ts';
import { recordView, refreshViews } from '#/services/state/engagement/viewRecorder.ts';
import { engagement } from '#/services/state/engagement.ts';
import { findPost, homeFeed, removePost, selectPost } from '#/services/state/homeFeed.ts';
import { openCreatorStore, openProfile } from '#/services/state/navigation.ts';
import { openCommentContext, openComments, openPostShare } from '#/services/state/overlays.ts';
import { promotePost } from '#/services/state/promotion.ts';
import { openTip } from '#/services/state/tip.ts';
import { FeedItemBoundary } from '../startup/boundaries.tsx';
import { FeedSkeleton } from './FeedSkeleton.tsx';

// Home always needs the card, so its chunk loads in parallel with the first posts.
FeedCard.preload();

interface HomeFeedItemProps {
  id: string;
  postIndex?: number;
  currentUser?: CreatorProfile;
  handedness: Handedness;
}

/** One post of the Home feed. It draws anew only when something of its own has changed. */
export const HomeFeedItem = memo(function HomeFeedItem({ id, postIndex, currentUser, handedness }: HomeFeedItemProps) {
  const post = useStore(homeFeed, ({ posts }) => findPost(posts, id));
  const marks = useStore(engagement, ({ likedIds, bookmarkedIds }) => ({
    isLiked: post?.isLikedByMe ?? likedIds.has(id),
    isBookmarked: bookmarkedIds.has(id),
  }));
  if (!post) return null;
  return (
    <FeedItemBoundary itemId={id}>
      <Suspense fallback={<FeedSkeleton />}>
        <FeedCard
          post={post}
          postIndex={postIndex}
          currentUser={currentUser}
          handedness={handedness}
          {...marks}
          onView={recordView}
          onRefreshViews={refreshViews}
          onToggleLike={(liked) => toggleLike(id, liked)}
          onToggleBookmark={() => toggleBookmark(id)}
          onRepost={repostPost}
          onQuote={quotePost}
          onTipClick={openTip}
          onOpenStore={openCreatorStore}
          onOpenComments={openComments}
          onOpenCommentContext={openCommentContext}
          onSelectPost={selectPost}
          onOpenShareModal={openPostShare}
          onOpenProfile={openProfile}
          onPromoteClick={promotePost}
          onRetryUpload={retryUpload}
          onRemoveDraft={removePost}
          onSimulateFail={import.meta.env.DEV ? failUpload : undefined}
          onAddToast={notify}
        />
      </Suspense>
    </FeedItemBoundary>
  );
});

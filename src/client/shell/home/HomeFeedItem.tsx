import { lazy, memo, Suspense } from 'react';
import type { Handedness } from '#/client/feed/index.ts';
import { notify, useStore } from '#/client/kit/index.ts';
import { FeedItemBoundary } from '#/client/startup/boundaries.tsx';
import type { CreatorProfile } from '#/services/records.ts';
import { toggleBookmark } from '../engagement/bookmarks.ts';
import { toggleLike } from '../engagement/likes.ts';
import { quotePost, repostPost } from '../engagement/localPosts.ts';
import { failUpload, retryUpload } from '../engagement/uploadProgress.ts';
import { recordView, refreshViews } from '../engagement/viewRecorder.ts';
import { engagement } from '../stores/engagement.ts';
import { findPost, homeFeed, removePost, selectPost } from '../stores/homeFeed.ts';
import { openTip, promotePost } from '../stores/money.ts';
import { openCreatorStore, openProfile } from '../stores/navigation.ts';
import { openCommentContext, openComments, openPostShare } from '../stores/overlays.ts';
import { FeedSkeleton } from './FeedSkeleton.tsx';

const loadCard = () => import('#/client/feed/FeedCard.tsx');
const FeedCard = lazy(loadCard);
// Home cannot do without it: the module is on its way before the first posts are.
loadCard().catch(() => {});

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

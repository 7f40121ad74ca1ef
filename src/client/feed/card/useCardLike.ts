/*
 * Turns taps on a card into like requests and brings the stored post, the notices and the
 * animations in line with the outcome. `toggle`, `toggleViewerLike` and `likeFromDoubleTap` all
 * lead to the `set` of one like switch, which is given `send`, `onSaved` and `onFailed` to do the
 * rest. A reposted comment is liked through its parent post, other posts through their original
 * id.
 */
import { useRef } from 'react';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import { currentUserId, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { originalId, updatePost } from '#/services/state/posts.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { trackEngagement } from './trackEngagement.ts';

const FAILURE = 'Your Like could not be saved. Please try again.';

/** A reposted comment passes its likes on to the comment. Returns the new count. */
async function likeRepostedComment({ id, parentPostId = '', quotedComment, likes }: FeedPost, liked: boolean): Promise<number> {
  const commentId = quotedComment?.id ?? '';
  const { comments } = await whileCurrent(engage(parentPostId, 'comment_like', { commentId, liked }));
  // The response contains only the first page of comments.
  const count = comments?.find((comment) => comment.id === commentId)?.likesCount ?? Math.max(0, likes + (liked ? 1 : -1));
  // Without a count from the server, the card's own number is adjusted: 5 likes become 6 after a
  // like and 4 after an unlike, while 0 stays 0.
  updatePost(id, { isLikedByMe: liked, likes: count });
  return count;
}

/** The like state and actions of one card. A guest's click sends no like and leads to sign-up. */
export function useCardLike({ post }: FeedCardProps, isOwn: boolean) {
  const icon = useRef<HTMLSpanElement>(null);
  const { identity, refresh } = useCreatorLike(post.creator.id, isOwn);
  const { liked, count, set } = useLikeSwitch({
    liked: post.isLikedByMe,
    count: post.likes,
    async send(wanted) {
      if (post.isCommentRepost) return likeRepostedComment(post, wanted);
      const { likes } = await whileCurrent(engage(originalId(post), 'like', { liked: wanted }));
      toggleLike(originalId(post), wanted, likes);
      return likes;
    },
    onSaved(isNowLiked) {
      notify(isNowLiked ? 'Liked post' : 'Removed like', 'success', { subject: 'like' });
      trackEngagement(post, isNowLiked ? 'like' : 'unlike');
      if (isNowLiked) triggerFirstLikeBanner();
    },
    onFailed(error) {
      notifyFailure(error, FAILURE, { subject: 'like' });
    },
  });

  const fly = (from: Element | null = icon.current) => {
    if (identity?.isActive && from) startNotificationFly(from, identity.iconEmoji);
  };
  const toggle = (from?: Element | null) => {
    if (!currentUserId()) return toggleLike(originalId(post));
    // Only undefined makes `fly` fall back to the card's icon, so a null `from` is converted
    // first.
    if (!liked) fly(from ?? undefined);
    set(!liked);
  };

  const like: CardLike = {
    liked,
    count,
    identity,
    toggle,
    toggleViewerLike() {
      if (requireAccount('Sign in to like posts')) set(!liked);
    },
    // A double tap can add a like but not remove one. `liked` still holds this render's value
    // after `toggle`, so the second check picks out just the cases in which `toggle` did not call
    // `fly`: an already liked post, or a guest.
    likeFromDoubleTap(surface, point) {
      if (!liked) toggle();
      if (liked || !currentUserId()) fly();
      burstLike(surface, point, identity?.isActive ? identity.iconEmoji : undefined);
    },
  };
  return { like, icon, refreshIdentity: refresh };
}

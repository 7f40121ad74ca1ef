import { useRef } from 'react';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import { currentUserId, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { trackEngagement } from './trackEngagement.ts';

const FAILURE = 'Your Like could not be saved. Please try again.';
const NOT_PUBLISHED = 'This demo post is not published in the live database yet, so its Like cannot be saved.';

/** The like state and actions of one card. A guest's click sends no like and leads to sign-up. */
export function useCardLike({ post, isLiked = false, onToggleLike }: FeedCardProps, isOwn: boolean) {
  const icon = useRef<HTMLSpanElement>(null);
  const isFromVideo = useRef(false);
  const { identity, refresh } = useCreatorLike(post.creator.id, isOwn);
  const record = (liked?: boolean, count?: number) => (onToggleLike ? onToggleLike(liked) : toggleLike(post.id, liked, count));
  const { liked, count, set } = useLikeSwitch({
    liked: isLiked || post.isLikedByMe,
    count: post.likes,
    async send(wanted) {
      const { likes } = await whileCurrent(engage(post.id, 'like', { liked: wanted }));
      record(wanted, likes);
      return likes;
    },
    onSaved(isNowLiked) {
      notify(isNowLiked ? 'Liked post' : 'Removed like', 'success');
      trackEngagement(post, isNowLiked ? 'like' : 'unlike');
      if (isNowLiked) triggerFirstLikeBanner();
    },
    onFailed(error) {
      const message = failureText(error, FAILURE);
      notify(!isFromVideo.current && /not found/i.test(message) ? NOT_PUBLISHED : message, 'gold');
    },
  });

  const fly = (from: Element | null = icon.current) => {
    if (identity?.isActive && from) startNotificationFly(from, identity.iconEmoji);
  };
  const toggle = (from?: Element | null) => {
    if (!currentUserId()) return record();
    if (!liked) fly(from ?? undefined);
    isFromVideo.current = false;
    set(!liked);
  };

  const like: CardLike = {
    liked,
    count,
    identity,
    toggle,
    toggleViewerLike() {
      if (!currentUserId()) return notify('Sign in to like posts', 'gold');
      isFromVideo.current = true;
      set(!liked);
    },
    likeFromDoubleTap(surface, point) {
      if (!liked) toggle();
      if (liked || !currentUserId()) fly();
      burstLike(surface, point, identity?.isActive ? identity.iconEmoji : undefined);
    },
  };
  return { like, icon, refreshIdentity: refresh };
}

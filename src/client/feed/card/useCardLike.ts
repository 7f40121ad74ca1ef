import { useRef } from 'react';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { failureText } from '#/services/lib/index.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { trackEngagement } from './trackEngagement.ts';

const FAILURE = 'Your Like could not be saved. Please try again.';
const NOT_PUBLISHED = 'This demo post is not published in the live database yet, so its Like cannot be saved.';

type CardLikeProps = Pick<FeedCardProps, 'post' | 'isLiked' | 'onToggleLike' | 'onAddToast'> & { isOwn: boolean };

/** The like of one card. A guest's press is handed to the host, which asks to sign up first. */
export function useCardLike({ post, isLiked = false, onToggleLike, onAddToast, isOwn }: CardLikeProps) {
  const icon = useRef<HTMLSpanElement>(null);
  const isFromVideo = useRef(false);
  const { identity, refresh } = useCreatorLike(post.creator.id, isOwn);
  const { liked, count, set } = useLikeSwitch({
    liked: isLiked || post.isLikedByMe,
    count: post.likes,
    send: async (wanted) => (await engage(post.id, 'like', { liked: wanted })).likes,
    onSaved(isNowLiked) {
      onToggleLike?.(isNowLiked);
      onAddToast(isNowLiked ? 'Liked post' : 'Removed like', 'success');
      trackEngagement(post, isNowLiked ? 'like' : 'unlike');
      if (isNowLiked) triggerFirstLikeBanner();
    },
    onFailed(error) {
      const said = failureText(error, FAILURE);
      onAddToast(!isFromVideo.current && /not found/i.test(said) ? NOT_PUBLISHED : said, 'gold');
    },
  });

  const fly = (from: Element | null = icon.current) => {
    if (identity?.isActive && from) startNotificationFly(from, identity.iconEmoji);
  };
  const toggle = (from?: Element | null) => {
    if (!currentUserId()) return onToggleLike?.();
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
      if (!currentUserId()) return onAddToast('Sign in to like posts', 'gold');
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

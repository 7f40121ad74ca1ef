import { useRef } from 'react';
import { failureText } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { triggerFirstLikeBanner } from '#/services/firstLikeBanner.ts';
import { burstLike, startNotificationFly } from '../creatorLike/animateLike.ts';
import { useCreatorLike } from '../creatorLike/useCreatorLike.ts';
import { useLikeSwitch } from '../creatorLike/useLikeSwitch.ts';
import { engage } from '../engage.ts';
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

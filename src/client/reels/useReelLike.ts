import { useRef } from 'react';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useReelLikeSwitch } from '#/client/common/creatorLike/useReelLikeSwitch.ts';
import type { PressPoint } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import type { ReelItem } from '#/services/records.ts';

export type ReelLike = ReturnType<typeof useReelLike>['like'];

/** The like state and actions of one reel. */
export function useReelLike(reel: ReelItem, isOwn: boolean) {
  const likeIcon = useRef<HTMLSpanElement>(null);
  const { identity } = useCreatorLike(reel.creator.id, isOwn);
  const { liked, count, set } = useReelLikeSwitch(reel, { liked: `Liked @${reel.creator.name}'s reel`, removed: 'Removed like' });

  const emoji = identity?.isActive ? identity.iconEmoji : undefined;
  const startLikeFly = () => {
    if (emoji && likeIcon.current) startNotificationFly(likeIcon.current, emoji);
  };
  const toggleReelLike = () => {
    if (!liked && currentUserId()) startLikeFly();
    set(!liked);
  };
  /** Never removes a like. */
  const likeByDoubleTap = (surface: Element, point: PressPoint) => {
    if (liked || !currentUserId()) startLikeFly();
    if (!liked) toggleReelLike();
    burstLike(surface, point, emoji);
  };
  return { like: { liked, count, identity, toggle: toggleReelLike }, likeIcon, likeByDoubleTap };
}

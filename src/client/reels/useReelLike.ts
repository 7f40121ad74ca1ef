import { useRef } from 'react';
import { burstLike, startNotificationFly } from '#/client/common/creatorLike/animateLike.ts';
import { useCreatorLike } from '#/client/common/creatorLike/useCreatorLike.ts';
import { useLikeSwitch } from '#/client/common/creatorLike/useLikeSwitch.ts';
import type { PressPoint } from '#/client/kit/index.ts';
import { currentUserId, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { failureText, notify, useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { engagement } from '#/services/state/engagement.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';

const NOT_PUBLISHED = "This Reel is not available in Kelumi's published content yet.";

export type ReelLike = ReturnType<typeof useReelLike>['like'];

/** The like state and actions of one reel. A guest's tap sends no like and leads to sign-up. */
export function useReelLike({ id, creator, likesCount }: ReelItem, isOwn: boolean) {
  const likeIcon = useRef<HTMLSpanElement>(null);
  const { identity } = useCreatorLike(creator.id, isOwn);
  const { liked, count, set } = useLikeSwitch({
    liked: useStore(engagement, ({ likedIds }) => likedIds.has(id)),
    count: likesCount,
    async send(wanted) {
      const { likes } = await whileCurrent(engage(id, 'like', { liked: wanted }, 'Could not save your Like.'));
      toggleLike(id, wanted, likes);
      return likes;
    },
    onSaved(isNowLiked) {
      notify(isNowLiked ? `Liked @${creator.name}'s reel` : 'Removed like', isNowLiked ? 'success' : 'gold', { subject: 'like' });
      if (isNowLiked) triggerFirstLikeBanner();
    },
    onFailed(error) {
      const message = failureText(error, 'Your Like could not be saved. Please try again.');
      notify(/not found/i.test(message) ? NOT_PUBLISHED : message, 'error', { subject: 'like' });
    },
  });

  const emoji = identity?.isActive ? identity.iconEmoji : undefined;
  const startLikeFly = () => {
    if (emoji && likeIcon.current) startNotificationFly(likeIcon.current, emoji);
  };
  const toggleReelLike = () => {
    if (!currentUserId()) return toggleLike(id);
    if (!liked) startLikeFly();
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

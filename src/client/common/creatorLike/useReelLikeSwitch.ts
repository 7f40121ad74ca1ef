import { currentUserId, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { notify, notifyFailure, useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { toggleLike } from '#/services/state/engagement/likes.ts';
import { engagement } from '#/services/state/engagement.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import { useLikeSwitch } from './useLikeSwitch.ts';

/** The like state of one reel. A guest's tap sends no like and leads to sign-up. */
export function useReelLikeSwitch({ id, likesCount }: ReelItem, texts: { liked: string; removed: string }) {
  const { liked, count, set } = useLikeSwitch({
    liked: useStore(engagement, ({ likedIds }) => likedIds.has(id)),
    count: likesCount || 0,
    async send(wanted) {
      const { likes } = await whileCurrent(engage(id, 'like', { liked: wanted }, 'Could not save your Like.'));
      toggleLike(id, wanted, likes);
      return likes;
    },
    onSaved(isNowLiked) {
      notify(isNowLiked ? texts.liked : texts.removed, isNowLiked ? 'success' : 'gold', { subject: 'like' });
      if (isNowLiked) triggerFirstLikeBanner();
    },
    onFailed(error) {
      notifyFailure(error, 'Your Like could not be saved. Please try again.', { subject: 'like' });
    },
  });
  return { liked, count, set: (wanted: boolean) => (currentUserId() ? set(wanted) : toggleLike(id, wanted)) };
}

/*
 * Shows an undo notice for as long as the screen store's `lastDeletedReel` holds a reel, and
 * empties that field once the reel is restored or the notice expires.
 */
import DeletedPostNotice from '#/client/common/DeletedPostNotice.tsx';
import { useStore } from '#/services/lib/index.ts';
import { restoreReel } from '#/services/state/reels.ts';
import { jumpToReel, reelsScreen } from './reelsScreen.ts';

const TEXTS = { deleted: 'Video deleted', restored: 'Video restored.' };

const close = () => reelsScreen.set({ lastDeletedReel: null });

/** Offers to undo the latest deletion. */
export function UndoDeletion() {
  const reel = useStore(reelsScreen, (state) => state.lastDeletedReel);
  if (!reel) return null;
  const onRestored = () => {
    restoreReel(reel);
    jumpToReel(reel.id);
    close();
  };
  // Keyed by the reel, so a second deletion mounts a fresh notice instead of inheriting the state
  // of the first.
  return <DeletedPostNotice key={reel.id} postId={reel.id} texts={TEXTS} onRestored={onRestored} onExpired={close} />;
}

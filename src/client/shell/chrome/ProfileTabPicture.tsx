import { UserRound } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { Avatar, cx, useManagedVideo } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { currentUser } from '#/services/state/currentUserCard.ts';

function onPageVisibility(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

const isPageVisible = (): boolean => !document.hidden;

function MovingPicture({ src, className }: { src: string; className: string }) {
  // A phone stops the clip when the app goes to the background, and does not start it again by itself.
  const playing = useSyncExternalStore(onPageVisibility, isPageVisible);
  const ref = useManagedVideo({ src, playing, muted: true });
  return <video ref={ref} loop aria-hidden className={cx(className, 'object-cover')} />;
}

/** The reader's face on the bottom bar. */
export function ProfileTabPicture({ isActive }: { isActive: boolean }) {
  const { card, hasVideoAvatar } = useStore(currentUser, (state) => state);
  const look = cx('size-7 rounded-full', isActive && 'ring-2 ring-white');
  if (card?.videoAvatarUrl) return <MovingPicture src={card.videoAvatarUrl} className={look} />;
  if (card && !hasVideoAvatar) return <Avatar src={card.avatar} size={28} className={look} />;
  return (
    <span
      role="img"
      aria-label={hasVideoAvatar ? 'Profile video loading' : 'Guest profile'}
      className={cx(look, 'grid place-items-center bg-white text-ground')}
    >
      <UserRound aria-hidden size={18} />
    </span>
  );
}

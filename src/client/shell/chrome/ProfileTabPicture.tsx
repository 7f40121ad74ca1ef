/*
 * Draws the picture on the Profile tab from the current user's card: a looping video, a still
 * avatar or a placeholder icon. The video follows the visibility of the page, so that it plays
 * again when the user comes back.
 */
import { UserRound } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { Avatar, cx, useManagedVideo } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { currentUser } from '#/services/state/currentUserCard.ts';

/**
 * Kept outside the component, because React subscribes again whenever it is given a different
 * function.
 */
function onPageVisibility(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

const isPageVisible = (): boolean => !document.hidden;

function VideoAvatar({ src, className }: { src: string; className: string }) {
  // Phones pause the video when the app goes to the background, and do not resume it.
  const playing = useSyncExternalStore(onPageVisibility, isPageVisible);
  const ref = useManagedVideo({ src, playing, muted: true });
  return <video ref={ref} loop aria-hidden className={cx(className, 'object-cover')} />;
}

/** The user's avatar in the bottom bar. */
export function ProfileTabPicture({ isActive }: { isActive: boolean }) {
  const { card, hasVideoAvatar } = useStore(currentUser, (state) => state);
  const className = cx('size-7 rounded-full', isActive && 'ring-2 ring-white');
  // The order matters. If the user has a video avatar but its URL is not there yet, both
  // conditions fail and the placeholder says that the video is loading, instead of showing the
  // still picture first.
  if (card?.videoAvatarUrl) return <VideoAvatar src={card.videoAvatarUrl} className={className} />;
  if (card && !hasVideoAvatar) return <Avatar src={card.avatar} person={card.name} size={28} className={className} />;
  return (
    <span
      role="img"
      aria-label={hasVideoAvatar ? 'Profile video loading' : 'Guest profile'}
      className={cx(className, 'grid place-items-center', isActive ? 'bg-white text-ground' : 'bg-white/15')}
    >
      <UserRound aria-hidden size={18} />
    </span>
  );
}

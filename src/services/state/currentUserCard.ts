import { LOGO_URL } from '../../shared/logo.ts';
import type { AuthUser } from '../../shared/wire/auth.ts';
import { getAuthState, subscribeToAuth } from '../auth/index.ts';
import { createStore, latestOnly, useStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';

interface CurrentUserState {
  /** The signed-in user in the shape that cards use; null for guests. */
  card: CreatorProfile | null;
  /** The user has a video avatar, which may still be loading from device storage. */
  hasVideoAvatar: boolean;
  handedness: 'left' | 'right';
}

export const currentUser = createStore<CurrentUserState>({ card: null, hasVideoAvatar: false, handedness: 'right' });

export const useCurrentUserCard = (): CreatorProfile | undefined => useStore(currentUser, ({ card }) => card) ?? undefined;
export const useHandedness = (): 'left' | 'right' => useStore(currentUser, ({ handedness }) => handedness);

const toCard = (user: AuthUser, earlier: CreatorProfile | null): CreatorProfile => ({
  id: user.id,
  name: user.name,
  username: user.username,
  avatar: user.avatar || LOGO_URL,
  // The session's record does not include the badge.
  isVerified: earlier?.id === user.id && earlier.isVerified,
  location: user.location,
  bio: user.bio,
  followers: '0',
  totalTipped: 0,
});

/** Prefix of the URL of a video that is stored only on this device. */
const LOCAL_VIDEO_PREFIX = 'idb:';
const videos = latestOnly();
let shownVideo = '';

async function playableVideo(source: string): Promise<string | null> {
  if (!source.startsWith(LOCAL_VIDEO_PREFIX)) return source;
  const { readProfileMedia } = await import('../device/profileMedia.ts');
  return readProfileMedia('video_avatar');
}

async function update(): Promise<void> {
  const { user } = getAuthState();
  const source = user?.videoAvatarUrl || '';
  const video = `${user?.id} ${source}`;
  const isSameVideo = video === shownVideo;
  shownVideo = video;
  currentUser.set(({ card }) => ({
    card: user && { ...toCard(user, card), videoAvatarUrl: isSameVideo ? card?.videoAvatarUrl : undefined },
    hasVideoAvatar: source !== '',
    handedness: user?.handedness === 'left' ? 'left' : 'right',
  }));
  if (isSameVideo) return;
  const isLatest = videos.start();
  const videoAvatarUrl = source && (await playableVideo(source).catch(() => null));
  if (videoAvatarUrl && isLatest()) currentUser.set(({ card }) => ({ card: card && { ...card, videoAvatarUrl } }));
}

/** Called with what the user's public profile says. */
export const setOwnBadge = (userId: string, isVerified: boolean): void =>
  currentUser.set(({ card }) => ({ card: card?.id === userId ? { ...card, isVerified } : card }));

/** Keeps the card in sync with the session. */
export function watchCurrentUser(): void {
  update();
  subscribeToAuth(update);
}

import { LOGO_URL } from '../../shared/logo.ts';
import { type AuthState, accountManager, getAuthState, type StoredAccount, subscribeToAuth } from '../auth/index.ts';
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

const isLogo = (picture: string): boolean => /(^|\/)kelumi[-_]?logo\.png($|[?#])/i.test(picture);

/** The first avatar that is not the placeholder logo, or the logo if there is none. */
function pickAvatar(...pictures: (string | null | undefined)[]): string {
  const available = pictures.filter((picture) => picture);
  return available.find((picture) => picture && !isLogo(picture)) || available[0] || LOGO_URL;
}

type User = NonNullable<AuthState['user']>;

function toCard(user: User, account: StoredAccount): CreatorProfile {
  return {
    id: account.id || user.id,
    name: account.name || user.name,
    username: account.username || user.username,
    avatar: pickAvatar(account.avatar, user.avatar),
    isVerified: Boolean(account.isVerified || user.isVerified),
    location: account.location || user.location || '',
    bio: account.bio || user.bio || '',
    followers: account.followersCount || '0',
    totalTipped: 0,
  };
}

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
  const account = accountManager.getActiveAccount();
  const source = (user && (account.videoAvatarUrl || user.videoAvatarUrl)) || '';
  const video = [user?.id, account.id, source].join(' ');
  const isSameVideo = video === shownVideo;
  shownVideo = video;
  currentUser.set(({ card }) => ({
    card: user && { ...toCard(user, account), videoAvatarUrl: isSameVideo ? card?.videoAvatarUrl : undefined },
    hasVideoAvatar: source !== '',
    handedness: user?.handedness === 'left' ? 'left' : 'right',
  }));
  if (isSameVideo) return;
  const isLatest = videos.start();
  const videoAvatarUrl = source && (await playableVideo(source).catch(() => null));
  if (videoAvatarUrl && isLatest()) currentUser.set(({ card }) => ({ card: card && { ...card, videoAvatarUrl } }));
}

/** Keeps the card in sync with the session and the stored account. */
export function watchCurrentUser(): void {
  update();
  subscribeToAuth(update);
  accountManager.subscribe(update);
}

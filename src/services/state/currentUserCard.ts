import { accountManager, authService, type StoredAccount } from '../auth/index.ts';
import { createStore, latestOnly, useStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';

interface CurrentUserState {
  /** The signed-in person as cards show them; null for guests. */
  card: CreatorProfile | null;
  /** A moving profile picture exists, though it may still have to be read from the device. */
  hasVideoAvatar: boolean;
  handedness: 'left' | 'right';
}

export const currentUser = createStore<CurrentUserState>({ card: null, hasVideoAvatar: false, handedness: 'right' });

export const useCurrentUserCard = (): CreatorProfile | undefined => useStore(currentUser, ({ card }) => card) ?? undefined;
export const useHandedness = (): 'left' | 'right' => useStore(currentUser, ({ handedness }) => handedness);

const LOGO = '/kelumi-logo.png';
const isLogo = (picture: string): boolean => /(^|\/)kelumi[-_]?logo\.png($|[?#])/i.test(picture);

/** A picture of the person's own, before the logo that stands in for one. */
function ownPicture(...pictures: (string | null | undefined)[]): string {
  const given = pictures.filter((picture) => picture);
  return given.find((picture) => picture && !isLogo(picture)) || given[0] || LOGO;
}

type Person = NonNullable<ReturnType<typeof authService.getAuthenticatedUser>>;

function toCard(user: Person, account: StoredAccount): CreatorProfile {
  return {
    id: account.id || user.id,
    name: account.name || user.name,
    username: account.username || user.username,
    avatar: ownPicture(account.avatar, user.avatar),
    isVerified: Boolean(account.isVerified || user.isVerified),
    location: account.location || user.location || '',
    bio: account.bio || user.bio || '',
    followers: account.followersCount || '0',
    totalTipped: 0,
  };
}

/** Stands in front of the address of a video that only this device has. */
const ON_DEVICE = 'idb:';
const videos = latestOnly();
let shownVideo = '';

async function playableVideo(source: string): Promise<string | null> {
  if (!source.startsWith(ON_DEVICE)) return source;
  const { readProfileMedia } = await import('../device/profileMedia.ts');
  return readProfileMedia('video_avatar');
}

async function update(): Promise<void> {
  const user = authService.getAuthenticatedUser();
  const account = accountManager.getActiveAccount();
  const source = (user && (account.videoAvatarUrl || user.videoAvatarUrl)) || '';
  const video = [user?.id, account.id, source].join(' ');
  const isKnown = video === shownVideo;
  shownVideo = video;
  currentUser.set(({ card }) => ({
    card: user && { ...toCard(user, account), videoAvatarUrl: isKnown ? card?.videoAvatarUrl : undefined },
    hasVideoAvatar: source !== '',
    handedness: user?.handedness === 'left' ? 'left' : 'right',
  }));
  if (isKnown) return;
  const isLatest = videos.start();
  const videoAvatarUrl = source && (await playableVideo(source).catch(() => null));
  if (videoAvatarUrl && isLatest()) currentUser.set(({ card }) => ({ card: card && { ...card, videoAvatarUrl } }));
}

/** Keeps the card in step with the session and the stored account. */
export function watchCurrentUser(): void {
  update();
  authService.subscribe(update);
  accountManager.subscribe(update);
}

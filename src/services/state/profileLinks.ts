import { getAuthState } from '../auth/index.ts';
import { blankCreator } from '../blankCreator.ts';
import { openOwnProfile, openProfile } from './navigation.ts';

const linkOrigin: string = (import.meta.env.VITE_PROFILE_LINK_ORIGIN ?? '').trim().replace(/\/$/, '');

/** The URL that opens a profile. */
export const profileLink = (username: string): string => `${linkOrigin || window.location.origin}/@${username.replace(/^@/, '')}`;

/** The form of that URL that a chat's details share. */
export const contactLink = (username: string): string => profileLink(username).replace(/\/@(?=[^/]*$)/, '/c/');

/** Opens the profile that the page's path names, as "/@amara" or "/c/amara". The profile page loads everything but the handle. */
export function openLinkedProfile(): void {
  const { pathname, search, hash } = window.location;
  const handle = /^\/(?:@|%40|c\/@?)(\w+)\/?$/.exec(pathname)?.[1];
  if (!handle) return;
  // The URL does not follow navigation, so it would keep naming this profile on every other screen.
  window.history.replaceState(null, '', `/${search}${hash}`);
  const username = `@${handle.toLowerCase()}`;
  if (username === getAuthState().user?.username) openOwnProfile();
  else openProfile(blankCreator({ username }));
}

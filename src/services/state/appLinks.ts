import { getAuthState } from '../auth/index.ts';
import { blankCreator } from '../blankCreator.ts';
import { replaceUrl } from '../lib/index.ts';
import { openProfile, openTab } from './navigation.ts';
import { openPostById } from './openPostById.ts';

const linkOrigin: string = (import.meta.env.VITE_PROFILE_LINK_ORIGIN ?? '').trim().replace(/\/$/, '');

/** The URL that opens a profile. */
export const profileLink = (username: string): string => `${linkOrigin || window.location.origin}/@${username}`;

/** The form of that URL that a chat's details share. */
export const contactLink = (username: string): string => profileLink(username).replace(/\/@(?=[^/]*$)/, '/c/');

/** The URL that opens a post. Never derived from the page's URL, which may contain a sign-in code. */
export const postLink = (id: string): string => `${window.location.origin}/?post=${encodeURIComponent(id)}`;

/** Opens the post named by `?post=` in the page's URL. */
export function openLinkedPost(): void {
  const postId = new URLSearchParams(window.location.search).get('post');
  if (postId) openPostById(postId);
}

/** Opens the profile that the page's path names, as "/@amara" or "/c/amara". The profile page loads everything but the handle. */
export function openLinkedProfile(): void {
  const { pathname, search, hash } = window.location;
  const handle = /^\/(?:@|%40|c\/@?)([\w.]+)\/?$/.exec(pathname)?.[1];
  if (!handle) return;
  // The URL does not follow navigation, so it would keep naming this profile on every other screen.
  replaceUrl(`/${search}${hash}`);
  const username = handle.toLowerCase();
  if (username === getAuthState().user?.username) openTab('profile');
  else openProfile(blankCreator({ username }));
}

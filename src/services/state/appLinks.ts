import { currentUserId, onAccountChange } from '../accountScope.ts';
import { getAuthState } from '../auth/index.ts';
import { blankCreator } from '../blankCreator.ts';
import { removeQueryKeys, replaceUrl } from '../lib/index.ts';
import { navigation, openProfile, openTab, type ShellTab } from './navigation.ts';
import { openPostById } from './openPostById.ts';

const linkOrigin: string = (import.meta.env.VITE_PROFILE_LINK_ORIGIN ?? '').trim().replace(/\/$/, '');

/** The URL that opens a profile. */
export const profileLink = (username: string): string => `${linkOrigin || window.location.origin}/@${username}`;

/** The form of that URL that a chat's details share. */
export const contactLink = (username: string): string => profileLink(username).replace(/\/@(?=[^/]*$)/, '/c/');

/** The URL that opens a post. Never derived from the page's URL, which may contain a sign-in code. */
export const postLink = (id: string): string => `${window.location.origin}/?post=${encodeURIComponent(id)}`;

/** Many guests sign in to respond to what a link opened, which resets every screen. Most do so on the profile tab. */
function reopenAfterSignIn(tab: ShellTab, open: () => void): void {
  if (currentUserId()) return;
  const stop = onAccountChange(() => {
    stop();
    if ([tab, 'profile'].includes(navigation.get().tab)) open();
  });
}

/** Opens the post named by `?post=` in the page's URL. */
export async function openLinkedPost(postId = new URLSearchParams(window.location.search).get('post')): Promise<void> {
  if (!postId) return;
  reopenAfterSignIn(postId.startsWith('reel_') ? 'reels' : 'home', () => openLinkedPost(postId));
  // Only now, because a reload while it loads must still open it. A later one must not.
  if (await openPostById(postId)) removeQueryKeys(['post']);
}

/** Opens the profile that the page's path names, as "/@amara" or "/c/amara". The profile page loads everything but the handle. */
export function openLinkedProfile(): void {
  const { pathname, search, hash } = window.location;
  const handle = /^\/(?:@|%40|c\/@?)([\w.]+)\/?$/.exec(pathname)?.[1];
  if (!handle) return;
  // The URL does not follow navigation, so it would keep naming this profile on every other screen.
  replaceUrl(`/${search}${hash}`);
  const username = handle.toLowerCase();
  const open = () => {
    if (username === getAuthState().user?.username) openTab('profile');
    else openProfile(blankCreator({ username }));
  };
  open();
  reopenAfterSignIn('profile', open);
}

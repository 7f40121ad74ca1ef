/*
 * Turns the auth state into a complete advertiser; an empty name, username or avatar falls back
 * just as a missing one does.
 */
import { useAuthState } from '#/services/auth/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { Advertiser } from './creatives.ts';

/** The signed-in user, with fallbacks for a guest. */
export function useAdvertiser(): Advertiser {
  const { user } = useAuthState();
  return {
    name: user?.name || 'Kelumi Creator',
    username: user?.username || 'creator',
    avatar: user?.avatar || LOGO_URL,
    isVerified: Boolean(user?.isVerified),
  };
}

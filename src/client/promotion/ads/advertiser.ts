import { useActiveAccount } from '#/services/auth/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { Advertiser } from './creatives.ts';

/** The active account, with fallbacks for a guest. */
export function useAdvertiser(): Advertiser {
  const { name, username, avatar, isVerified } = useActiveAccount().activeAccount;
  return {
    name: name || 'Kelumi Creator',
    username: formatHandle(username) || '@creator',
    avatar: avatar || LOGO_URL,
    isVerified: Boolean(isVerified),
  };
}

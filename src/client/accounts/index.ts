// Sign-up, sign-in and account switching. The session itself is in services/auth.
import { onDemand } from '#/client/kit/index.ts';

export const AccountSwitcherSheet = onDemand(() => import('./switcher/AccountSwitcherSheet.tsx'));
export const CountryPhoneCelebration = onDemand(() => import('./contact/CountryPhoneCelebration.tsx'));
export const ProgressiveContactBanners = onDemand(() => import('./contact/ProgressiveContactBanners.tsx'));
export const WumbleWelcomeBanner = onDemand(() => import('./welcome/WumbleWelcomeBanner.tsx'));

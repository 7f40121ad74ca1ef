// Screens that come with their first showing, each from a module of its own. Draw them inside `Opening`.
import { onDemand } from '#/client/kit/lazy/onDemand.tsx';

export const AccountSwitcherSheet = onDemand(() => import('#/client/accounts/switcher/AccountSwitcherSheet.tsx'));
export const ApkUpdateModal = onDemand(async () => ({ default: (await import('./updates/ApkUpdateModal.tsx')).ApkUpdateModal }));
export const CelebrationOverlay = onDemand(() => import('./CelebrationOverlay.tsx'));
export const CommentsDrawer = onDemand(() => import('#/client/feed/comments/CommentsDrawer.tsx'));
export const CountryPhoneCelebration = onDemand(() => import('#/client/accounts/contact/CountryPhoneCelebration.tsx'));
export const LikeMascotBanner = onDemand(() => import('#/client/feed/LikeMascotBanner.tsx'));
export const NotHereOverlay = onDemand(() => import('./overlays/NotHereOverlay.tsx'));
export const NotificationsOverlay = onDemand(() => import('./notifications/NotificationsOverlay.tsx'));
export const PostShareModal = onDemand(() => import('#/client/feed/share/PostShareModal.tsx'));
export const ProgressiveContactBanners = onDemand(() => import('#/client/accounts/contact/ProgressiveContactBanners.tsx'));
export const ShareModal = onDemand(() => import('#/client/feed/share/ShareModal.tsx'));
export const WumbleWelcomeBanner = onDemand(() => import('#/client/accounts/welcome/WumbleWelcomeBanner.tsx'));

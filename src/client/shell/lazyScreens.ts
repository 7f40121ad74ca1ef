// Screens that come with their first showing, each from a module of its own.
import { lazy } from 'react';

export const AccountSwitcherSheet = lazy(() => import('#/client/accounts/switcher/AccountSwitcherSheet.tsx'));
export const ApkUpdateModal = lazy(async () => ({ default: (await import('./updates/ApkUpdateModal.tsx')).ApkUpdateModal }));
export const CelebrationOverlay = lazy(() => import('./CelebrationOverlay.tsx'));
export const CommentsDrawer = lazy(() => import('#/client/feed/comments/CommentsDrawer.tsx'));
export const CountryPhoneCelebration = lazy(() => import('#/client/accounts/contact/CountryPhoneCelebration.tsx'));
export const LikeMascotBanner = lazy(() => import('#/client/feed/LikeMascotBanner.tsx'));
export const NotHereOverlay = lazy(() => import('./overlays/NotHereOverlay.tsx'));
export const NotificationsOverlay = lazy(() => import('./notifications/NotificationsOverlay.tsx'));
export const PostShareModal = lazy(() => import('#/client/feed/share/PostShareModal.tsx'));
export const ProgressiveContactBanners = lazy(() => import('#/client/accounts/contact/ProgressiveContactBanners.tsx'));
export const ShareModal = lazy(() => import('#/client/feed/share/ShareModal.tsx'));
export const WumbleWelcomeBanner = lazy(() => import('#/client/accounts/welcome/WumbleWelcomeBanner.tsx'));

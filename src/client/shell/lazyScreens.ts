// The shell's own code-split components. Render them inside `LazyOverlay` or `LazyBoundary`.
import { CommentsDrawer } from '#/client/feed/index.ts';
import { onDemand } from '#/client/kit/index.ts';
import { ProfilePage } from '#/client/profile/index.ts';

export const ActionNotificationToast = onDemand(() => import('./banners/ActionNotificationToast.tsx'));
export const ApkUpdateModal = onDemand(async () => ({ default: (await import('./updates/ApkUpdateModal.tsx')).ApkUpdateModal }));
export const CelebrationOverlay = onDemand(() => import('./CelebrationOverlay.tsx'));
export const ContactPrompts = onDemand(() => import('./banners/ContactPrompts.tsx'));
export const ExportProgressBar = onDemand(() => import('./export/ExportProgressBar.tsx'));
export const NotificationsOverlay = onDemand(() => import('./notifications/NotificationsOverlay.tsx'));
export const OfflineBanner = onDemand(async () => ({ default: (await import('./banners/StatusBanners.tsx')).OfflineBanner }));
export const PersonalMoments = onDemand(() => import('./banners/PersonalMoments.tsx'));
export const SearchPanel = onDemand(() => import('./chrome/SearchPanel.tsx'));
export const StatusBanners = onDemand(async () => ({ default: (await import('./banners/StatusBanners.tsx')).StatusBanners }));
export const UpdateBanner = onDemand(() => import('./updates/UpdateBanner.tsx'));
export const UploadProgress = onDemand(() => import('./home/UploadProgress.tsx'));

/**
 * The service worker caches only what has been requested. Without these small chunks, search and sign-out would not work offline. The
 * comments would, but are opened so often that the first time should not wait for a download.
 */
export function preloadForOffline(): void {
  for (const screen of [SearchPanel, ProfilePage, CommentsDrawer]) screen.preload();
  // A chunk that a new release has removed reloads the page, which must not happen during an upload.
  UploadProgress.preload();
}

// The shell's own lazily loaded screens. Render them inside `Opening`.
import { onDemand } from '#/client/kit/index.ts';

export const ApkUpdateModal = onDemand(async () => ({ default: (await import('./updates/ApkUpdateModal.tsx')).ApkUpdateModal }));
export const CelebrationOverlay = onDemand(() => import('./CelebrationOverlay.tsx'));
export const NotHereOverlay = onDemand(() => import('./overlays/NotHereOverlay.tsx'));
export const NotificationsOverlay = onDemand(() => import('./notifications/NotificationsOverlay.tsx'));

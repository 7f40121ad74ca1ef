// Promoting posts, and the growth programme.
import { onDemand } from '#/client/kit/index.ts';

export const AdsManager = onDemand(() => import('./ads/AdsManager.tsx'));
export const GrowthDashboard = onDemand(() => import('./growth/GrowthDashboard.tsx'));

// Profiles, follow suggestions, the settings drawer and the creator studio.
import { onDemand } from '#/client/kit/index.ts';

export const ProfilePage = onDemand(() => import('./ProfilePage.tsx'));
export const WhoToFollowCarousel = onDemand(() => import('./discovery/WhoToFollowCarousel.tsx'));

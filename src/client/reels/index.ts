// The Reels tab.
import { onDemand } from '#/client/kit/index.ts';

export const ReelsPage = onDemand(() => import('./ReelsPage.tsx'));

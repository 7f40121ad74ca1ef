// The games hub and its three games.
import { onDemand } from '#/client/kit/index.ts';

export const KelumiGamesHub = onDemand(() => import('./KelumiGamesHub.tsx'));

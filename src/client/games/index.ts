// The games hub and its games.
import { onDemand } from '#/client/kit/index.ts';

export const KelumiGamesHub = onDemand(() => import('./KelumiGamesHub.tsx'));

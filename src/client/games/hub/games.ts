/*
 * Maps each game's id to its screen, whose code is fetched by a dynamic import when needed.
 */
import { onDemand } from '#/client/kit/index.ts';

export const GAMES = {
  lagos_extraction: onDemand(() => import('../race/LagosExtractionGame.tsx')),
  accusation: onDemand(() => import('../accusation/AccusationGame.tsx')),
  military: onDemand(() => import('../cadet/MilitaryAcademyGame.tsx')),
};

export type GameId = keyof typeof GAMES;

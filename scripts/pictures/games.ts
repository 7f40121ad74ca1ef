import type { Posters } from './poster.ts';

export const GAMES_PICTURES: Posters = {};

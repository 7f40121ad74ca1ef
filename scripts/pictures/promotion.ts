import type { Posters } from './poster.ts';

export const PROMOTION_PICTURES: Posters = {};

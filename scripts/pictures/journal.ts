import type { Posters } from './poster.ts';

export const JOURNAL_PICTURES: Posters = {};

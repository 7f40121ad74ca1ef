/*
 * Turns the interaction catalog into a list of themes that can be looked up by id or searched by
 * text.
 */
import { textFilter } from '#/services/lib/index.ts';
import { CREATOR_INTERACTION_CATALOG } from '#/shared/interactionCatalog.ts';

export const DEFAULT_THEME = 'football';

/**
 * The catalog key is written after the spread, so it wins over a category field in the entry.
 */
const THEMES = Object.entries(CREATOR_INTERACTION_CATALOG).map(([category, theme]) => ({ ...theme, category }));

export const findTheme = (id: string) => THEMES.find(({ category }) => category === id);

export function requireTheme(id: string) {
  const theme = findTheme(id);
  if (!theme) throw new Error('Choose a Custom Like theme before continuing.');
  return theme;
}

export function searchThemes(text: string) {
  const matches = textFilter(text);
  // Underscores become spaces, so a category like `hip_hop` is matched as `hip hop`.
  return THEMES.filter(({ label, category }) => matches(`${label} ${category.replaceAll('_', ' ')}`));
}

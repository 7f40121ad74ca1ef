import { plainLetters } from '#/shared/handle.ts';

/** Returns whether any of the texts contains what the user typed into a search field, in any case and with or without accents. */
export function textFilter(typed: string) {
  const wanted = plainLetters(typed.trim());
  return (...texts: (string | null | undefined)[]): boolean => !wanted || texts.some((text) => plainLetters(text ?? '').includes(wanted));
}

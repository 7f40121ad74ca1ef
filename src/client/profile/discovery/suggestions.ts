/*
 * Turns server cards and contact matches into suggestions, merges such lists, and prepares address
 * book numbers for the search. The functions hold no state; the suggestions hook combines them.
 */
import { type ContactMatch, MAX_CONTACTS, type PeopleCard } from '#/shared/wire/social.ts';
import { type Profile, toProfile } from '../profile.ts';

export interface SuggestedCreator extends Profile {
  /** Why the account is suggested. */
  mutualInfo: string;
}

function reasonFor(card: PeopleCard | ContactMatch): string {
  // The presence of the field tells the two types apart, not its value: a card with 0 mutual
  // connections is still no contact match.
  if (!('mutualCount' in card)) return 'From your contacts';
  const count = card.mutualCount;
  return count > 0 ? `👤 ${count} mutual ${count === 1 ? 'connection' : 'connections'}` : 'Suggested for you';
}

export const toSuggestion = (card: PeopleCard | ContactMatch): SuggestedCreator => ({
  ...toProfile({
    ...card,
    name: card.name || card.username,
    location: card.location || 'Africa',
    followers: String(card.followerCount ?? 0),
  }),
  mutualInfo: reasonFor(card),
});

const MAX_SUGGESTIONS = 30;

/**
 * On a duplicate id the match wins. The cut drops people from the end: 5 matches and 28 others, 2
 * of them duplicates, make 31, so the last one goes.
 */
export const withMatchesFirst = (matches: SuggestedCreator[], current: SuggestedCreator[]): SuggestedCreator[] =>
  [...matches, ...current.filter(({ id }) => !matches.some((match) => match.id === id))].slice(0, MAX_SUGGESTIONS);

/** The international form of an address book's number, reading national numbers as Nigerian. Empty if it has no known form. */
export function normalizeContactPhone(number: string): string {
  const text = number.trim();
  const digits = text.replace(/\D/g, '');
  if (text.startsWith('+') && /^\d{7,15}$/.test(digits)) return `+${digits}`;
  // The limits include the two leading zeros, leaving 7 to 15 digits as in the "+" form.
  if (text.startsWith('00') && /^\d{9,17}$/.test(digits)) return `+${digits.slice(2)}`;
  if (/^0\d{10}$/.test(digits)) return `+234${digits.slice(1)}`;
  return /^234\d{10}$/.test(digits) ? `+${digits}` : '';
}

/**
 * Normalizing comes first so that two spellings of one number collapse, and cutting comes last so
 * that the limit counts distinct, usable numbers.
 */
export const numbersToMatch = (numbers: string[]): string[] =>
  [...new Set(numbers.map(normalizeContactPhone).filter(Boolean))].slice(0, MAX_CONTACTS);

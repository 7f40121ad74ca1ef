import type { Fields } from '../../../server/values.ts';
import { isAdultBirthDate } from '../../../shared/agePolicy.ts';
import { PROFILE_FIELD_LIST } from '../../../shared/profileFields.ts';
import { boundedJson, boundedText } from '../../fieldLimits.ts';
import { HttpError } from '../../router.ts';

/** Returns the first non-blank of these fields, trimmed. Throws a 422 for an oversized one. */
export function firstText(body: Fields, ...names: string[]): string {
  for (const name of names) {
    const text = boundedText(body[name]).trim();
    if (text) return text;
  }
  return '';
}

/** Returns the first of these fields that is present, even if it is null. */
export function present(body: Fields, ...names: string[]): unknown {
  return names.map((name) => body[name]).find((value) => value !== undefined);
}

/** The stored form of a list column: JSON for an array of texts, plain text for anything else. */
export const listText = (value: unknown): string =>
  Array.isArray(value) && value.every((item) => typeof item === 'string') ? boundedJson(value) : boundedText(value);

const CREATOR_PLANS = ['I want to become a creator', 'I want to earn from my content'];

export const wantsToCreate = (futureDirection: unknown): boolean =>
  Array.isArray(futureDirection) && CREATOR_PLANS.some((plan) => futureDirection.includes(plan));

export function requireAdult(birthDate: unknown): void {
  if (isAdultBirthDate(birthDate)) return;
  const message = 'Kelumi accounts are for people aged 18 and above. Please enter a valid date of birth.';
  throw new HttpError(422, 'AGE_REQUIREMENT_NOT_MET', message);
}

export const isGender = (text: string): boolean => ['male', 'female'].includes(text.toLowerCase());

const MAX_LENGTHS: Record<string, number | undefined> = {
  display_name: 80,
  ...Object.fromEntries(PROFILE_FIELD_LIST.map(({ column, maxLength }) => [column, maxLength])),
};

export function checkLengths(columns: object): void {
  for (const [column, value] of Object.entries(columns)) {
    const limit = MAX_LENGTHS[column];
    if (!limit || typeof value !== 'string' || value.length <= limit) continue;
    throw new HttpError(422, 'VALIDATION_FAILED', `Your ${column.replaceAll('_', ' ')} can have at most ${limit} characters.`);
  }
}

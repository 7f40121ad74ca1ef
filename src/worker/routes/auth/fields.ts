import { asText } from '../../../server/values.ts';
import { isAdultBirthDate } from '../../../shared/agePolicy.ts';
import { HttpError, readJson } from '../../router.ts';

export type Fields = Record<string, unknown>;

/** The body's fields. Broken JSON is a failure; JSON that is no object has no fields. */
export async function readFields(request: Request): Promise<Fields> {
  const body = await readJson(request);
  return typeof body === 'object' && body !== null ? (body as Fields) : {};
}

/** The first of these fields that holds text, trimmed. */
export function firstText(body: Fields, ...names: string[]): string {
  for (const name of names) {
    const text = asText(body[name]).trim();
    if (text) return text;
  }
  return '';
}

/** The first of these fields that the body has at all, null included. */
export function present(body: Fields, ...names: string[]): unknown {
  return names.map((name) => body[name]).find((value) => value !== undefined);
}

/** A list column's text: a list as JSON, anything else as it reads. */
export const listText = (value: unknown): string => (Array.isArray(value) ? JSON.stringify(value) : asText(value));

const CREATOR_PLANS = ['I want to become a creator', 'I want to earn from my content'];

export const wantsToCreate = (futureDirection: unknown): boolean =>
  Array.isArray(futureDirection) && CREATOR_PLANS.some((plan) => futureDirection.includes(plan));

export function requireAdult(birthDate: unknown): void {
  if (isAdultBirthDate(birthDate)) return;
  const message = 'Kelumi accounts are for people aged 18 and above. Please enter a valid date of birth.';
  throw new HttpError(422, 'AGE_REQUIREMENT_NOT_MET', message);
}

export const isGender = (text: string): boolean => ['male', 'female'].includes(text.toLowerCase());

/** The handle as asked for, with "_" in place of every character that handles cannot have. */
export function toHandle(text: string): string {
  return text
    .replace(/^@/, '')
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9_]/g, '_')
    .slice(0, 24);
}

/**
 * These texts travel with every post and in every list of people. Only pictures and sounds may be large, the avatar within
 * bounds: it may be the picture itself, which then lies in the way of every look at its row.
 */
const MAX_LENGTHS: Record<string, number> = {
  avatar_url: 500_000,
  video_avatar_url: 2048,
  display_name: 80,
  first_name: 80,
  bio: 2000,
  interests: 2000,
  future_direction: 2000,
  creator_interests: 2000,
  location: 300,
  website: 300,
  category: 300,
  mood: 300,
  account_type: 300,
  theme_preset: 300,
  button_style: 300,
};

export function checkLengths(columns: object): void {
  for (const [column, value] of Object.entries(columns)) {
    const most = MAX_LENGTHS[column];
    if (!most || typeof value !== 'string' || value.length <= most) continue;
    throw new HttpError(422, 'VALIDATION_FAILED', `Your ${column.replaceAll('_', ' ')} can have at most ${most} characters.`);
  }
}

// Which names and handles people may take. Nobody may pose as Kelumi, in an app that moves money.

import { isInternalId, testPrefixOf } from '../shared/handle.ts';
import { HttpError } from './router.ts';

/** Each letter, followed by the characters that pass for it. */
const LOOKALIKES = 'a4аα cс e3еε i1lі kкκ l1i mм o0оο pр s5ѕ tт uυ yу'.split(' ');

const similar = (pattern: string): string =>
  pattern.replace(/[a-z]/g, (letter) => `[${LOOKALIKES.find((group) => group.startsWith(letter)) ?? letter}]`);

const BRAND = new RegExp(similar('k ?e ?l ?u ?m ?i'), 'g');
const OFFICIAL = similar(
  'official|admin(istrator)?|moderator|support|help( ?desk| ?cent(er|re))?|customer ?care|security|payment|refund|wallet',
);
/** On their own, the words that are not official can be names. */
const WORDS = `((${OFFICIAL}|${similar('customer|tech|team|staff|pay|payout|bank|bonus|giveaway')})[s0-9 ]*)+`;
const HAS_WORDS = new RegExp(`(^| )${WORDS}( |$)`);
const ONLY_WORDS = new RegExp(`^(?=.*(${OFFICIAL}))${WORDS}$`);

/** Whether a name is the brand alone or beside one of the words, or consists of official words. */
function isOfficialName(name: string): boolean {
  const words = name
    .slice(0, 80)
    .replace(/[™℠]/g, '')
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[\p{M}\p{C}\p{Default_Ignorable_Code_Point}]/gu, '')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
  const others = words.replace(BRAND, ' ');
  return others === words ? ONLY_WORDS.test(words) : !/\p{L}/u.test(others) || HAS_WORDS.test(others);
}

/** Spaces, control characters, and letters that are rendered as nothing. */
const INVISIBLE = /[\s\p{C}\p{Z}\p{M}\p{Default_Ignorable_Code_Point}\u2800]/gu;

function nameProblem(name: string): string | undefined {
  if (!name.replace(INVISIBLE, '')) return 'Your name needs at least one visible character.';
  // They would show "imulek" as "kelumi".
  if (/[\u202d\u202e]/.test(name)) return 'Your name cannot contain characters that reverse the text.';
  return isOfficialName(name) ? "This name is reserved for Kelumi's own accounts. Please choose another one." : undefined;
}

export const isFreeName = (name: string): boolean => !nameProblem(name);

/** Whether the system may give this handle to a user who did not choose one: neither the handle nor its owner's posts may be hidden. */
export const isFreeHandle = (handle: string): boolean =>
  handle.length >= 2 && !isOfficialName(handle) && !testPrefixOf(handle) && !isInternalId(handle);

/** Throws a 422 for a display name that nobody may take. */
export function checkName(name: string): void {
  const problem = nameProblem(name);
  if (problem) throw new HttpError(422, 'VALIDATION_FAILED', problem);
}

/** Returns a new handle. Throws a 422 for one that is too short or that nobody may take. */
export function checkHandle(handle: string, minLength: number, tooShort: string): string {
  if (handle.length < minLength) throw new HttpError(422, 'VALIDATION_FAILED', tooShort);
  if (isOfficialName(handle)) throw new HttpError(422, 'VALIDATION_FAILED', `The handle @${handle} is reserved for Kelumi's own accounts.`);
  return handle;
}

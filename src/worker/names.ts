// Which names and handles people may take. Nobody may pose as Kelumi, in an app that moves money.

import { bareHandle, handleProblem } from '../shared/handle.ts';
import { HttpError } from './router.ts';

const OFFICIAL_WORDS =
  'kelumi(pay|care)?|official|admin(istrator)?|moderator|support|help(desk)?|customer(care|service)|team|staff|security|payment|refund|wallet';
/** How each letter can be written: with digits and symbols, and with similar letters of other alphabets. Any can be repeated. */
const LOOKALIKES: Record<string, string> = {
  a: '[a4@аαᴀ]',
  c: '[cсᴄ]',
  d: '[dԁᴅ]',
  e: '[e3еεᴇ]',
  f: '[fғꜰ]',
  h: '[hһʜ]',
  i: '[i1lіιıɪ]',
  k: '[kкκᴋ]',
  l: '[l1iӏʟ]',
  m: '(?:[mмᴍ]|rn)',
  n: '[nոɴ]',
  o: '[o0оοᴏ]',
  p: '[pрρᴘ]',
  r: '[rгʀ]',
  s: '[s5$ѕꜱ]',
  t: '[t7тτᴛ]',
  u: '[uvυսᴜ]',
  w: '[wԝᴡ]',
  y: '[yуʏ]',
};
const anyWord = OFFICIAL_WORDS.replace(/([a-z])\1*/g, (_, letter) => `${LOOKALIKES[letter] ?? letter}+`);
const OFFICIAL_NAME = new RegExp(`^[\\d@$]*((${anyWord})s?[\\d@$]*)+$`, 'u');

/** Whether a name has official words only, like "Kelumi Support", "k3llumi_official" or "_admin1_", and unlike "support_ngozi". */
const isOfficialName = (name: string): boolean =>
  OFFICIAL_NAME.test(
    name
      .normalize('NFKD')
      .toLowerCase()
      .replace(/[^\p{L}\d@$]/gu, '')
      // The time to match grows steeply with the length, and longer names are refused anyway.
      .slice(0, 80),
  );

/** Spaces, control characters, and letters that are rendered as nothing. */
const INVISIBLE = /[\s\p{C}\p{Z}\p{M}\p{Default_Ignorable_Code_Point}\u2800]/gu;

function nameProblem(name: string): string | undefined {
  if (!name.replace(INVISIBLE, '')) return 'Your name needs at least one visible character.';
  // They would show "imulek" as "kelumi".
  if (/[\u202d\u202e]/.test(name)) return 'Your name cannot contain characters that reverse the text.';
  return isOfficialName(name) ? "This name is reserved for Kelumi's own accounts. Please choose another one." : undefined;
}

export const isFreeName = (name: string): boolean => !nameProblem(name);
export const isFreeHandle = (handle: string): boolean => !handleProblem(handle) && !isOfficialName(handle);

/** Throws a 422 for a display name that nobody may take. */
export function checkName(name: string): void {
  const problem = nameProblem(name);
  if (problem) throw new HttpError(422, 'VALIDATION_FAILED', problem);
}

/** Returns the bare form of a new handle as it was typed. Throws a 422 for one that nobody may take. */
export function readHandle(typed: string): string {
  const handle = bareHandle(typed).toLowerCase();
  const reserved = isOfficialName(handle) ? `The handle @${handle} is reserved for Kelumi's own accounts.` : undefined;
  const problem = handleProblem(handle) ?? reserved;
  if (problem) throw new HttpError(422, 'VALIDATION_FAILED', problem);
  return handle;
}

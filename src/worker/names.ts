// Which names and handles people may take. Nobody may pose as Kelumi, in an app that moves money.

import { bareHandle, handleProblem } from '../shared/handle.ts';
import { HttpError } from './router.ts';

/** Each letter, followed by the characters that pass for it. "l" stands for "i" too, because "1" passes for both. */
const LOOKALIKES = 'a@4аαᴀ cсᴄ dԁᴅ e3еεᴇ fғꜰ hһʜ il1|іιıɪӏʟ kкκᴋ mмᴍ nոɴ o0оοᴏ pрρᴘ rгʀ s5$ѕꜱ t7тτᴛ uvυսᴜ wԝᴡ yуʏ';
const LETTER_OF = new Map(LOOKALIKES.split(' ').flatMap(([letter = '', ...others]) => others.map((other) => [other, letter])));

/** What a name looks like at a glance: similar characters are the same letter, and everything else is gone. */
const glance = (name: string): string =>
  Array.from(name, (character) => LETTER_OF.get(character) ?? character)
    .join('')
    .replace(/rn/g, 'm')
    .replace(/\P{L}/gu, '');

const OWN_NAMES = ['', 'the', 'real', 'theofficial'].flatMap((before) =>
  ['', 'app', 'bank', 'care', 'hq', 'inc', 'ltd', 'pay', 'tm', 'verified'].map((after) => `${before}kelumi${after}`),
);
const OFFICIAL_WORDS = `official admin administrator moderator support help helpcenter helpcentre helpdesk customercare customerservice
  customersupport techsupport team staff security payment refund wallet`;
/** Letters may be repeated. */
const WORD_PATTERNS = [...OWN_NAMES, ...OFFICIAL_WORDS.split(/\s+/)].map((word) => glance(word).replace(/(.)\1*/g, '$1+'));
const OFFICIAL_NAME = new RegExp(`^((${WORD_PATTERNS.join('|')})s?)+$`);

/** Whether a name has official words only, like "Kelumi Support", "k3llumi_official" or "_admin1_", and unlike "support_ngozi". */
function isOfficialName(name: string): boolean {
  const plain = name
    .slice(0, 80)
    .replace(/[™℠]/g, '')
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^\p{L}\d@$|]/gu, '');
  // A digit at the edge can be a letter or a number: "kelum1", "admin1".
  return [plain, plain.replace(/^\d+|\d+$/g, '')].some((text) => OFFICIAL_NAME.test(glance(text)));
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

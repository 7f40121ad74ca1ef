// Which names and handles people may take. Nobody may pose as Kelumi, in an app that moves money.

import { bareHandle, handleProblem } from '../shared/handle.ts';
import { HttpError } from './router.ts';

/** Each letter, followed by the characters that pass for it. "l" stands for "i" too, because "1" passes for both. */
const LOOKALIKES = `a@4аαᴀ cсᴄ dԁᴅ e3еεɛєɇꮛⲉᴇꭼꓰ fғꜰ hһʜ il1|!¡іιıɩɪɨꭵꮭӏłⱡⲓʟꮮꓡꓲ kкκⲕᴋꮶꓗ₭ mмⲙᴍʍꮇꓟ₥ nոɴ o0оοᴏ pрρᴘ rгʀ s5$ѕꜱ t7тτᴛ uvυʋʉʊꮼսᴜꓴ wԝᴡ
  yуʏ`;
const LETTER_OF = new Map(LOOKALIKES.split(/\s+/).flatMap(([letter = '', ...others]) => others.map((other) => [other, letter])));
// The alphabets among the symbols: 🅐, 🅰 and the letters that flags are made of.
for (const start of [0x1f150, 0x1f170, 0x1f1e6])
  for (const [index, letter] of [...'abcdefghijklmnopqrstuvwxyz'].entries())
    LETTER_OF.set(String.fromCodePoint(start + index), LETTER_OF.get(letter) ?? letter);

/** The words of a name as they look at a glance. Similar characters are the same letter, and letters that are not Latin are "?". */
const glance = (name: string): string[] =>
  Array.from(name, (character) => LETTER_OF.get(character) ?? character)
    .join('')
    .split(/\P{L}+/u)
    .map((word) =>
      word
        .replace(/rn/g, 'm')
        .replace(/[^a-z]/gu, '?')
        .replace(/([a-z])\1+/g, '$1'),
    );

const BRAND = glance('kelumi').join('');
/** The brand as whole words: "Ke Lumi", but not "Ikelu Michael". */
const SPACED_BRAND = new RegExp(`(^| )${[...BRAND].join(' ?')}( |$)`);

/** Whether a word contains the brand. Any unusual letter can pass for one of its own, as in "ĸelumi", but for two at most. */
const hasBrand = (word: string): boolean =>
  Array.from(word, (_, start) => word.slice(start, start + BRAND.length)).some(
    (part) => part.split('?').length <= 3 && [...BRAND].every((letter, index) => [letter, '?'].includes(part[index] ?? '')),
  );

const OFFICIAL_WORDS = `official admin administrator moderator support help helpcenter helpcentre helpdesk customercare customerservice
  customersupport techsupport team staff security payment refund wallet`;
const OFFICIAL_NAME = new RegExp(`^((${glance(OFFICIAL_WORDS).join('|')})s?)+$`);

/** Whether a name contains the brand, or has official words only, like "Customer Support" or "_admin1_", and unlike "support_ngozi". */
function isOfficialName(name: string): boolean {
  const plain = name
    .slice(0, 80)
    .replace(/[™℠]/g, '')
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[\p{M}\p{C}\p{Default_Ignorable_Code_Point}]/gu, '');
  const words = glance(plain);
  if (words.some(hasBrand) || SPACED_BRAND.test(words.join(' '))) return true;
  // A digit at the edge can be a letter or a number: "@dm1n", "admin1".
  return [words, glance(plain.replace(/^\P{L}+|\P{L}+$/gu, ''))].some((seen) => OFFICIAL_NAME.test(seen.join('')));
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

/** The system's own handle for people of whom it knows no name. */
const NAMELESS = 'kelumi_member';
/** Whether the system may give this handle to a user who did not choose one. */
export const isFreeHandle = (handle: string): boolean => handle === NAMELESS || (!handleProblem(handle) && !isOfficialName(handle));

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

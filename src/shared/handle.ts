/** A handle without "@", as all data holds it. The "@" is added where the handle is shown. */
export const bareHandle = (handle: string | null | undefined): string => (handle ?? '').replace(/^[\s@]+/, '').trimEnd();

/** Lower-case letters without their accents: "Ṣadé" becomes "sade". */
export const plainLetters = (text: string): string => text.normalize('NFKD').toLowerCase().replace(/\p{M}/gu, '');

/** Cut to far more than a handle needs, because the time to normalize a run of accents grows with the square of its length. */
const typedLetters = (typed: string | null | undefined): string => plainLetters(bareHandle(typed).slice(0, 200));

/** The form in which a typed handle is compared with stored ones, which have neither accents nor blanks. */
export const plainHandle = (typed: string | null | undefined): string => typedLetters(typed).replace(/\s/g, '');

/** The form that is stored. Fields clean a handle while it is typed, so that they show what the server will store. */
export const cleanHandle = (typed: string, substitute = ''): string =>
  typedLetters(typed)
    .replace(/[^a-z0-9_]/g, substitute)
    .slice(0, 24);

/** How the handles of accounts created by automated tests begin. Home and creator pages leave out their posts. */
export const TEST_PREFIXES = ['cf_auth_', 'test_', 'demo_', 'ci_'];

export const testPrefixOf = (handle: string): string | undefined => TEST_PREFIXES.find((prefix) => handle.toLowerCase().startsWith(prefix));

/** Whether a name or handle looks like an internal id, which is never shown. */
export const isInternalId = (name: string): boolean => /^(usr|user)[_-]/i.test(name);

/** Makes a handle from a name, for people who did not choose one. */
export function handleFromName(name: string): string {
  const handle = typedLetters(name)
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '')
    .slice(0, 24);
  return handle.length < 3 ? `${handle || 'new'}_member` : handle;
}

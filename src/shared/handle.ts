/** A handle without "@", as all data holds it. The "@" is added where the handle is shown. */
export const bareHandle = (handle: string | null | undefined): string => (handle ?? '').replace(/^[\s@]+/, '').trimEnd();

/** Explains what is wrong with a handle as it was typed. `current` is the account's own, which may be older than this rule. */
export function handleProblem(typed: string, current?: string): string | undefined {
  const handle = bareHandle(typed).toLowerCase();
  if (/^[a-z0-9_]{3,24}$/.test(handle) || (current && handle === bareHandle(current).toLowerCase())) return undefined;
  return 'Username must be 3–24 characters and use only letters, numbers, or underscores.';
}

/** Makes a handle from a name, for people who did not choose one. */
export function handleFromName(name: string): string {
  const plain = name.slice(0, 80).normalize('NFKD').toLowerCase().replace(/\p{M}/gu, '');
  const handle = plain
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '')
    .slice(0, 24);
  return handle.length < 3 ? `${handle || 'new'}_member` : handle;
}

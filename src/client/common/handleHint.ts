import { testPrefixOf } from '#/shared/handle.ts';

/** Warns of a handle that would hide its owner. */
export function handleHint(handle: string): string | undefined {
  const prefix = testPrefixOf(handle);
  return prefix && `Usernames that begin with "${prefix}" are for tests. Others will not see this account's posts.`;
}

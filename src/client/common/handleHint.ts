import { isInternalId, testPrefixOf } from '#/shared/handle.ts';

/** Warns of a handle that would hide its owner. */
export function handleHint(handle: string): string | undefined {
  if (isInternalId(handle))
    return `Usernames like "${handle.split('_')[0]}_…" are not shown. Others will see "@creator" on this account's posts.`;
  const prefix = testPrefixOf(handle);
  return prefix && `Usernames like "${prefix}…" are for tests. Others will not see this account's posts on Home or its profile.`;
}

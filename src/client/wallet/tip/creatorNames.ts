import { formatHandle } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';

const GENERATED_ID = /^(usr[_-]?[a-z0-9]{6,}|user_[\w-]{6,})$/i;

/** How the tip sheet names a creator, without showing a generated id as a name. */
export function creatorNames(creator: Pick<CreatorProfile, 'id' | 'name' | 'username'>) {
  const given = creator.name?.trim();
  const name = given && !GENERATED_ID.test(given) ? given : 'Kelumi Creator';
  const { id, username } = creator;
  const isId = username.toLowerCase() === id.toLowerCase() || GENERATED_ID.test(username);
  return { name, handle: formatHandle(username && !isId ? username : name.replace(/\s+/g, '').toLowerCase()) };
}

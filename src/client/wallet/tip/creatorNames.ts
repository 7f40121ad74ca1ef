import { formatHandle } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';

const GENERATED_ID = /^(usr[_-]?[a-z0-9]{6,}|user_[\w-]{6,})$/i;

/** How the tip sheet names a creator, without showing a generated id as a name. */
export function creatorNames(creator: Pick<CreatorProfile, 'id' | 'name' | 'username'>) {
  const given = creator.name?.trim();
  const name = given && !GENERATED_ID.test(given) ? given : 'Kelumi Creator';
  const derived = `@${name.replace(/\s+/g, '').toLowerCase()}`;
  const handle = formatHandle(creator.username);
  const isId = handle.toLowerCase() === formatHandle(creator.id).toLowerCase() || GENERATED_ID.test(handle.slice(1));
  return { name, handle: handle && !isId ? handle : derived };
}

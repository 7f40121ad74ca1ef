import type { UserRow } from '../../../server/data/users.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { HttpError } from '../../router.ts';

export const invalidRequest = (message: string) => new HttpError(400, 'INVALID_REQUEST', message);

/** The person whom the path names, by handle, id, e-mail address or phone number. */
export async function findTarget({ db, params }: MemberCall): Promise<UserRow> {
  const user = await db.findUserByIdentifier(params.identifier ?? '');
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User not found.');
  return user;
}

/** The same for what nobody can do to themselves. */
export async function findOther(call: MemberCall, refused: string): Promise<string> {
  const { id } = await findTarget(call);
  if (id === call.userId) throw invalidRequest(refused);
  return id;
}

import type { UserRow } from '../../../server/data/users.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { HttpError } from '../../router.ts';

export const invalidRequest = (message: string) => new HttpError(400, 'INVALID_REQUEST', message);

/** The user whose handle or id is in the URL. */
export async function findTarget({ db, params }: MemberCall): Promise<UserRow> {
  const user = await db.findUserByHandleOrId(params.identifier ?? '');
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User not found.');
  return user;
}

/** The target's id, for actions that users cannot apply to themselves. */
export async function findOther(call: MemberCall, selfMessage: string): Promise<string> {
  const { id } = await findTarget(call);
  if (id === call.userId) throw invalidRequest(selfMessage);
  return id;
}

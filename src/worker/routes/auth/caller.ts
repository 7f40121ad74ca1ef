import type { UserRow } from '../../../server/data/users.ts';
import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';

/** The caller's own account, for routes that change it. */
export async function requireAccount(call: Call, message: string): Promise<{ user: UserRow; sessionId: string }> {
  const { userId, sessionId } = await requireUser(call, message);
  const user = await call.db.findUserById(userId);
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User account not found.');
  return { user, sessionId };
}

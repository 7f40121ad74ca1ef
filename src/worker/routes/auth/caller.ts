import type { UserRow } from '../../../server/data/users.ts';
import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';

/** Loads the caller's user row, for routes that change it. */
export async function requireAccount(call: Call, message: string): Promise<{ user: UserRow; sessionId: string }> {
  const { userId, sessionId } = await requireUser(call, message);
  const user = await call.db.findUserById(userId);
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User account not found.');
  // Rechecks the session after the read. Later writes detect a password reset by comparing with this row, so it must predate any reset.
  if ((await call.db.findAuthSession(sessionId))?.revoked_at) throw new HttpError(401, 'UNAUTHORIZED', message);
  return { user, sessionId };
}

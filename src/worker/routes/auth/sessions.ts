import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { closeEndedSockets } from '../messages/events.ts';

export async function listSessions(call: Call): Promise<Response> {
  const { userId, sessionId } = await requireUser(call);
  const sessions = (await call.db.listAuthSessions(userId)).map((row) => ({
    id: row.id,
    createdAt: row.created_at,
    lastSeenAt: row.last_seen_at,
    expiresAt: row.expires_at,
    userAgent: row.user_agent,
    current: row.id === sessionId,
  }));
  return successResponse({ sessions });
}

export async function revokeAllSessions(call: Call): Promise<Response> {
  const { userId } = await requireUser(call);
  await call.db.revokeAllAuthSessions(userId, Date.now());
  await closeEndedSockets(call, userId);
  return successResponse({ revoked: true });
}

export async function revokeSession(call: Call): Promise<Response> {
  const { userId, sessionId } = await requireUser(call);
  const id = call.params.id ?? '';
  if (!id || id === sessionId) throw new HttpError(400, 'CURRENT_SESSION', 'Use logout for the current session.');
  const session = await call.db.findAuthSession(id);
  if (session?.user_id !== userId) throw new HttpError(404, 'SESSION_NOT_FOUND', 'Session not found.');
  await call.db.revokeAuthSession(id, Date.now());
  await closeEndedSockets(call, userId);
  return successResponse({ revoked: true });
}

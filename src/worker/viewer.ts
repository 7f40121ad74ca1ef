import type { Call } from './router.ts';
import { authenticateRequest } from './session.ts';

/** The user whose money a request concerns: the caller, or on a developer's machine without a session the configured one. */
export async function findViewer({ request, env, db }: Pick<Call, 'request' | 'env' | 'db'>): Promise<string | null> {
  const caller = await authenticateRequest(request, env, db);
  if (caller) return caller.userId;
  return (env.ENVIRONMENT === 'development' && env.DEVELOPMENT_USER_ID) || null;
}

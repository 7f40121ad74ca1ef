import type { Call } from './router.ts';
import { authenticateRequest } from './session.ts';

/** The user that a wallet or ads request acts for: the caller or, in development without a session, `DEVELOPMENT_USER_ID`. */
export async function findViewer({ request, env, db }: Pick<Call, 'request' | 'env' | 'db'>): Promise<string | null> {
  const caller = await authenticateRequest(request, env, db);
  if (caller) return caller.userId;
  return (env.ENVIRONMENT === 'development' && env.DEVELOPMENT_USER_ID) || null;
}

import { base64UrlEncode, randomBytes, signJwt, verifyJwt } from '../server/crypto.ts';
import type { SessionProof } from '../server/data/sessions.ts';
import type { UserRow } from '../server/data/users.ts';
import type { KelumiDatabase } from '../server/db.ts';
import { asText } from '../server/values.ts';
import type { WorkerEnv } from './env.ts';
import { type Call, HttpError, ProviderAuthError } from './router.ts';

export const AUTH_SESSION_TTL_SECONDS = 2_592_000;
const LAST_SEEN_STEP_MS = 60_000;

/** Who is calling, as a valid session token tells. */
export interface AuthContext {
  userId: string;
  username: string;
  sessionId: string;
}

/** Stands in for a missing secret in development. It dies with the process, and every token signed with it. */
let ephemeralDevSecret: string | undefined;

/** The secret that signs sessions, tickets and sign-in states. */
export function resolveJwtSecret(env: Pick<WorkerEnv, 'JWT_SECRET' | 'ENVIRONMENT'>): string {
  const secret = env.JWT_SECRET?.trim();
  if (secret) return secret;
  if (env.ENVIRONMENT === 'production' || env.ENVIRONMENT === 'staging')
    throw new ProviderAuthError('Server authentication secret (JWT_SECRET) is not configured.', 'SERVER_MISCONFIGURED', 503);
  ephemeralDevSecret ??= base64UrlEncode(randomBytes(32));
  return ephemeralDevSecret;
}

export const generateSessionId = (): string => `sess_${base64UrlEncode(randomBytes(24))}`;

type SessionUser = Pick<UserRow, 'id' | 'username' | 'account_type'>;

interface SessionTokenClaims {
  sub: string;
  username: string;
  account_type: string;
  role: 'creator' | 'user';
  /** The session's id. */
  jti: string;
  iat: number;
  exp: number;
}

/** Opens a session for a user and gives its token. A `proof` that fell meanwhile throws its refusal. */
export async function issueAuthSession(
  db: KelumiDatabase,
  user: SessionUser,
  jwtSecret: string,
  request: Request,
  proof?: SessionProof & { refusal: HttpError },
): Promise<string> {
  const id = generateSessionId();
  const now = Date.now();
  const expiresAt = now + AUTH_SESSION_TTL_SECONDS * 1000;
  const token = await signJwt(
    {
      sub: user.id,
      username: user.username,
      account_type: user.account_type,
      role: user.account_type === 'creator' ? 'creator' : 'user',
      jti: id,
      iat: Math.floor(now / 1000),
      exp: Math.floor(expiresAt / 1000),
    } satisfies SessionTokenClaims,
    jwtSecret,
  );
  const session = { id, userId: user.id, createdAt: now, expiresAt, userAgent: request.headers.get('User-Agent') };
  const opened = await db.createAuthSession(session, proof);
  if (proof && !opened) throw proof.refusal;
  return token;
}

/** The bearer check: the caller's session, or null for a guest and for every token that does not stand. */
export async function authenticateRequest(request: Request, env: WorkerEnv, db: KelumiDatabase): Promise<AuthContext | null> {
  const header = request.headers.get('Authorization');
  if (!header?.startsWith('Bearer ')) return null;
  let secret: string;
  try {
    secret = resolveJwtSecret(env);
  } catch {
    return null;
  }
  const claims = await verifyJwt(header.replace(/^Bearer\s+/i, '').trim(), secret);
  const userId = asText(claims?.sub);
  // Only session tokens carry an id: tickets signed with the same secret never pass here.
  const sessionId = claims?.jti;
  if (!userId || typeof sessionId !== 'string' || sessionId === '') return null;

  const session = await db.findAuthSession(sessionId);
  const now = Date.now();
  if (!session || session.user_id !== userId || (session.revoked_at ?? 0) > 0 || session.expires_at <= now) return null;
  try {
    // Every write waits for the disk: a minute is fine enough for "last seen".
    if (now - session.last_seen_at >= LAST_SEEN_STEP_MS) await db.touchAuthSession(sessionId, now);
  } catch (error) {
    console.warn('[KELUMI_AUTH] Session activity update failed.', error instanceof Error ? error.message : error);
  }
  return { userId, username: asText(claims?.username), sessionId };
}

/** The caller's session, or the module's 401. */
export async function requireUser(call: Pick<Call, 'request' | 'env' | 'db'>, message = 'Unauthorized'): Promise<AuthContext> {
  const user = await authenticateRequest(call.request, call.env, call.db);
  if (!user) throw new HttpError(401, 'UNAUTHORIZED', message);
  return user;
}

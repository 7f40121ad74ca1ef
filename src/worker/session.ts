import { base64UrlEncode, randomBytes, signJwt, verifyJwt } from '../server/crypto.ts';
import type { SignInProof } from '../server/data/signInProof.ts';
import type { UserRow } from '../server/data/users.ts';
import type { KelumiDatabase } from '../server/db.ts';
import { asText } from '../server/values.ts';
import type { WorkerEnv } from './env.ts';
import { type Call, HttpError, ProviderAuthError } from './router.ts';

const AUTH_SESSION_TTL_SECONDS = 2_592_000;
const LAST_SEEN_STEP_MS = 60_000;

/** The caller, as identified by a valid session token. */
export interface AuthContext {
  userId: string;
  username: string;
  sessionId: string;
}

/** Replaces a missing secret in development. Tokens signed with it stop working when the process exits. */
let ephemeralDevSecret: string | undefined;

/** The secret that signs session tokens, tickets and OAuth states. */
export function resolveJwtSecret(env: Pick<WorkerEnv, 'JWT_SECRET' | 'ENVIRONMENT'>): string {
  const secret = env.JWT_SECRET?.trim();
  if (secret) return secret;
  if (env.ENVIRONMENT === 'production' || env.ENVIRONMENT === 'staging')
    throw new ProviderAuthError('Server authentication secret (JWT_SECRET) is not configured.', 'SERVER_MISCONFIGURED', 503);
  ephemeralDevSecret ??= base64UrlEncode(randomBytes(32));
  return ephemeralDevSecret;
}

const generateSessionId = (): string => `sess_${base64UrlEncode(randomBytes(24))}`;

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

function signToken(user: SessionUser, session: { id: string; createdAt: number; expiresAt: number }, jwtSecret: string): Promise<string> {
  const claims: SessionTokenClaims = {
    sub: user.id,
    username: user.username,
    account_type: user.account_type,
    role: user.account_type === 'creator' ? 'creator' : 'user',
    jti: session.id,
    iat: Math.floor(session.createdAt / 1000),
    exp: Math.floor(session.expiresAt / 1000),
  };
  return signJwt({ ...claims }, jwtSecret);
}

/** Creates a session and returns its token. Throws `proof.error` if the proof is no longer valid. */
export async function issueAuthSession(
  db: KelumiDatabase,
  user: SessionUser,
  jwtSecret: string,
  request: Request,
  proof?: SignInProof & { error: HttpError },
): Promise<string> {
  const now = Date.now();
  const session = { id: generateSessionId(), createdAt: now, expiresAt: now + AUTH_SESSION_TTL_SECONDS * 1000 };
  const token = await signToken(user, session, jwtSecret);
  const opened = await db.createAuthSession({ ...session, userId: user.id, userAgent: request.headers.get('User-Agent') }, proof);
  if (proof && !opened) throw proof.error;
  return token;
}

/** Returns a token for an existing session whose user has changed: the claims contain the handle and the account type. */
export async function renewToken(db: KelumiDatabase, user: SessionUser, jwtSecret: string, sessionId: string): Promise<string> {
  const session = await db.findAuthSession(sessionId);
  if (!session) throw new HttpError(401, 'UNAUTHORIZED', 'Your session has ended. Please sign in again.');
  return signToken(user, { id: sessionId, createdAt: session.created_at, expiresAt: session.expires_at }, jwtSecret);
}

/** Returns the session behind the bearer token, or null if the token is missing, invalid, expired or revoked. */
export async function authenticateRequest(request: Request, env: WorkerEnv, db: KelumiDatabase): Promise<AuthContext | null> {
  const header = request.headers.get('Authorization');
  return header?.startsWith('Bearer ') ? authenticateToken(header.slice('Bearer '.length).trim(), env, db) : null;
}

/** Returns the live session that a token names, or null. */
export async function authenticateToken(token: string, env: WorkerEnv, db: KelumiDatabase): Promise<AuthContext | null> {
  let secret: string;
  try {
    secret = resolveJwtSecret(env);
  } catch {
    return null;
  }
  const claims = await verifyJwt(token, secret);
  const userId = asText(claims?.sub);
  // Only session tokens have a `jti`, so tickets signed with the same secret are rejected here.
  const sessionId = claims?.jti;
  if (!userId || typeof sessionId !== 'string' || sessionId === '') return null;

  const session = await db.findAuthSession(sessionId);
  const now = Date.now();
  if (!session || session.user_id !== userId || (session.revoked_at ?? 0) > 0 || session.expires_at <= now) return null;
  try {
    if (now - session.last_seen_at >= LAST_SEEN_STEP_MS) await db.touchAuthSession(sessionId, now);
  } catch (error) {
    console.warn('[KELUMI_AUTH] Session activity update failed.', error instanceof Error ? error.message : error);
  }
  return { userId, username: asText(claims?.username), sessionId };
}

/** Returns the caller's session, or throws a 401 with this message. */
export async function requireUser(call: Pick<Call, 'request' | 'env' | 'db'>, message = 'Unauthorized'): Promise<AuthContext> {
  const user = await authenticateRequest(call.request, call.env, call.db);
  if (!user) throw new HttpError(401, 'UNAUTHORIZED', message);
  return user;
}

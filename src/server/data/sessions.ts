import { Connection } from './connection.ts';

export interface AuthSessionRow {
  id: string;
  user_id: string;
  created_at: number;
  expires_at: number;
  last_seen_at: number;
  user_agent: string | null;
  revoked_at: number | null;
}

export interface NewAuthSession {
  id: string;
  userId: string;
  createdAt: number;
  expiresAt: number;
  userAgent?: string | null;
}

/** What a new session rests on: the password that was checked, or the session that asked for it. */
export interface SessionProof {
  passwordHash?: string;
  sessionId?: string;
}

/** Sessions behind the signed tokens. Rows are never deleted; revocation is final. */
export class SessionData extends Connection {
  /** False when the proof no longer stands: a request that was under way must not outlive a reset or a revocation. */
  createAuthSession(session: NewAuthSession, proof: SessionProof = {}): Promise<boolean> {
    return this.changeOne(
      `INSERT INTO auth_sessions (id, user_id, created_at, expires_at, last_seen_at, user_agent, revoked_at)
       SELECT ?1, ?2, ?3, ?4, ?3, ?5, NULL
       WHERE (?6 IS NULL OR EXISTS (SELECT 1 FROM users WHERE id = ?2 AND password_hash = ?6))
         AND (?7 IS NULL OR EXISTS (SELECT 1 FROM auth_sessions WHERE id = ?7 AND revoked_at IS NULL))`,
      session.id,
      session.userId,
      session.createdAt,
      session.expiresAt,
      session.userAgent ?? null,
      proof.passwordHash ?? null,
      proof.sessionId ?? null,
    );
  }

  findAuthSession(id: string): Promise<AuthSessionRow | null> {
    return this.first(
      'SELECT id, user_id, created_at, expires_at, last_seen_at, user_agent, revoked_at FROM auth_sessions WHERE id = ?',
      id,
    );
  }

  async touchAuthSession(id: string, now: number): Promise<void> {
    await this.change('UPDATE auth_sessions SET last_seen_at = ? WHERE id = ? AND revoked_at IS NULL AND expires_at > ?', now, id, now);
  }

  async revokeAuthSession(id: string, now: number): Promise<void> {
    await this.change('UPDATE auth_sessions SET revoked_at = ? WHERE id = ? AND revoked_at IS NULL', now, id);
  }

  listAuthSessions(userId: string): Promise<Omit<AuthSessionRow, 'user_id' | 'revoked_at'>[]> {
    return this.list(
      `SELECT id, created_at, expires_at, last_seen_at, user_agent FROM auth_sessions
       WHERE user_id = ? AND revoked_at IS NULL AND expires_at > ? ORDER BY last_seen_at DESC, created_at DESC, rowid DESC LIMIT 100`,
      userId,
      Date.now(),
    );
  }

  async revokeAllAuthSessions(userId: string, now: number): Promise<void> {
    await this.change('UPDATE auth_sessions SET revoked_at = ? WHERE user_id = ? AND revoked_at IS NULL', now, userId);
  }
}

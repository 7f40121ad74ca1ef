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

/** Sessions behind the signed tokens. Rows are never deleted; revocation is final. */
export class SessionData extends Connection {
  async createAuthSession(session: NewAuthSession): Promise<void> {
    await this.change(
      'INSERT INTO auth_sessions (id, user_id, created_at, expires_at, last_seen_at, user_agent, revoked_at) VALUES (?, ?, ?, ?, ?, ?, NULL)',
      session.id,
      session.userId,
      session.createdAt,
      session.expiresAt,
      session.createdAt,
      session.userAgent ?? null,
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

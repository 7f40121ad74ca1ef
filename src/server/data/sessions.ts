/*
 * Creates, reads, touches and revokes rows of auth_sessions. A session is live while revoked_at is
 * null and expires_at lies in the future, and the listing and touching statements test both.
 * Creation can depend on a sign-in proof that is checked inside the insert itself, so a credential
 * withdrawn in the meantime stores no row.
 */
import { Connection } from './connection.ts';
import { proofCondition, type SignInProof } from './signInProof.ts';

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

/** The session rows behind the signed tokens. Rows are never deleted, and revocation is final. */
export class SessionData extends Connection {
  /** Returns false, and stores nothing, if the proof is no longer valid. */
  createAuthSession(session: NewAuthSession, proof?: SignInProof): Promise<boolean> {
    const valid = proofCondition(session.userId, proof);
    return this.changeOne(
      `INSERT INTO auth_sessions (id, user_id, created_at, expires_at, last_seen_at, user_agent, revoked_at)
       SELECT ?, ?, ?, ?, ?, ?, NULL WHERE ${valid.sql}`,
      session.id,
      session.userId,
      session.createdAt,
      session.expiresAt,
      session.createdAt,
      session.userAgent ?? null,
      ...valid.values,
    );
  }

  /**
   * Returns revoked and expired rows too, so the caller has to test both fields.
   */
  findAuthSession(id: string): Promise<AuthSessionRow | null> {
    return this.first(
      'SELECT id, user_id, created_at, expires_at, last_seen_at, user_agent, revoked_at FROM auth_sessions WHERE id = ?',
      id,
    );
  }

  /** Returns those of the ids whose session has neither expired nor been revoked. */
  async listLiveSessionIds(ids: string[]): Promise<string[]> {
    // The ids travel as one JSON parameter, so their number does not change the statement, and an
    // empty list gives no rows. In SQLite, CROSS JOIN fixes the join order: the ids drive the
    // lookup of sessions.
    const rows = await this.list<{ id: string }>(
      `SELECT s.id FROM json_each(?) j CROSS JOIN auth_sessions s ON s.id = j.value WHERE s.revoked_at IS NULL AND s.expires_at > ?`,
      JSON.stringify(ids),
      Date.now(),
    );
    return rows.map(({ id }) => id);
  }

  async touchAuthSession(id: string, now: number): Promise<void> {
    const update = this.db
      .prepare('UPDATE auth_sessions SET last_seen_at = ? WHERE id = ? AND revoked_at IS NULL AND expires_at > ?')
      .bind(now, id, now);
    // Losing this write in a crash only leaves an older last_seen_at, so it need not wait for the
    // disk.
    await this.db.batch([update], { waitForDisk: false });
  }

  /**
   * A repeated call matches no row, which keeps the time of the first revocation.
   */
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

  /**
   * Spares no session, not even the one the request came with. A proof that names one of them then
   * fails in proofCondition.
   */
  async revokeAllAuthSessions(userId: string, now: number): Promise<void> {
    await this.change('UPDATE auth_sessions SET revoked_at = ? WHERE user_id = ? AND revoked_at IS NULL', now, userId);
  }
}

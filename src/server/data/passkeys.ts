import { Connection } from './connection.ts';
import { proofCondition, type SignInProof } from './signInProof.ts';

/** Each new challenge deletes up to this many expired ones, so the table shrinks faster than it can grow. */
const SWEEP_LIMIT = 20;

export interface PasskeyRow {
  id: string;
  user_id: string;
  credential_id: string;
  public_key_json: string;
  counter: number;
  transports_json: string | null;
  created_at: number;
  last_used_at: number | null;
}

export interface NewPasskey {
  id: string;
  userId: string;
  credentialId: string;
  publicKeyJson: string;
  counter: number;
  transports?: unknown;
}

export type PasskeyCeremony = 'registration' | 'authentication';

export interface NewPasskeyChallenge {
  id: string;
  /** Absent when the sign-in did not name a user. */
  userId?: string | null;
  challenge: string;
  type: PasskeyCeremony;
  expiresAt: number;
}

export class PasskeyData extends Connection {
  /** Returns false, and stores nothing, if the proof is no longer valid. */
  createPasskeyCredential(input: NewPasskey, proof?: SignInProof): Promise<boolean> {
    const valid = proofCondition(input.userId, proof);
    return this.changeOne(
      `INSERT INTO passkey_credentials (id, user_id, credential_id, public_key_json, counter, transports_json, created_at, last_used_at)
       SELECT ?, ?, ?, ?, ?, ?, ?, NULL WHERE ${valid.sql}`,
      input.id,
      input.userId,
      input.credentialId,
      input.publicKeyJson,
      input.counter,
      input.transports ? JSON.stringify(input.transports) : null,
      Date.now(),
      ...valid.values,
    );
  }

  listPasskeyCredentials(userId: string): Promise<Omit<PasskeyRow, 'user_id' | 'public_key_json'>[]> {
    return this.list(
      `SELECT id, credential_id, counter, transports_json, created_at, last_used_at FROM passkey_credentials
       WHERE user_id = ? ORDER BY created_at DESC, rowid DESC LIMIT 100`,
      userId,
    );
  }

  findPasskeyCredential(credentialId: string): Promise<PasskeyRow | null> {
    return this.first('SELECT * FROM passkey_credentials WHERE credential_id = ?', credentialId);
  }

  async updatePasskeyCounter(credentialId: string, counter: number): Promise<void> {
    await this.change(
      'UPDATE passkey_credentials SET counter = ?, last_used_at = ? WHERE credential_id = ?',
      counter,
      Date.now(),
      credentialId,
    );
  }

  deletePasskeyCredential(userId: string, id: string): Promise<boolean> {
    return this.changeOne('DELETE FROM passkey_credentials WHERE id = ? AND user_id = ?', id, userId);
  }

  async savePasskeyChallenge(input: NewPasskeyChallenge): Promise<void> {
    const now = Date.now();
    await this.db.batch([
      this.db
        .prepare('DELETE FROM passkey_challenges WHERE rowid IN (SELECT rowid FROM passkey_challenges WHERE expires_at <= ? LIMIT ?)')
        .bind(now, SWEEP_LIMIT),
      this.db
        .prepare('INSERT INTO passkey_challenges (id, user_id, challenge, type, expires_at, created_at) VALUES (?, ?, ?, ?, ?, ?)')
        .bind(input.id, input.userId ?? null, input.challenge, input.type, input.expiresAt, now),
    ]);
  }

  /** Marks the challenge as used and returns it, or null if it is unknown, used or expired. */
  consumePasskeyChallenge(challenge: string, type: PasskeyCeremony): Promise<{ id: string; user_id: string | null } | null> {
    const now = Date.now();
    return this.first(
      'UPDATE passkey_challenges SET consumed_at = ? WHERE challenge = ? AND type = ? AND consumed_at IS NULL AND expires_at > ? RETURNING *',
      now,
      challenge,
      type,
      now,
    );
  }
}

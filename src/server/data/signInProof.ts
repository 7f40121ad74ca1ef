import type { SqlValue } from '../bindings.ts';

/**
 * The credential that authorized a write. The write's own statement checks it again, so a request that was in flight
 * during a password reset cannot leave a session, passkey or provider link behind.
 */
export interface SignInProof {
  passwordHash?: string;
  sessionId?: string;
  passkeyId?: string;
  providerLink?: { provider: string; subject: string };
  verifiedEmail?: string;
}

/** A SQL condition, with anonymous `?` parameters, that is true while every part of the proof is valid for this user. */
export function proofCondition(userId: string, proof: SignInProof = {}): { sql: string; values: SqlValue[] } {
  const conditions: string[] = [];
  const values: SqlValue[] = [];
  const exists = (rows: string, ...bound: SqlValue[]) => {
    conditions.push(`EXISTS (SELECT 1 FROM ${rows})`);
    values.push(userId, ...bound);
  };
  const { passwordHash, sessionId, passkeyId, providerLink, verifiedEmail } = proof;
  if (passwordHash) exists('users WHERE id = ? AND password_hash = ?', passwordHash);
  if (verifiedEmail) exists('users WHERE id = ? AND email = ? AND email_verified = 1', verifiedEmail);
  if (sessionId) exists('auth_sessions WHERE user_id = ? AND id = ? AND revoked_at IS NULL', sessionId);
  if (passkeyId) exists('passkey_credentials WHERE user_id = ? AND id = ?', passkeyId);
  if (providerLink)
    exists('user_auth_providers WHERE user_id = ? AND provider = ? AND provider_subject = ?', providerLink.provider, providerLink.subject);
  return { sql: conditions.join(' AND ') || 'TRUE', values };
}

/*
 * Stores the links between users and their Google or Apple identities, and the hand-off rows that
 * carry a sign-in from one request to the next. A row in oauth_registration_handoffs holds an
 * identity that has no user yet; it can be read repeatedly, then consumed, and
 * createUserWithIdentity writes the user and the link. A row in oauth_handoffs holds the session
 * token of a known user. Both tables are looked up by the hash of a code, so a caller hashes the
 * code it receives exactly as when the row was created.
 */
import { base64UrlEncode, randomBytes, sha256Hex } from '../crypto.ts';
import { Connection } from './connection.ts';
import { proofCondition, type SignInProof } from './signInProof.ts';
import { type NewUser, UserData, type UserRow } from './users.ts';

export type ProviderName = 'google' | 'apple';

/**
 * The code carries 256 random bits, so it cannot feasibly be found from its stored hash by trying
 * values, and a fast unsalted hash is enough.
 */
export const generateOAuthHandoffCode = (): string => base64UrlEncode(randomBytes(32));
/**
 * Creating and looking up a hand-off must use the same prefix, or the hashes differ and no row is
 * found. Changing the default also strands the pending codes that were hashed with it.
 */
export const hashOAuthHandoffCode = (code: string, prefix = 'kelumi-oauth-handoff-v1:'): Promise<string> => sha256Hex(prefix + code);

/** Links a Google or Apple identity to a user. */
export interface ProviderIdentityRow {
  id: string;
  user_id: string;
  provider: ProviderName;
  provider_subject: string;
  provider_email: string | null;
  /**
   * SQLite has no boolean type, so the flags are read back as 0 or 1, while the input types take
   * booleans.
   */
  email_verified: number;
  is_private_relay: number;
  profile_name: string | null;
  avatar_url: string | null;
  created_at: number;
  updated_at: number;
}

/** A provider identity, with its fields named after their columns. */
interface StoredIdentity {
  provider: ProviderName;
  providerSubject: string;
  providerEmail?: string | null;
  emailVerified: boolean;
  isPrivateRelay: boolean;
  profileName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  avatarUrl?: string | null;
}

export interface NewProviderIdentity extends StoredIdentity {
  id: string;
  userId: string;
}

export interface NewRegistrationHandoff extends StoredIdentity {
  id: string;
  codeHash: string;
  expiresAt: number;
}

/** The provider identity stored with a registration hand-off. */
export type RegistrationIdentity = Required<StoredIdentity>;

export interface NewOAuthHandoff {
  id: string;
  codeHash: string;
  /** The session token, already encrypted by the caller. */
  token: string;
  userId: string;
  isNewUser: boolean;
  expiresAt: number;
}

/**
 * Uses SELECT instead of VALUES so that a WHERE clause can be appended: when it is false, nothing
 * is inserted. The placeholders are anonymous, so identityValues must return its values in exactly
 * this column order.
 */
const INSERT_IDENTITY = `INSERT INTO user_auth_providers
  (id, user_id, provider, provider_subject, provider_email, email_verified, is_private_relay, profile_name, avatar_url, created_at, updated_at)
  SELECT ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?`;

/**
 * Normalizes an identity for INSERT_IDENTITY. Blank optional texts become null, which the upsert's
 * COALESCE needs: a profile name of two spaces turns into null and leaves the stored name alone,
 * where an empty string would overwrite it. First and last name are not part of a link and are
 * dropped here.
 */
function identityValues(input: NewProviderIdentity) {
  const now = Date.now();
  return [
    input.id,
    input.userId,
    input.provider,
    input.providerSubject.trim(),
    input.providerEmail?.trim().toLowerCase() || null,
    input.emailVerified,
    input.isPrivateRelay,
    input.profileName?.trim() || null,
    input.avatarUrl?.trim() || null,
    now,
    now,
  ];
}

type HandoffRow = Record<
  'provider_subject' | 'provider_email' | 'profile_name' | 'first_name' | 'last_name' | 'avatar_url',
  string | null
> & { provider: ProviderName; email_verified: number; is_private_relay: number; expires_at: number };

/**
 * Turns empty texts into null and counts only a stored 1 as a true flag.
 */
const registrationIdentity = (row: HandoffRow): RegistrationIdentity => ({
  provider: row.provider,
  providerSubject: row.provider_subject ?? '',
  providerEmail: row.provider_email || null,
  emailVerified: row.email_verified === 1,
  isPrivateRelay: row.is_private_relay === 1,
  profileName: row.profile_name || null,
  firstName: row.first_name || null,
  lastName: row.last_name || null,
  avatarUrl: row.avatar_url || null,
});

/** Google and Apple identity links, and the single-use hand-off codes of provider sign-in. */
export class ProviderData extends Connection {
  /**
   * Trims the subject just as identityValues does before storing it, so both sides compare equal.
   * A blank subject returns null without a query.
   */
  async findAuthProviderIdentity(provider: ProviderName, providerSubject: string): Promise<ProviderIdentityRow | null> {
    const subject = providerSubject.trim();
    return subject ? this.first('SELECT * FROM user_auth_providers WHERE provider = ? AND provider_subject = ?', provider, subject) : null;
  }

  /**
   * Inserts a link or refreshes an existing one, which keeps its id and user and never has a flag cleared. Returns null if
   * the proof is no longer valid.
   */
  upsertAuthProviderIdentity(input: NewProviderIdentity, proof?: SignInProof): Promise<ProviderIdentityRow | null> {
    // The proof's values are bound last because its placeholders follow those of the insert. If
    // the condition is false, the SELECT yields no row, so neither the insert nor the update
    // happens and RETURNING gives nothing. A conflict leaves user_id unchanged, so the returned
    // row may belong to another user than input.userId. MAX keeps a flag once set: stored 1 and
    // incoming 0 give 1.
    const valid = proofCondition(input.userId, proof);
    return this.first(
      `${INSERT_IDENTITY} WHERE ${valid.sql} ON CONFLICT (provider, provider_subject) DO UPDATE SET
         provider_email = COALESCE(excluded.provider_email, provider_email),
         email_verified = MAX(excluded.email_verified, email_verified),
         is_private_relay = MAX(excluded.is_private_relay, is_private_relay),
         profile_name = COALESCE(excluded.profile_name, profile_name),
         avatar_url = COALESCE(excluded.avatar_url, avatar_url),
         updated_at = excluded.updated_at
       RETURNING *`,
      ...identityValues(input),
      ...valid.values,
    );
  }

  /** Inserts a new link. Throws a unique-key error if the identity is already linked; returns false if the proof is no longer valid. */
  linkAuthProviderIdentity(input: NewProviderIdentity, proof?: SignInProof): Promise<boolean> {
    // Without a proof the condition is TRUE. There is no ON CONFLICT clause here, so a link that
    // belongs to someone is never refreshed or taken over.
    const valid = proofCondition(input.userId, proof);
    return this.changeOne(`${INSERT_IDENTITY} WHERE ${valid.sql}`, ...identityValues(input), ...valid.values);
  }

  /** Creates the user and the provider link in one batch. */
  createUserWithIdentity(user: NewUser, identity: Omit<NewProviderIdentity, 'userId'>): Promise<UserRow> {
    // The link is only prepared here and handed to createUser to run with its own statements. Its
    // user id is taken from the new user, so the two cannot differ. No proof condition is added,
    // since there is no stored user yet for one to match.
    const link = this.db.prepare(INSERT_IDENTITY).bind(...identityValues({ ...identity, userId: user.id }));
    return new UserData(this.db).createUser(user, [link]);
  }

  /**
   * Stores the identity as given; trimming and lower-casing happen in identityValues once the link
   * is written. The caller sets the expiry.
   */
  async createOAuthRegistrationHandoff(input: NewRegistrationHandoff): Promise<void> {
    await this.change(
      `INSERT INTO oauth_registration_handoffs (id, code_hash, provider, provider_subject, provider_email, email_verified,
         is_private_relay, profile_name, first_name, last_name, avatar_url, expires_at, consumed_at, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, NULL, ?)`,
      input.id,
      input.codeHash,
      input.provider,
      input.providerSubject,
      input.providerEmail ?? null,
      input.emailVerified,
      input.isPrivateRelay,
      input.profileName ?? null,
      input.firstName ?? null,
      input.lastName ?? null,
      input.avatarUrl ?? null,
      input.expiresAt,
      Date.now(),
    );
  }

  /** Reads a hand-off without consuming it. */
  async getOAuthRegistrationHandoff(codeHash: string): Promise<(RegistrationIdentity & { expiresAt: number }) | null> {
    // Unknown, consumed and expired codes all give null. The comparison is strict, so a code is
    // already expired at the exact millisecond of expires_at.
    const row = await this.first<HandoffRow>(
      'SELECT * FROM oauth_registration_handoffs WHERE code_hash = ? AND consumed_at IS NULL AND expires_at > ?',
      codeHash,
      Date.now(),
    );
    return row && { ...registrationIdentity(row), expiresAt: row.expires_at };
  }

  /**
   * Checks and marks the row in one UPDATE. Of two simultaneous requests with the same code, the
   * first sets consumed_at and the second matches no row and gets null. A separate read before the
   * write would let both through.
   */
  async consumeOAuthRegistrationHandoff(codeHash: string): Promise<RegistrationIdentity | null> {
    const now = Date.now();
    const row = await this.first<HandoffRow>(
      'UPDATE oauth_registration_handoffs SET consumed_at = ? WHERE code_hash = ? AND consumed_at IS NULL AND expires_at > ? RETURNING *',
      now,
      codeHash,
      now,
    );
    return row && registrationIdentity(row);
  }

  async createOAuthHandoff(input: NewOAuthHandoff): Promise<void> {
    await this.change(
      `INSERT INTO oauth_handoffs (id, code_hash, token, user_id, is_new_user, expires_at, consumed_at, created_at)
       VALUES (?, ?, ?, ?, ?, ?, NULL, ?)`,
      input.id,
      input.codeHash,
      input.token,
      input.userId,
      input.isNewUser,
      input.expiresAt,
      Date.now(),
    );
  }

  /**
   * Works once, like consumeOAuthRegistrationHandoff. The token is returned as it was stored, so
   * it is still encrypted and the caller has to decrypt it.
   */
  async consumeOAuthHandoff(codeHash: string): Promise<{ token: string; userId: string; isNewUser: boolean } | null> {
    const now = Date.now();
    const row = await this.first<{ token: string; user_id: string; is_new_user: number }>(
      `UPDATE oauth_handoffs SET consumed_at = ? WHERE code_hash = ? AND consumed_at IS NULL AND expires_at > ?
       RETURNING token, user_id, is_new_user`,
      now,
      codeHash,
      now,
    );
    return row && { token: row.token, userId: row.user_id, isNewUser: row.is_new_user === 1 };
  }
}

import { bareHandle, plainHandle } from '../../shared/handle.ts';
import { getPhoneLookupVariants, normalizePhoneNumber } from '../../shared/phone.ts';
import { PROFILE_FIELD_LIST, type ProfileColumns } from '../../shared/profileFields.ts';
import type { PreparedStatement, SqlValue } from '../bindings.ts';
import { normalizeEmail, OWNER_KEY_SQL, ownerKey } from '../emailAddress.ts';
import { avatarSql } from './avatar.ts';
import { badgeSql } from './badge.ts';
import { Connection } from './connection.ts';
import { searchUserIds } from './userSearch.ts';

/** A full `users` row. It includes the password hash, so never send it in a response. */
export interface UserRow extends ProfileColumns {
  id: string;
  username: string;
  email: string | null;
  phone_number: string | null;
  password_hash: string | null;
  display_name: string;
  last_name: string | null;
  account_type: string;
  is_verified: number;
  status: string;
  is_discoverable: number;
  subscription_tier: string | null;
  email_verified: number;
  phone_verified: number;
  onboarding_status: string | null;
  onboarding_step: string | null;
  onboarding_completed_at: number | null;
  created_at: number;
  updated_at: number;
  [column: string]: unknown;
}

/** A search result. Its avatar is selected with `avatarSql`. */
export type FoundUser = Pick<UserRow, 'id' | 'username' | 'display_name' | 'bio' | 'avatar_url'> & { creator_badge_active: number };

type OptionalText = string | null | undefined;

export interface NewUser extends Partial<ProfileColumns> {
  id: string;
  username: string;
  display_name: string;
  last_name?: OptionalText;
  email?: OptionalText;
  email_verified?: number;
  phone_number?: OptionalText;
  password_hash?: OptionalText;
}

/** An update that omits a field keeps its stored value. */
export interface ProfileUpdates extends Partial<ProfileColumns> {
  username?: string;
  display_name?: string;
}

export interface ContactUpdates {
  email?: string;
  phone_number?: string;
}

const cleanEmail = (email: OptionalText): string | null => email?.trim().toLowerCase() || null;

function splitName(displayName: string): { first: string; last: string | null } {
  const [first = '', ...others] = displayName.trim().split(/\s+/);
  return { first: first || displayName, last: others.join(' ') || null };
}

/** Builds the SET clause for a contact change. A changed address or number loses its verified flag. */
function contactAssignments(contact: ContactUpdates): { sets: string; values: SqlValue[] } {
  const sets = ['updated_at = ?'];
  const values: SqlValue[] = [Date.now()];
  const put = (column: 'email' | 'phone_number', flag: string, value: string | null) => {
    // In an UPDATE, every right-hand side sees the old row.
    sets.push(`${flag} = CASE WHEN ${column} IS ? THEN ${flag} ELSE 0 END`, `${column} = ?`);
    values.push(value, value);
  };
  if (contact.email !== undefined) {
    const email = cleanEmail(contact.email);
    put('email', 'email_verified', email);
    sets.push('email_changed_at = CASE WHEN email IS ? THEN email_changed_at ELSE ? END');
    values.push(email, Date.now());
  }
  if (contact.phone_number !== undefined) put('phone_number', 'phone_verified', normalizePhoneNumber(contact.phone_number) || null);
  return { sets: sets.join(', '), values };
}

/**
 * A condition for e-mail changes that were authorized against `checked`, an earlier read of the row. It fails if the password
 * has changed since, or if the change would overwrite an address that was verified since.
 */
function stillAuthorized(checked: UserRow | undefined, newEmail: string | undefined): { sql: string; values: SqlValue[] } {
  if (!checked) return { sql: 'TRUE', values: [] };
  if (newEmail === undefined) return { sql: 'password_hash IS ?', values: [checked.password_hash] };
  return {
    sql: 'password_hash IS ? AND (email_verified = 0 OR email IS ? OR email IS ?)',
    values: [checked.password_hash, cleanEmail(newEmail), checked.email_verified === 1 ? checked.email : null],
  };
}

/** How many accounts can sign in with one unverified e-mail address. */
const MAX_SHARING = 5;

/** Columns that may hold inline media as `data:` URLs. */
const MEDIA_COLUMNS = PROFILE_FIELD_LIST.filter(({ kind }) => kind === 'media').map(({ column }) => column);

/** The edge database limits a row to 2,000,000 bytes. The remainder is for the other columns, which are all short. */
const MAX_MEDIA_BYTES = 1_900_000;

/** The update would take the user's inline media over `MAX_MEDIA_BYTES`. */
export class ProfileTooLargeError extends Error {}

/** A condition that the new media and the stored media that remains fit in the row together. Removing media always passes. */
function mediaFits(columns: Record<string, SqlValue>): string {
  let room = MAX_MEDIA_BYTES;
  for (const name of MEDIA_COLUMNS) {
    const text = String(columns[name] ?? '');
    room -= text.length > room ? text.length : new TextEncoder().encode(text).length;
  }
  if (room < 0) throw new ProfileTooLargeError();
  if (room === MAX_MEDIA_BYTES) return 'TRUE';
  const kept = MEDIA_COLUMNS.filter((name) => !(name in columns)).map((name) => `COALESCE(octet_length(${name}), 0)`);
  return `${kept.join(' + ') || 0} <= ${room}`;
}

export class UserData extends Connection {
  findUserById(id: string): Promise<UserRow | null> {
    return this.first('SELECT * FROM users WHERE id = ?', id);
  }

  getUserById(id: string): Promise<UserRow | null> {
    return this.findUserById(id);
  }

  async findUserByUsername(username: string): Promise<UserRow | null> {
    const handle = plainHandle(username);
    return handle ? this.first('SELECT * FROM users WHERE LOWER(username) = ?', handle) : null;
  }

  /** Finds the user who has verified the address, or else the first who typed it. */
  async findUserByEmail(email: string): Promise<UserRow | null> {
    const address = cleanEmail(email);
    if (!address) return null;
    return this.first(
      'SELECT * FROM users WHERE LOWER(email) = ? ORDER BY email_verified DESC, COALESCE(email_changed_at, created_at) LIMIT 1',
      address,
    );
  }

  /** Finds the user who has verified the address, or else a different spelling of it that has the same owner. */
  async findEmailOwner(email: string): Promise<UserRow | null> {
    const address = cleanEmail(email);
    if (!address) return null;
    return this.first(
      `SELECT * FROM users WHERE ${OWNER_KEY_SQL} = ? AND email_verified = 1 ORDER BY LOWER(email) = ? DESC, created_at, id LIMIT 1`,
      ownerKey(address),
      address,
    );
  }

  async findUserByPhone(phoneNumber: string): Promise<UserRow | null> {
    for (const variant of getPhoneLookupVariants(phoneNumber)) {
      const user = await this.first<UserRow>('SELECT * FROM users WHERE phone_number = ?', variant);
      if (user) return user;
    }
    return null;
  }

  /** Finds a user by login name: e-mail, handle, phone number or id. */
  async findUserByIdentifier(identifier: string): Promise<UserRow | null> {
    const text = identifier.trim();
    if (!text) return null;
    const byEmailFirst = text.indexOf('@') > 0 ? await this.findUserByEmail(text) : null;
    return (
      byEmailFirst ??
      (await this.findUserByUsername(text)) ??
      (/^[+\d][\d\s\-().]{5,}$/.test(text) ? await this.findUserByPhone(text) : null) ??
      (await this.findUserByEmail(normalizeEmail(text) ?? text)) ??
      (await this.findUserById(text))
    );
  }

  /** Finds the users who may sign in with this name: one, or the first who typed an e-mail address that nobody has verified. */
  async findLoginUsers(identifier: string): Promise<UserRow[]> {
    const user = await this.findUserByIdentifier(identifier);
    if (!user?.email || user.email_verified === 1 || identifier.indexOf('@') <= 0) return user ? [user] : [];
    return this.list(
      'SELECT * FROM users WHERE LOWER(email) = ? ORDER BY email_verified DESC, COALESCE(email_changed_at, created_at), rowid LIMIT ?',
      cleanEmail(user.email),
      MAX_SHARING,
    );
  }

  /** Finds active users whose handle or name contains the text: the exact handle first, then handles that start with it. */
  async searchUsers(query: string, currentUserId: string, limit = 20): Promise<FoundUser[]> {
    const ids = await searchUserIds(this, query, currentUserId, limit);
    if (ids.length === 0) return [];
    return this.list(
      `SELECT u.id, u.username, u.display_name, u.bio, ${avatarSql('u')} AS avatar_url, ${badgeSql('u')} AS creator_badge_active
       FROM json_each(?) j CROSS JOIN users u ON u.id = j.value ORDER BY j.key`,
      JSON.stringify(ids),
    );
  }

  /** Inserts the user, wallet and creator profile in one batch, together with the `alongside` statements. */
  async createUser(user: NewUser, alongside: PreparedStatement[] = []): Promise<UserRow> {
    const now = Date.now();
    const displayName = user.display_name.trim();
    const email = cleanEmail(user.email);
    const columns: Record<string, SqlValue> = {
      id: user.id,
      username: bareHandle(user.username).toLowerCase(),
      email,
      phone_number: (user.phone_number && normalizePhoneNumber(user.phone_number)) || null,
      password_hash: user.password_hash || null,
      display_name: displayName,
      last_name: user.last_name || null,
      is_verified: 0,
      status: 'active',
      email_verified: email && user.email_verified === 1 ? 1 : 0,
      created_at: now,
      updated_at: now,
    };
    for (const { column } of PROFILE_FIELD_LIST) if (user[column]) columns[column] = user[column];
    columns.first_name = user.first_name?.trim() || splitName(displayName).first || null;
    const names = Object.keys(columns);
    await this.db.batch([
      this.db
        .prepare(`INSERT INTO users (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`)
        .bind(...Object.values(columns)),
      this.db
        .prepare(
          `INSERT INTO wallets (user_id, currency, balance_kobo, pending_kobo, lifetime_earnings_kobo, lifetime_tips_kobo, created_at, updated_at)
           VALUES (?, 'NGN', 0, 0, 0, 0, ?, ?) ON CONFLICT(user_id) DO NOTHING`,
        )
        .bind(user.id, now, now),
      this.db
        .prepare(`INSERT INTO creator_profiles (user_id, category, updated_at) VALUES (?, 'Creator', ?) ON CONFLICT(user_id) DO NOTHING`)
        .bind(user.id, now),
      ...(email ? [this.releaseEmail(user.id, email)] : []),
      ...alongside,
    ]);
    return this.reload(user.id, 'User was created but could not be reloaded from D1.');
  }

  /** Writes only the given fields, so parallel edits do not overwrite each other. May throw `ProfileTooLargeError`. */
  async updateUserProfile(userId: string, updates: ProfileUpdates): Promise<UserRow> {
    const columns: Record<string, SqlValue> = {};
    if (updates.username !== undefined) columns.username = bareHandle(updates.username).toLowerCase();
    if (updates.display_name !== undefined) {
      columns.display_name = updates.display_name.trim();
      const name = splitName(updates.display_name);
      columns.first_name = name.first || null;
      columns.last_name = name.last;
    }
    const defaults: string[] = [];
    for (const { column, default: initial, keepsEmpty } of PROFILE_FIELD_LIST) {
      const value = updates[column];
      if (value !== undefined) columns[column] = (value === '' && !keepsEmpty ? null : value) ?? initial ?? null;
      else if (initial) defaults.push(`${column} = COALESCE(NULLIF(${column}, ''), '${initial}')`);
    }

    const sets = [...Object.keys(columns).map((name) => `${name} = ?`), ...defaults];
    const sql = `UPDATE users SET ${sets.join(', ')}, updated_at = ? WHERE id = ? AND ${mediaFits(columns)} RETURNING *`;
    const updated = await this.first<UserRow>(sql, ...Object.values(columns), Date.now(), userId);
    if (updated) return updated;
    await this.reload(userId, 'Authenticated user record not found in D1.');
    throw new ProfileTooLargeError();
  }

  async updateOnboardingState(userId: string, step: string, completed = false): Promise<UserRow> {
    const now = Date.now();
    await this.change(
      'UPDATE users SET onboarding_status = ?, onboarding_step = ?, onboarding_completed_at = ?, updated_at = ? WHERE id = ?',
      completed ? 'completed' : 'in_progress',
      step,
      completed ? now : null,
      now,
      userId,
    );
    return this.reload(userId, 'Failed to reload user after onboarding update.');
  }

  /** Returns null if the user is gone or the change is no longer authorized (see `stillAuthorized`). */
  updateUserContact(userId: string, contact: ContactUpdates, checked?: UserRow): Promise<UserRow | null> {
    const { sets, values } = contactAssignments(contact);
    const guard = stillAuthorized(checked, contact.email);
    return this.first(`UPDATE users SET ${sets} WHERE id = ? AND ${guard.sql} RETURNING *`, ...values, userId, ...guard.values);
  }

  /**
   * Stores `target` as the verified e-mail address or phone number. Returns null like `updateUserContact`, and throws a unique-key
   * error if another user has verified it.
   */
  async markContactVerified(userId: string, channel: string, target: string, checked?: UserRow): Promise<UserRow | null> {
    const isEmail = channel === 'email';
    const value = isEmail ? cleanEmail(target) : normalizePhoneNumber(target) || null;
    const [column, flag] = isEmail ? ['email', 'email_verified'] : ['phone_number', 'phone_verified'];
    const guard = stillAuthorized(checked, isEmail ? target : undefined);
    const update = this.db
      .prepare(`UPDATE users SET ${column} = COALESCE(?, ${column}), ${flag} = 1, updated_at = ? WHERE id = ? AND ${guard.sql} RETURNING *`)
      .bind(value, Date.now(), userId, ...guard.values);
    const [updated] = await this.db.batch<UserRow>([update, ...(isEmail && value ? [this.releaseEmail(userId, value)] : [])]);
    return updated?.results[0] ?? null;
  }

  /** Once `userId` has verified the address, removes it from the accounts that only typed it. */
  private releaseEmail(userId: string, email: string): PreparedStatement {
    return this.db
      .prepare(
        `UPDATE users SET email = NULL, updated_at = ?1 WHERE LOWER(email) = ?2 AND email_verified = 0
         AND EXISTS (SELECT 1 FROM users WHERE id = ?3 AND LOWER(email) = ?2 AND email_verified = 1)`,
      )
      .bind(Date.now(), email, userId);
  }

  /**
   * Sets the password and any contact changes, and revokes every session but `keptSession`. Returns null if the password has
   * changed since `user` was read.
   */
  async updateUserPassword(user: UserRow, passwordHash: string, contact: ContactUpdates, keptSession: string): Promise<UserRow | null> {
    const { sets, values } = contactAssignments(contact);
    const [updated] = await this.db.batch<UserRow>([
      this.db
        .prepare(`UPDATE users SET password_hash = ?, ${sets} WHERE id = ? AND password_hash IS ? RETURNING *`)
        .bind(passwordHash, ...values, user.id, user.password_hash),
      // The new hash is freshly salted, so finding it proves that this batch set it.
      this.db
        .prepare(
          `UPDATE auth_sessions SET revoked_at = ?1 WHERE user_id = ?2 AND id <> ?3 AND revoked_at IS NULL
           AND EXISTS (SELECT 1 FROM users WHERE id = ?2 AND password_hash = ?4)`,
        )
        .bind(Date.now(), user.id, keptSession, passwordHash),
    ]);
    return updated?.results[0] ?? null;
  }

  private async reload(userId: string, missing: string): Promise<UserRow> {
    const user = await this.findUserById(userId);
    if (!user) throw new Error(missing);
    return user;
  }
}

import { getPhoneLookupVariants, normalizePhoneNumber } from '../../shared/phone.ts';
import type { PreparedStatement, SqlValue } from '../bindings.ts';
import { badgeSql } from './badge.ts';
import { Connection } from './connection.ts';

/** A whole `users` row. It holds the password hash: map its fields, never answer it. */
export interface UserRow {
  id: string;
  username: string;
  email: string | null;
  phone_number: string | null;
  password_hash: string | null;
  display_name: string;
  first_name: string | null;
  last_name: string | null;
  avatar_url: string | null;
  banner_url: string | null;
  video_avatar_url: string | null;
  header_video_url: string | null;
  audio_intro_url: string | null;
  audio_intro_duration: number | null;
  bio: string | null;
  location: string | null;
  website: string | null;
  birth_date: string | null;
  gender: string | null;
  mood: string | null;
  category: string | null;
  interests: string | null;
  future_direction: string | null;
  creator_interests: string | null;
  account_type: string;
  is_verified: number;
  status: string;
  is_discoverable: number;
  theme_preset: string | null;
  button_style: string | null;
  subscription_tier: string | null;
  handedness: string | null;
  email_verified: number;
  phone_verified: number;
  onboarding_status: string | null;
  onboarding_step: string | null;
  onboarding_completed_at: number | null;
  created_at: number;
  updated_at: number;
  [column: string]: unknown;
}

type OptionalText = string | null | undefined;

export interface NewUser {
  id: string;
  username: string;
  display_name: string;
  email?: OptionalText;
  email_verified?: number;
  phone_number?: OptionalText;
  password_hash?: OptionalText;
  first_name?: OptionalText;
  last_name?: OptionalText;
  avatar_url?: OptionalText;
  bio?: OptionalText;
  location?: OptionalText;
  website?: OptionalText;
  birth_date?: OptionalText;
  gender?: OptionalText;
  mood?: OptionalText;
  interests?: OptionalText;
  future_direction?: OptionalText;
  creator_interests?: OptionalText;
  account_type?: OptionalText;
}

/** Profile columns that an update may carry; an absent one keeps its stored value. */
const PROFILE_TEXTS = [
  'first_name',
  'last_name',
  'avatar_url',
  'banner_url',
  'video_avatar_url',
  'header_video_url',
  'audio_intro_url',
  'location',
  'website',
  'birth_date',
  'gender',
  'mood',
  'interests',
  'future_direction',
  'creator_interests',
  'category',
] as const;

const PROFILE_DEFAULTS = { account_type: 'personal', theme_preset: 'default', button_style: 'solid', subscription_tier: 'free' } as const;

export type ProfileUpdates = Partial<Record<(typeof PROFILE_TEXTS)[number] | keyof typeof PROFILE_DEFAULTS, string | null>> & {
  username?: string;
  display_name?: string;
  bio?: string | null;
  audio_intro_duration?: number | null;
  handedness?: string | null;
};

export interface ContactUpdates {
  email?: string;
  phone_number?: string;
}

export const cleanHandle = (username: string): string => username.replace(/^@/, '').trim().toLowerCase();
const cleanEmail = (email: OptionalText): string | null => email?.trim().toLowerCase() || null;

function splitName(displayName: string): { first: string; last: string | null } {
  const [first = '', ...others] = displayName.trim().split(/\s+/);
  return { first: first || displayName, last: others.join(' ') || null };
}

/** The assignments that store the given contact data; a changed address or number loses its verified flag. */
function contactAssignments(contact: ContactUpdates): { sets: string; values: SqlValue[] } {
  const sets = ['updated_at = ?'];
  const values: SqlValue[] = [Date.now()];
  const put = (column: 'email' | 'phone_number', flag: string, value: string | null) => {
    // The right-hand sides see the row as it was.
    sets.push(`${flag} = CASE WHEN ${column} IS ? THEN ${flag} ELSE 0 END`, `${column} = ?`);
    values.push(value, value);
  };
  if (contact.email !== undefined) put('email', 'email_verified', cleanEmail(contact.email));
  if (contact.phone_number !== undefined) put('phone_number', 'phone_verified', normalizePhoneNumber(contact.phone_number) || null);
  return { sets: sets.join(', '), values };
}

export class UserData extends Connection {
  findUserById(id: string): Promise<UserRow | null> {
    return this.first('SELECT * FROM users WHERE id = ?', id);
  }

  getUserById(id: string): Promise<UserRow | null> {
    return this.findUserById(id);
  }

  async findUserByUsername(username: string): Promise<UserRow | null> {
    const handle = cleanHandle(username);
    return handle ? this.first('SELECT * FROM users WHERE LOWER(username) = ?', handle) : null;
  }

  async findUserByEmail(email: string): Promise<UserRow | null> {
    const address = cleanEmail(email);
    return address ? this.first('SELECT * FROM users WHERE LOWER(email) = ?', address) : null;
  }

  async findUserByPhone(phoneNumber: string): Promise<UserRow | null> {
    for (const variant of getPhoneLookupVariants(phoneNumber)) {
      const user = await this.first<UserRow>('SELECT * FROM users WHERE phone_number = ?', variant);
      if (user) return user;
    }
    return null;
  }

  /** Whatever a person may type to name an account: e-mail, handle, phone number or id. */
  async findUserByIdentifier(identifier: string): Promise<UserRow | null> {
    const text = identifier.trim();
    if (!text) return null;
    const byEmailFirst = text.indexOf('@') > 0 ? await this.findUserByEmail(text) : null;
    return (
      byEmailFirst ??
      (await this.findUserByUsername(text)) ??
      (/^[+\d][\d\s\-().]{5,}$/.test(text) ? await this.findUserByPhone(text) : null) ??
      (await this.findUserByEmail(text)) ??
      (await this.findUserById(text))
    );
  }

  /** Active people whose handle or name holds the text; the exact handle first, then handles that begin with it. */
  async searchUsers(query: string, currentUserId: string, limit = 20): Promise<(UserRow & { creator_badge_active: number })[]> {
    // The database refuses patterns of more than 50 bytes, and "%" and the text's own signs count.
    const bounded = (whole: string) => whole.slice(0, new TextEncoder().encodeInto(whole, new Uint8Array(48)).read);
    const text = bounded(query.trim().replace(/^@/, ''));
    if (!text.trim()) return [];
    // It knows the case of A to Z alone: "ọlá" and "ỌLÁ" find "Ọlá" through the spellings that names have.
    const small = text.toLowerCase();
    const spellings = [small, small.replace(/(?<![\p{L}\p{M}])\p{L}/gu, (letter) => letter.toUpperCase()), text.toUpperCase()];
    // The whole table is looked through in its search index alone; whole rows, with pictures in them, are read for the hits.
    return this.list(
      `WITH found AS MATERIALIZED (
         SELECT u.id, LOWER(u.display_name) AS name,
           CASE WHEN LOWER(u.username) = LOWER(?3) THEN 0 WHEN u.username LIKE ?4 THEN 1 ELSE 2 END AS distance
         FROM users u
         WHERE u.status = 'active' AND u.id <> ?1 AND (u.username LIKE ?2 OR u.display_name LIKE ?2
             OR (?6 IS NOT NULL AND (u.display_name LIKE ?6 OR u.display_name LIKE ?7 OR u.display_name LIKE ?8)))
           AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ?1 AND blocked_id = u.id)
           AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = u.id AND blocked_id = ?1)
         ORDER BY distance, name, u.id LIMIT ?5)
       SELECT u.*, ${badgeSql('u')} AS creator_badge_active FROM found JOIN users u ON u.id = found.id
       ORDER BY found.distance, found.name, u.id`,
      currentUserId,
      `%${text}%`,
      text,
      `${text}%`,
      limit,
      ...spellings.map((spelling) => (/\P{ASCII}/u.test(text) ? `%${bounded(spelling)}%` : null)),
    );
  }

  /** A new account with its wallet, its creator profile and the given statements, all or nothing. */
  async createUser(user: NewUser, alongside: PreparedStatement[] = []): Promise<UserRow> {
    const now = Date.now();
    const displayName = user.display_name.trim();
    const columns: Record<string, SqlValue> = {
      id: user.id,
      username: cleanHandle(user.username),
      email: cleanEmail(user.email),
      phone_number: (user.phone_number && normalizePhoneNumber(user.phone_number)) || null,
      password_hash: user.password_hash || null,
      display_name: displayName,
      first_name: user.first_name?.trim() || splitName(displayName).first || null,
      last_name: user.last_name || null,
      avatar_url: user.avatar_url || null,
      bio: user.bio || null,
      location: user.location || null,
      website: user.website || null,
      birth_date: user.birth_date || null,
      gender: user.gender || null,
      mood: user.mood || null,
      interests: user.interests || null,
      future_direction: user.future_direction || null,
      creator_interests: user.creator_interests || null,
      account_type: user.account_type || 'personal',
      is_verified: 0,
      status: 'active',
      email_verified: cleanEmail(user.email) && user.email_verified === 1 ? 1 : 0,
      created_at: now,
      updated_at: now,
    };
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
      ...alongside,
    ]);
    return this.reload(user.id, 'User was created but could not be reloaded from D1.');
  }

  /** Writes only the given fields, so that two edits at once both stay. */
  async updateUserProfile(userId: string, updates: ProfileUpdates): Promise<UserRow> {
    const columns: Record<string, SqlValue> = {};
    if (updates.username !== undefined) columns.username = cleanHandle(updates.username);
    if (updates.display_name !== undefined) {
      columns.display_name = updates.display_name.trim();
      const name = splitName(updates.display_name);
      columns.first_name = name.first || null;
      columns.last_name = name.last;
    }
    for (const name of PROFILE_TEXTS) if (updates[name] !== undefined) columns[name] = updates[name] || null;
    if (updates.bio !== undefined) columns.bio = updates.bio;
    if (updates.audio_intro_duration !== undefined) columns.audio_intro_duration = updates.audio_intro_duration;
    if (updates.handedness) columns.handedness = updates.handedness;

    const sets = Object.keys(columns).map((name) => `${name} = ?`);
    const values = Object.values(columns);
    for (const [name, fallback] of Object.entries(PROFILE_DEFAULTS)) {
      const given = updates[name as keyof typeof PROFILE_DEFAULTS];
      sets.push(given === undefined ? `${name} = COALESCE(NULLIF(${name}, ''), '${fallback}')` : `${name} = ?`);
      if (given !== undefined) values.push(given || fallback);
    }
    if (!updates.handedness) sets.push(`handedness = COALESCE(NULLIF(handedness, ''), 'right')`);

    const changed = await this.changeOne(`UPDATE users SET ${sets.join(', ')}, updated_at = ? WHERE id = ?`, ...values, Date.now(), userId);
    if (!changed) throw new Error('Authenticated user record not found in D1.');
    return this.reload(userId, 'Failed to reload updated user profile from D1.');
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

  async updateUserContact(userId: string, contact: ContactUpdates): Promise<UserRow> {
    const { sets, values } = contactAssignments(contact);
    if (!(await this.changeOne(`UPDATE users SET ${sets} WHERE id = ?`, ...values, userId)))
      throw new Error('Authenticated user record not found in D1.');
    return this.reload(userId, 'Failed to reload user after contact update.');
  }

  async markContactVerified(userId: string, channel: string, target: string): Promise<UserRow> {
    const [column, value] = channel === 'email' ? ['email', cleanEmail(target)] : ['phone_number', normalizePhoneNumber(target) || null];
    const flag = channel === 'email' ? 'email_verified' : 'phone_verified';
    const changed = await this.changeOne(
      `UPDATE users SET ${column} = COALESCE(?, ${column}), ${flag} = 1, updated_at = ? WHERE id = ?`,
      value,
      Date.now(),
      userId,
    );
    if (!changed) throw new Error('Authenticated user record not found in D1.');
    return this.reload(userId, 'Failed to reload user after verification.');
  }

  /** Replaces the password that this row shows, with the contact data that came along. Null when it has another by now. */
  updateUserPassword(user: UserRow, passwordHash: string, contact: ContactUpdates = {}): Promise<UserRow | null> {
    const { sets, values } = contactAssignments(contact);
    return this.first(
      `UPDATE users SET password_hash = ?, ${sets} WHERE id = ? AND password_hash IS ? RETURNING *`,
      passwordHash,
      ...values,
      user.id,
      user.password_hash,
    );
  }

  private async reload(userId: string, missing: string): Promise<UserRow> {
    const user = await this.findUserById(userId);
    if (!user) throw new Error(missing);
    return user;
  }
}

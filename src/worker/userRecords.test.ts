/*
 * Tests how a user row becomes the signed-in user's record and the public profile. The table of
 * cases overrides single columns of one sparse row, while the column test fills a real row's
 * columns with markers to trace where each value ends up. The last test covers the list and bio
 * helpers directly.
 */
import { expect, test } from 'vitest';
import type { UserRow } from '../server/data/users.ts';
import { PROFILE_FIELD_LIST, PUBLIC_FIELD_LIST } from '../shared/profileFields.ts';
import { createTestApp } from './testing/api.ts';
import { buildLegendBioFromInterests, formatAuthUser, formatPublicProfile, safeParseArray } from './userRecords.ts';

/**
 * Columns left out here are undefined, so the cases also exercise the defaults.
 */
const row = { id: 'usr_0a1b2c3d4e5f', username: '@ada', display_name: 'Ada Obi', account_type: 'creator' } as UserRow;
const call = { env: { VITE_PLACEHOLDER_EMAIL_DOMAIN: 'phone.kelumi.test' }, origin: 'https://kelumi.test' };

test.each([
  [{}, { kelumiId: 'KLU-0A1B2C3D4E', handle: '@ada', callName: 'Ada Obi', category: 'Creator', role: 'creator', isVerified: false }],
  [
    {},
    {
      location: 'Lagos, Nigeria',
      statusVibe: 'Just joined...',
      themePreset: 'default',
      handedness: 'right',
      onboardingStage: 'initial_complete',
    },
  ],
  [
    { email: 'x@PHONE.kelumi.test', email_verified: 1 },
    { email: null, emailVerified: false, onboardingStage: 'initial_complete' },
  ],
  [
    { email: 'x@PHONE.kelumi.test', phone_number: '+2348035550101' },
    { hasPhone: true, onboardingStage: 'contact_added' },
  ],
  [
    { email: 'a@mail.test', email_verified: 1 },
    { email: 'a@mail.test', emailVerified: true, onboardingStage: 'verified' },
  ],
  [{ account_type: '__proto__' }, { category: '' }],
  [{ interests: '[{"toString":1},null,"Film"]' }, { bio: 'A film legend has arrived' }],
  [{ mood: 'Feeling bold' }, { statusVibe: 'Feeling bold' }],
  [{ bio: ' feeling very happy\non KELUMI. ', interests: 'Music' }, { bio: 'A music legend has arrived' }],
  [{ bio: ' Feeling at home in Lagos ' }, { bio: 'Feeling at home in Lagos' }],
])('a row with %o is formatted as %o', (columns, expected) => {
  expect(formatAuthUser({ ...row, ...columns }, call)).toMatchObject(expected);
});

test('every profile field has a migrated column, and only public columns reach the public profile', async () => {
  const { db, person } = createTestApp();
  const columns = Object.keys((await db.findUserById((await person('ada')).id)) ?? {});
  expect(PROFILE_FIELD_LIST.filter(({ column }) => !columns.includes(column))).toEqual([]);

  // Each column holds its own name in brackets, so finding "<gender>" in the JSON proves that this
  // column was copied. The brackets keep a short name from matching inside a longer one.
  const marked = Object.fromEntries(columns.map((column) => [column, `<${column}>`])) as unknown as UserRow;
  const shownBy = (record: object) => columns.filter((column) => JSON.stringify(record).includes(`<${column}>`));
  expect(shownBy(formatAuthUser(marked, call))).not.toContain('password_hash');
  // Number fields are left out because `readColumn` turns a text marker into null, so they could
  // never show up.
  const fields = PUBLIC_FIELD_LIST.filter(({ kind }) => kind !== 'number').map(({ column }) => column);
  const shown = shownBy(formatPublicProfile(marked, call));
  expect(shown.sort()).toEqual(['id', 'username', 'display_name', 'subscription_tier', ...fields].sort());
  // The check above follows `PUBLIC_FIELD_LIST`, so it would still pass if one of these private
  // columns were added to that list. This one would fail.
  expect(shown.filter((column) => ['birth_date', 'gender', 'first_name'].includes(column))).toEqual([]);
});

test('lists are parsed from JSON and from legacy comma-separated text', () => {
  // Valid JSON that is not an array gives an empty list. Only text that fails to parse is split at
  // commas, and blank pieces are dropped.
  expect([safeParseArray('["a",1]'), safeParseArray('{"a":1}'), safeParseArray(' a, ,b ')]).toEqual([['a', 1], [], ['a', 'b']]);
  expect(buildLegendBioFromInterests(['Something Else', ' '], ['Visual Art & Design'])).toBe('A visual art & design legend has arrived');
  expect(buildLegendBioFromInterests('Music', null)).toBe('A legend has arrived');
});

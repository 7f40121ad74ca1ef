import { expect, test } from 'vitest';
import type { UserRow } from '../server/data/users.ts';
import { buildLegendBioFromInterests, formatAuthUser, formatPublicProfile, isEmailForm, safeParseArray } from './userRecords.ts';

const row = { id: 'usr_0a1b2c3d4e5f', username: '@ada', display_name: 'Ada Obi', account_type: 'creator' } as UserRow;
const env = { PLACEHOLDER_EMAIL_DOMAIN: 'phone.kelumi.test' };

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
  expect(formatAuthUser({ ...row, ...columns }, env)).toMatchObject(expected);
});

test('the record has forty fields, and the public profile twenty-one without private data', () => {
  const secret = {
    ...row,
    password_hash: 'pbkdf2:1:aa:bb',
    email: 'a@mail.test',
    phone_number: '+2348035550101',
    birth_date: '1990-01-01',
  };
  const record = formatAuthUser(secret, env);
  expect(Object.keys(record)).toHaveLength(40);
  expect(JSON.stringify(record)).not.toContain('pbkdf2');
  expect(Object.keys(formatPublicProfile(secret))).toHaveLength(21);
  expect(JSON.stringify(formatPublicProfile(secret))).not.toMatch(/mail\.test|\+234|1990/);
});

test('lists are parsed from JSON and from legacy comma-separated text', () => {
  expect([safeParseArray('["a",1]'), safeParseArray('{"a":1}'), safeParseArray(' a, ,b ')]).toEqual([['a', 1], [], ['a', 'b']]);
  expect(buildLegendBioFromInterests(['Something Else', ' '], ['Visual Art & Design'])).toBe('A visual art & design legend has arrived');
  expect(buildLegendBioFromInterests('Music', null)).toBe('A legend has arrived');
});

test('an address has one "@" and a dot within its domain', () => {
  const good = ['a@b.c', 'a.b+c@mail.example.test'];
  const bad = [
    '',
    'a',
    '@b.c',
    'a@b',
    'a@.c',
    'a@b.',
    'a@b@c.d',
    'a b@c.d',
    'a@b.c,1',
    'a@b.c;',
    '<a@b.c>',
    'x:a@b.c',
    'a\0@b.c',
    `a@${'.'.repeat(1_000_000)} `,
  ];
  expect([...good, ...bad].filter(isEmailForm)).toEqual(good);
});

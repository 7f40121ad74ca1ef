/*
 * Exercises the device's account list and the user record helpers against a page whose storage is
 * seeded first. Seeded entries go in as raw JSON, so they pass through the same filtering and
 * clean-up as a real list, and results are checked both through the manager and in the stored
 * text.
 */
import { expect, test } from 'vitest';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { ada, obi, openPage } from '../testing/authPage.ts';

const load = async (list: object[] = []) => {
  const page = await openPage({ stored: { kelumi_user_accounts_v1: JSON.stringify(list) } });
  return { ...page, ...(await import('./userRecord.ts')) };
};
const kept = (fields: object) => ({ id: 'usr_1', username: '@one', name: 'One', isRealUser: true, ...fields });

test('only real accounts are listed and stored', async () => {
  // Only the first entry survives: the second is not a real user, and the third matches a reserved
  // handle once "@" and case are dropped.
  const list = [kept({ bio: 'Feeling happy on KELUMI.' }), kept({ id: 'x', isRealUser: false }), kept({ id: 'y', username: '@Kelumi' })];
  const { accountManager, stored, toStoredAccount } = await load(list);
  expect(accountManager.getAccounts()).toMatchObject([{ id: 'usr_1', bio: 'A legend has arrived', themePreset: 'default' }]);
  accountManager.syncAuthenticatedAccount(toStoredAccount(ada as AuthUser));
  // An account not yet listed goes in at index 0, ahead of `usr_1`. Saving also drops the two
  // filtered entries from storage.
  expect(JSON.parse(stored.get('kelumi_user_accounts_v1') ?? '').map(({ id }: { id: string }) => id)).toEqual([ada.id, 'usr_1']);
  expect(accountManager.getActiveAccount().id).toBe(ada.id);
});

test('an account is stored once and keeps its own pinned post', async () => {
  // The first entry matches by handle, the second by id. Both are replaced by one, which inherits
  // `p2` because only an id match carries fields over.
  const { accountManager, toStoredAccount } = await load([
    kept({ id: 'usr_old', username: '@OBI', pinnedPostId: 'p1' }),
    kept({ id: obi.id, username: '@before', pinnedPostId: 'p2' }),
  ]);
  accountManager.syncAuthenticatedAccount(toStoredAccount(obi as AuthUser));
  expect(accountManager.getAccounts()).toMatchObject([{ id: obi.id, username: 'obi', pinnedPostId: 'p2' }]);
});

test('full storage does not leave the previous account active', async () => {
  const { accountManager, stored, toStoredAccount } = await load([kept({})]);
  accountManager.switchAccount('usr_1');
  const keep = stored.set.bind(stored);
  // The serialised list exceeds 200 characters and is refused, while the short active id still
  // fits.
  stored.set = (key, value) => {
    if (value.length > 200) throw new Error('QuotaExceededError');
    return keep(key, value);
  };
  accountManager.syncAuthenticatedAccount(toStoredAccount(ada as AuthUser));
  // The active id now names an account absent from the stored list, so the lookup falls back to
  // the empty account.
  expect(accountManager.getActiveAccount().id).toBe('');
});

// `handle` wins over `username`, and an explicit `hasPhone: false` overrides both the number and
// its verified flag.
test.each([
  [
    { id: '1', handle: '@ada', username: 'x' },
    { username: 'ada', handle: '@ada', name: 'ada', callName: 'ada', hasEmail: false, bio: 'A legend has arrived' },
  ],
  [
    { id: '1', username: 'ada', displayName: 'Ada', email: 'a@b.test', emailVerified: true },
    { name: 'Ada', hasEmail: true, emailVerified: true },
  ],
  [
    { id: '1', username: 'ada', phoneNumber: '+2', hasPhone: false, phoneVerified: true },
    { hasPhone: false, phoneVerified: false },
  ],
])('normalises the record %j', async (record, expected) => {
  const { normalizeUser } = await load();
  expect(normalizeUser(record)).toMatchObject(expected);
});

test('only generated bios count as unwritten', async () => {
  const { isUnwrittenBio } = await load();
  // An empty string is a bio the user cleared, so it does not count.
  const bios = [
    '',
    'KELUMI Creator',
    'A legend has arrived',
    'A money & entrepreneurship legend has arrived',
    'The legend has arrived',
    'Drums',
  ];
  expect(bios.map(isUnwrittenBio)).toEqual([false, true, true, true, false, false]);
});

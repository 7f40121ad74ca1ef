import { expect, test, vi } from 'vitest';
import type { StoredAccount } from '#/services/auth/userRecord.ts';
import { ada, obi, openPage } from '#/services/testing/authPage.ts';
import { refusal } from '#/services/testing/fakePage.ts';

type Page = NonNullable<Parameters<typeof openPage>[0]>;

/** The switcher of Ada, who is signed in. */
async function openSwitcher({ stored, answers }: Page = {}) {
  const page = await openPage({ stored: { kelumi_token: 'ada-token', ...stored }, answers });
  await page.authService.init();
  const module = await import('./switcher.ts');
  const switcher = module.createSwitcher();
  const host = { onClose: vi.fn(), onAddToast: vi.fn() };
  const sent = (line: string) => page.sent.filter(({ method, path }) => `${method} ${path}` === line).map(({ body }) => body);
  return { ...page, ...module, switcher, host, sent };
}

const account = ({ id, username }: typeof ada): StoredAccount => ({ id, username: `@${username}`, isRealUser: true }) as StoredAccount;

test.each([
  ['the active one', account(ada), '', [], 1],
  ['one whose session lives', account(obi), 'obi-token', [['Switched to @obi', 'success']], 1],
  ['one whose session has ended', account(obi), 'dead', [], 0],
  ['one without a name', { ...account(obi), username: '' }, '', [[expect.stringContaining('needs to be signed in'), 'gold']], 0],
])('switches to %s', async (_, chosen, session, notices, closings) => {
  const sessions = JSON.stringify({ [obi.id]: session });
  const { switcher, host, switchTo, authService } = await openSwitcher({ stored: { kelumi_authenticated_account_sessions_v1: sessions } });
  await switchTo(switcher, host, chosen);
  expect([host.onAddToast.mock.calls, host.onClose.mock.calls.length]).toEqual([notices, closings]);
  expect(authService.getAuthenticatedUser()?.id).toBe(session === 'obi-token' ? obi.id : ada.id);
  const asksForPassword = session === 'dead';
  expect(switcher.get()).toMatchObject({ view: asksForPassword ? 'signIn' : 'accounts', identifier: asksForPassword ? 'obi' : '' });
});

test('a sign-in asks for what the account lacks, and sends only that', async () => {
  const older = { ...obi, birthDate: '1990-01-01', gender: null };
  const { switcher, host, signIn, saveDetails, sent } = await openSwitcher({
    answers: {
      'POST /api/auth/login': () => ({ token: 'obi-token', user: older }),
      'PUT /api/auth/profile': ({ body }) => ({ user: { ...older, ...(body as object) } }),
    },
  });
  switcher.set({ view: 'signIn', identifier: 'obi', password: 'secret' });
  await signIn(switcher, host);
  expect(switcher.get()).toMatchObject({ view: 'details', password: '', details: { birthDate: '1990-01-01', gender: '' } });
  await saveDetails(switcher, host);
  expect(host.onAddToast).toHaveBeenLastCalledWith('Select Male or Female to continue.', 'gold');
  switcher.set({ details: { birthDate: '1990-01-01', gender: 'male' } });
  await saveDetails(switcher, host);
  expect(sent('PUT /api/auth/profile')).toEqual([{ gender: 'male' }]);
  expect([switcher.get().view, host.onClose.mock.calls.length]).toEqual(['accounts', 1]);
});

const form = {
  name: 'Kelumi Lagos',
  username: 'lagos',
  password: 'long enough',
  birthDate: '1990-01-01',
  gender: 'male',
  avatarUrl: '',
} as const;

test('a new account keeps its bio; a refusal leaves the form and the person as they were', async () => {
  let isTaken = true;
  const { switcher, host, createAccount, sent, authService } = await openSwitcher({
    answers: {
      'POST /api/auth/register': () => (isTaken ? refusal(409, 'USERNAME_TAKEN', 'Taken.') : { token: 'obi-token', user: obi }),
      'PUT /api/auth/profile': ({ body }) => ({ user: { ...obi, ...(body as object) } }),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  switcher.set({ view: 'create', account: { ...form, bio: ' Buses of Lagos ' } });
  await createAccount(switcher, host);
  expect(host.onAddToast).toHaveBeenLastCalledWith('Taken.', 'gold');
  expect([switcher.get().account.name, authService.getAuthenticatedUser()?.id]).toEqual(['Kelumi Lagos', ada.id]);
  isTaken = false;
  await createAccount(switcher, host);
  expect(sent('PUT /api/auth/profile')).toEqual([{ bio: 'Buses of Lagos', category: 'Creator' }]);
  expect(switcher.get()).toMatchObject({ view: 'accounts', category: 'Creator', account: { name: '', password: '' } });
  expect(host.onClose).toHaveBeenCalledOnce();
});

test.each([
  [{ name: ' ' }, 'Enter a name, username, and a password of at least 8 characters.'],
  [{ birthDate: '2020-01-01' }, 'Kelumi accounts are for adults aged 18 and above. Enter a valid date of birth.'],
  [{ gender: '' }, 'Select Male or Female to continue.'],
  [{}, 'You have reached the account limit.'],
] as const)('creates nothing for %o when three accounts are here', async (change, notice) => {
  const list = JSON.stringify([account(obi), { ...account(obi), id: 'b', username: '@b' }]);
  const { switcher, host, createAccount, sent } = await openSwitcher({ stored: { kelumi_user_accounts_v1: list } });
  switcher.set({ account: { ...form, bio: '', ...change } });
  await createAccount(switcher, host);
  expect([host.onAddToast.mock.calls, sent('POST /api/auth/register')]).toEqual([[[notice, 'gold']], []]);
});

/*
 * Tests the switcher's actions against a simulated page with Ada signed in. openSwitcher builds
 * the page, starts the auth service, and returns the store, a host with a counted onClose, and the
 * actions. The tests then fill the store as the views would, run an action, and compare toasts,
 * sent requests, the resulting view and the signed-in user. The toast mock is shared by the tests,
 * so openSwitcher clears it each time.
 */
import { expect, test, vi } from 'vitest';
import type { StoredAccount } from '#/services/auth/userRecord.ts';
import { ada, lostConnection, obi, openPage } from '#/services/testing/authPage.ts';
import { errorResponse } from '#/services/testing/fakePage.ts';

/**
 * Vitest moves vi.mock above the imports, so the function that the mock uses has to be hoisted as
 * well.
 */
const notify = vi.hoisted(() => vi.fn());
// Passes on the text and kind but drops the options, so the assertions compare pairs such as
// ['Taken.', 'error'].
vi.mock('#/services/lib/notify.ts', () => ({ notify: (text: string, kind: string) => notify(text, kind) }));

type Page = NonNullable<Parameters<typeof openPage>[0]>;

/** Opens the switcher with Ada signed in. */
async function openSwitcher({ stored, handlers }: Page = {}) {
  // `stored` is spread last, so a test can add entries or replace Ada's token.
  const page = await openPage({ stored: { kelumi_token: 'ada-token', ...stored }, handlers });
  await page.authService.init();
  // Imported here and not at the top of the file, so that the switcher loads after the page has
  // been set up.
  const module = await import('./switcher.ts');
  const switcher = module.createSwitcher();
  const host = { onClose: vi.fn() };
  // Toasts from starting up would otherwise count towards the test's own.
  notify.mockClear();
  // Gives the bodies of the requests to one endpoint in the order they were sent, or an empty list
  // if there were none.
  const sent = (line: string) => page.sent.filter(({ method, path }) => `${method} ${path}` === line).map(({ body }) => body);
  return { ...page, ...module, switcher, host, sent };
}

const account = ({ id, username }: typeof ada): StoredAccount => ({ id, username, isRealUser: true }) as StoredAccount;

// Each row holds a title, the chosen account, the session token stored for Obi, the expected
// toasts, and how often the host should close. An expired session gives no toast, because the
// sign-in view that opens is the answer.
test.each([
  ['the active account', account(ada), '', [], 1],
  ['an account with a valid session', account(obi), 'obi-token', [['Switched to @obi', 'success']], 1],
  ['an account whose session has expired', account(obi), 'dead', [], 0],
  ['an account while there is no connection', account(obi), 'offline', [[expect.stringContaining('Check your connection'), 'error']], 0],
  [
    'an account without a username',
    { ...account(obi), username: '' },
    '',
    [[expect.stringContaining('needs to be signed in'), 'error']],
    0,
  ],
])('switches to %s', async (_, chosen, session, toasts, closeCount) => {
  const sessions = JSON.stringify({ [obi.id]: session });
  const { switcher, host, switchTo, authService } = await openSwitcher({ stored: { kelumi_authenticated_account_sessions_v1: sessions } });
  // Cut off after the page has started, so that the switch is what fails and not the start-up.
  if (session === 'offline') vi.stubGlobal('fetch', lostConnection);
  await switchTo(switcher, host, chosen);
  expect([notify.mock.calls, host.onClose.mock.calls.length]).toEqual([toasts, closeCount]);
  // A failed switch must leave Ada signed in.
  expect(authService.getAuthenticatedUser()?.id).toBe(session === 'obi-token' ? obi.id : ada.id);
  const asksForPassword = session === 'dead';
  expect(switcher.get()).toMatchObject({ view: asksForPassword ? 'signIn' : 'accounts', identifier: asksForPassword ? 'obi' : '' });
});

test("signing in asks for the account's missing details and sends only those", async () => {
  // The birth date is known and the gender is null, so gender is the one detail left to ask for.
  const older = { ...obi, birthDate: '1990-01-01', gender: null };
  const { switcher, host, signIn, saveDetails, sent } = await openSwitcher({
    handlers: {
      'POST /api/auth/login': () => ({ token: 'obi-token', user: older }),
      'PUT /api/auth/profile': ({ body }) => ({ user: { ...older, ...(body as object) } }),
    },
  });
  switcher.set({ view: 'signIn', identifier: 'obi', password: 'secret' });
  await signIn(switcher, host);
  expect(switcher.get()).toMatchObject({ view: 'details', password: '', details: { birthDate: '1990-01-01', gender: '' } });
  // This first attempt still has an empty gender and must stop before the request. The later check
  // for exactly one PUT body relies on that.
  await saveDetails(switcher, host);
  expect(notify).toHaveBeenLastCalledWith('Select Male or Female to continue.', 'error');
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

test('a new account keeps its bio; a rejected sign-up leaves the form and the session unchanged', async () => {
  // Lets the same form fail first and then succeed.
  let isTaken = true;
  const { switcher, host, createAccount, sent, authService } = await openSwitcher({
    handlers: {
      'POST /api/auth/register': () => (isTaken ? errorResponse(409, 'USERNAME_TAKEN', 'Taken.') : { token: 'obi-token', user: obi }),
      'PUT /api/auth/profile': ({ body }) => ({ user: { ...obi, ...(body as object) } }),
    },
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  switcher.set({ view: 'create', account: { ...form, bio: ' Buses of Lagos ' } });
  await createAccount(switcher, host);
  expect(notify).toHaveBeenLastCalledWith('Taken.', 'error');
  // After the rejection the form still holds its name, and Ada is still the user.
  expect([switcher.get().account.name, authService.getAuthenticatedUser()?.id]).toEqual(['Kelumi Lagos', ada.id]);
  isTaken = false;
  await createAccount(switcher, host);
  // The bio arrives trimmed, and the category is the store's initial one.
  expect(sent('PUT /api/auth/profile')).toEqual([{ bio: 'Buses of Lagos', category: 'Creator' }]);
  expect(switcher.get()).toMatchObject({ view: 'accounts', category: 'Creator', account: { name: '', password: '' } });
  expect(host.onClose).toHaveBeenCalledOnce();
});

// Each row spoils one field of a valid form, except the last, which changes nothing and so gets as
// far as the account limit. The limit is exceeded in the other rows too, which shows that the
// field checks come first.
test.each([
  [{ name: ' ' }, 'Enter a name, username, and a password of at least 8 characters.'],
  [{ birthDate: '2020-01-01' }, 'Kelumi accounts are for adults aged 18 and above. Enter a valid date of birth.'],
  [{ gender: '' }, 'Select Male or Female to continue.'],
  [{}, 'You have reached the account limit.'],
] as const)('creates no account for %o when three are already stored', async (change, toast) => {
  // These two and the signed-in Ada make up the three accounts of the title.
  const list = JSON.stringify([account(obi), { ...account(obi), id: 'b', username: 'b' }]);
  const { switcher, host, createAccount, sent } = await openSwitcher({ stored: { kelumi_user_accounts_v1: list } });
  switcher.set({ account: { ...form, bio: '', ...change } });
  await createAccount(switcher, host);
  expect([notify.mock.calls, sent('POST /api/auth/register')]).toEqual([[[toast, 'error']], []]);
});

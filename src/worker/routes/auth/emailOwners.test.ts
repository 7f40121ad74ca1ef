import { afterAll, expect, test } from 'vitest';
import { decryptJson } from '../../../server/crypto.ts';
import { createTestApp } from '../../testing/api.ts';
import { startTestProvider } from '../../testing/identityProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);
const { api, db, person } = createTestApp({ ...provider.settings, MAIL_PAYLOAD_SECRET: 'mail' });

const formOf = (username: string, email?: string) => ({
  username,
  email,
  name: username,
  password: `secret of ${username}`,
  birthDate: '1990-01-01',
  gender: 'female',
});

/** Registers with a password, and then types an address that nobody has proved to be theirs. */
async function signUp(username: string, email: string) {
  const { data } = await api('POST /api/auth/register', { body: formOf(username) });
  expect((await api('POST /api/auth/contact', { token: data.token, body: { email } })).data.user.email).toBe(email);
  return data as { token: string; user: { id: string } };
}

const login = (identifier: string, username: string) =>
  api('POST /api/auth/login', { body: { identifier, password: `secret of ${username}` } });
const me = async ({ token }: { token: string }) => (await api('GET /api/auth/me', { token })).data.user;

async function mailedCode(userId: string): Promise<string> {
  const job = await db.first<{ payload_json: string }>('SELECT payload_json FROM email_jobs WHERE user_id = ?', userId);
  return (await decryptJson<{ otpCode: string }>(JSON.parse(job?.payload_json ?? '{}').ciphertext, 'mail')).otpCode;
}

test("a stranger who typed one's address first stops a sign-up that types it too, but not one through a provider", async () => {
  const email = 'ada@mail.test';
  const squatter = await signUp('squatter', email);
  expect((await api('POST /api/auth/register', { body: formOf('ada', email) })).error?.code).toBe('EMAIL_TAKEN');

  const credential = { idToken: await provider.idToken({ sub: 'ada', email, email_verified: true }) };
  const { registrationHandoffCode: providerRegistrationCode } = (await api('POST /api/auth/google', { body: credential })).data;
  const form = { username: 'ada_google', name: 'Ada', birthDate: '1990-01-01', gender: 'female', providerRegistrationCode };
  const { data: proven } = await api('POST /api/auth/register', { body: form });
  expect(proven.user).toMatchObject({ username: 'ada_google', email, emailVerified: true });
  expect((await api('POST /api/auth/google', { body: credential })).data.user.id).toBe(proven.user.id);

  expect(await me(squatter)).toMatchObject({ id: squatter.user.id, email: null, hasEmail: false });
  expect((await login(email, 'squatter')).status).toBe(401);
  expect((await login('squatter', 'squatter')).status).toBe(200);
  expect((await api('POST /api/auth/contact', { ...squatter, body: { email } })).error?.code).toBe('EMAIL_TAKEN');
});

test('a user who proves an address through a provider can add it to the account that typed it, with its password', async () => {
  const email = 'zainab@mail.test';
  await signUp('prankster', email);
  const zainab = await signUp('zainab', email);
  const credential = { idToken: await provider.idToken({ sub: 'zainab', email }) };
  const { data } = await api('POST /api/auth/google', { body: credential });
  const { registrationHandoffCode: providerRegistrationCode } = data;
  expect(data.providerIdentity.accounts).toEqual(['prankster', 'zainab']);
  const prepared = await api('POST /api/auth/oauth-registration/prepare', { body: { code: providerRegistrationCode } });
  expect(prepared.data.providerIdentity).toEqual(data.providerIdentity);

  const answer = (identifier: string, password: string) =>
    api('POST /api/auth/login', { body: { identifier, password, providerRegistrationCode } });
  expect((await answer('zainab', 'guess')).error?.code).toBe('INVALID_CREDENTIALS');
  // A user who follows a stranger's registration link must not link the stranger's identity to their own account.
  await signUp('bystander', 'bystander@mail.test');
  expect((await answer('bystander', 'secret of bystander')).error?.code).toBe('INVALID_OAUTH_REGISTRATION');
  expect(await db.findAuthProviderIdentity('google', 'zainab')).toBeNull();
  // The second request repeats the first, whose response may have been lost.
  for (const { data: signedIn } of await Promise.all([1, 2].map(() => answer('zainab', 'secret of zainab'))))
    expect(signedIn.user).toMatchObject({ id: zainab.user.id, email, emailVerified: true });
  expect((await answer('prankster', 'secret of prankster')).error?.code).toBe('INVALID_OAUTH_REGISTRATION');
  expect((await api('POST /api/auth/google', { body: credential })).data.user.id).toBe(zainab.user.id);
});

test('Gmail ignores dots, so a provider finds the account of an address that is dotted differently', async () => {
  const signIn = async (email: string) =>
    (await api('POST /api/auth/google', { body: { idToken: await provider.idToken({ sub: email, email }) } })).data;
  await person('bisi', { email: 'bisiade@gmail.com', email_verified: 1 });
  expect((await signIn('bisi.ade@gmail.com')).user.username).toBe('bisi');
  await person('other_bisi', { email: 'bisiade@mail.test', email_verified: 1 });
  expect((await signIn('bisi.ade@mail.test')).providerIdentity.accounts).toEqual([]);

  await signUp('tunde', 'tunde@gmail.com');
  const { registrationHandoffCode: providerRegistrationCode, providerIdentity } = await signIn('t.unde@gmail.com');
  expect(providerIdentity.accounts).toEqual(['tunde']);
  const body = { identifier: 'tunde', password: 'secret of tunde', providerRegistrationCode };
  expect((await api('POST /api/auth/login', { body })).data.user).toMatchObject({ email: 'tunde@gmail.com', emailVerified: true });
});

test('of two accounts that verify one address at the same time, one gets it', async () => {
  const email = 'shared@mail.test';
  const accounts = [await signUp('first', email), await signUp('second', email)];
  for (const account of accounts) await api('POST /api/auth/otp/send', { ...account, body: {} });
  const codes = await Promise.all(accounts.map(({ user }) => mailedCode(user.id)));
  const responses = await Promise.all(
    accounts.map((account, n) => api('POST /api/auth/otp/verify', { ...account, body: { code: codes[n] } })),
  );
  expect(responses.map(({ status, error }) => error?.code ?? status).sort()).toEqual([200, 'EMAIL_TAKEN']);
  expect((await Promise.all(accounts.map(me))).map((user) => user.email).sort()).toEqual([null, email].sort());
});

test('an address that nobody has verified signs in the first five who typed it, each with their own password', async () => {
  const email = 'ngozi@mail.test';
  const names = [1, 2, 3, 4, 5, 6].map((n) => `ngozi_${n}`);
  for (const name of names) await signUp(name, email);
  const signedIn = await Promise.all(names.map((name) => login(email, name)));
  expect(signedIn.map(({ data }) => data?.user.username)).toEqual([...names.slice(0, 5), undefined]);
});

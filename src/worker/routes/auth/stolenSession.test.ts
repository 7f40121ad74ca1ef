import { afterAll, afterEach, describe, expect, test, vi } from 'vitest';
import { decryptJson } from '../../../server/crypto.ts';
import { KelumiDatabase } from '../../../server/db.ts';
import { hashPassword } from '../../passwords.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { createTestAuthenticator } from '../../testing/authenticator.ts';
import { startTestProvider } from '../../testing/identityProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);
afterEach(() => vi.restoreAllMocks());

const { api, db, person } = createTestApp({ ...provider.settings, EMAIL_QUEUE: { send: async () => {} }, MAIL_PAYLOAD_SECRET: 'mail' });
const PASSWORD = 'old secret';
const passwordHash = await hashPassword(PASSWORD);
const FORBIDDEN = { status: 403, error: { code: 'INVALID_CURRENT_PASSWORD' } };

let accounts = 0;
/** An account from before the last hour, with a password. `email` is the owner's address, stored or not; `thief` is an unused one. */
async function victim(stored: 'verified' | 'none' = 'verified') {
  const name = `victim_${++accounts}`;
  const email = `${name}@mail.test`;
  const user = await person(name, { password_hash: passwordHash, ...(stored === 'verified' && { email, email_verified: 1 }) });
  await db.change('UPDATE users SET created_at = created_at - 3600000 WHERE id = ?', user.id);
  return { ...user, email, thief: `thief_${accounts}@mail.test` };
}

const post = (path: string, body: object, user?: TestPerson) => api(`POST /api/auth${path}`, { token: user?.token, body });
const storedEmail = ({ id }: TestPerson) => db.first('SELECT email, email_verified FROM users WHERE id = ?', id);

async function mailedCode(email: string): Promise<string> {
  const job = await db.first<{ payload_json: string }>(
    'SELECT payload_json FROM email_jobs WHERE recipient_email = ? ORDER BY rowid DESC',
    email,
  );
  return (await decryptJson<{ otpCode: string }>(JSON.parse(job?.payload_json ?? '{}').ciphertext, 'mail')).otpCode;
}

async function resetPassword(email: string) {
  await post('/password-reset/request', { email });
  return post('/password-reset/confirm', { email, code: await mailedCode(email), newPassword: 'new secret' });
}

/** Runs `action` just before the next call of a database method, to stage a race. */
function raceWith(method: string, action: () => Promise<unknown>) {
  const methods = KelumiDatabase.prototype as unknown as Record<string, (...args: unknown[]) => unknown>;
  const original = methods[method];
  vi.spyOn(methods, method).mockImplementationOnce(async (...args) => {
    await action();
    return original?.apply(db, args);
  });
}

const withApple = async (sub: string, email?: string, user?: TestPerson, email_verified = true, currentPassword = user && PASSWORD) =>
  post('/apple', { idToken: await provider.idToken({ sub, email, email_verified }), currentPassword }, user);

test('a new account adds an address, a password, a passkey and a provider without entering its password again', async () => {
  const email = 'new@mail.test';
  const form = { username: 'new_here', password: PASSWORD, confirmPassword: PASSWORD, birthDate: '1990-01-01', gender: 'female' };
  const { token, user } = (await post('/register', form)).data;
  const caller = { ...user, token };
  expect((await post('/contact', { email }, caller)).status).toBe(200);
  expect((await post('/otp/send', { channel: 'email' }, caller)).status).toBe(200);
  expect((await post('/otp/verify', { code: await mailedCode(email) }, caller)).data.user.emailVerified).toBe(true);
  expect(await post('/password', { newPassword: 'new secret', currentPassword: 'guess' }, caller)).toMatchObject(FORBIDDEN);
  expect((await post('/password', { newPassword: 'new secret' }, caller)).data.updated).toBe(true);
  expect((await api('GET /api/auth/passkeys/register/options', { token })).data.challenge).toBeTruthy();
  expect((await withApple('new here', email, caller, true, '')).data.user.id).toBe(user.id);
});

describe('a stolen session cannot take over the e-mail address', () => {
  test('a mailed code verifies a first address without the password, but never replaces a verified one', async () => {
    const [user, late] = [await victim('none'), await victim('none')];
    const verify = async (caller: TestPerson, email: string) => post('/otp/verify', { code: await mailedCode(email) }, caller);
    for (const { thief, ...caller } of [user, late]) await post('/otp/send', { target: thief }, caller);
    expect((await verify(user, user.thief)).data.user.emailVerified).toBe(true);
    await db.markContactVerified(late.id, 'email', late.email);
    expect((await verify(late, late.thief)).error?.code).toBe('INVALID_OTP');
    expect(await storedEmail(late)).toEqual({ email: late.email, email_verified: 1 });
  });

  test.each([
    ['/contact', 'email'],
    ['/otp/send', 'target'],
  ])('%s replaces a verified address only with the current password', async (path, field) => {
    const user = await victim();
    for (const currentPassword of [undefined, 'guess'])
      expect(await post(path, { [field]: user.thief, currentPassword }, user)).toMatchObject(FORBIDDEN);
    expect((await post(path, { [field]: user.email.toUpperCase() }, user)).status).toBe(200);
    expect(await storedEmail(user)).toEqual({ email: user.email, email_verified: 1 });
    expect((await post(path, { [field]: user.thief, currentPassword: PASSWORD }, user)).data.user.email).toBe(user.thief);
  });

  test('linking a provider needs the current password', async () => {
    const user = await victim();
    const link = (currentPassword: string) => withApple(`thief of ${user.id}`, undefined, user, true, currentPassword);
    for (const guess of ['', 'guess']) expect(await link(guess)).toMatchObject(FORBIDDEN);
    expect(await db.findAuthProviderIdentity('apple', `thief of ${user.id}`)).toBeNull();
    expect((await link(PASSWORD)).data.user.id).toBe(user.id);
  });

  test('adding a passkey needs the current password of an account that has one', async () => {
    const path = '/api/auth/passkeys/register/options';
    const user = await victim();
    expect(await api(`GET ${path}`, user)).toMatchObject(FORBIDDEN);
    for (const [currentPassword, status] of Object.entries({ '': 403, guess: 403, [PASSWORD]: 200 }))
      expect((await api(`POST ${path}`, { ...user, body: { currentPassword } })).status).toBe(status);
    expect((await api(`GET ${path}`, await person('passwordless'))).status).toBe(200);
  });

  test.each([
    ['/contact', 'updateUserContact', (user: TestPerson, email: string) => post('/contact', { email }, user)],
    ['/otp/send', 'updateUserContact', (user: TestPerson, target: string) => post('/otp/send', { target }, user)],
    [
      '/apple',
      'markContactVerified',
      async (user: TestPerson, email: string) => {
        await withApple(user.id, undefined, user);
        await withApple(user.id, email);
      },
    ],
  ])('%s does not overwrite an address that the owner verifies meanwhile', async (_, step, attack) => {
    const user = await victim('none');
    raceWith(step, () => db.markContactVerified(user.id, 'email', user.email));
    await attack(user, user.thief);
    expect(await storedEmail(user)).toEqual({ email: user.email, email_verified: 1 });
  });

  test.each(['updateUserContact', 'findUserById'] as const)('a change in flight at %s does not outlive a reset', async (step) => {
    // It has no password yet, so none is asked for.
    const user = await person(`new_${step}`, { email: `${step}@mail.test`, email_verified: 1 });
    const email = `${step.toLowerCase()}@mail.test`;
    raceWith(step, () => resetPassword(email));
    expect((await post('/contact', { email: 'late@mail.test' }, user)).status).toBeOneOf([401, 403]);
    expect(await storedEmail(user)).toEqual({ email, email_verified: 1 });
  });

  test('a verification in flight does not outlive a password change', async () => {
    const user = await victim('none');
    await post('/otp/send', { target: user.thief }, user);
    raceWith('markContactVerified', () => post('/password', { currentPassword: PASSWORD, newPassword: 'new secret' }, user));
    expect((await post('/otp/verify', { code: await mailedCode(user.thief) }, user)).error?.code).toBe('INVALID_OTP');
  });

  test('a reset in flight fails once its address has left the account', async () => {
    const user = await victim();
    raceWith('consumePasswordResetChallenge', () => db.markContactVerified(user.id, 'email', `new.${user.email}`));
    expect((await resetPassword(user.email)).error?.code).toBe('INVALID_PASSWORD_RESET');
    expect(await db.listAuthSessions(user.id)).toHaveLength(1);
  });
});

describe('a password reset removes every other way in', () => {
  function passkey() {
    const device = createTestAuthenticator('app.test', 'https://app.test');
    return {
      async register(user: TestPerson) {
        const { challenge } = (await post('/passkeys/register/options', { currentPassword: PASSWORD }, user)).data;
        return post('/passkeys/register/verify', { challenge, response: device.register(challenge) }, user);
      },
      async signIn() {
        const { challenge } = (await api('GET /api/auth/passkeys/login/options')).data;
        return post('/passkeys/login/verify', { challenge, response: device.signIn(challenge) });
      },
    };
  }

  /** Returns the hand-off code of a browser sign-in, if it succeeds. */
  async function browserSignIn(sub: string): Promise<string | undefined> {
    const { code, state } = await provider.authorize((await api('GET /api/auth/apple/url')).data.url, { sub });
    return /"handoffCode":"([\w-]+)"/.exec((await post('/apple/callback', { code, state })).data)?.[1];
  }

  const links = ({ id }: TestPerson) => db.list('SELECT provider_subject AS sub FROM user_auth_providers WHERE user_id = ?', id);

  test("it removes passkeys, hand-offs and foreign provider links, and keeps the owner's link and other users' credentials", async () => {
    const [user, bystander] = [await victim(), await victim()];
    const [stolen, kept] = [passkey(), passkey()];
    await stolen.register(user);
    await kept.register(bystander);
    await withApple('bystander', undefined, bystander);
    await withApple('owner', user.email, user);
    await withApple('other address', user.thief, user);
    await withApple('no address', undefined, user);
    // This link claims the owner's address later, without the provider vouching for it.
    await withApple('changed address', user.thief, user);
    await withApple('changed address', user.email, undefined, false);
    const code = await browserSignIn('no address');
    expect(await links(user)).toHaveLength(4);

    expect((await resetPassword(user.email)).status).toBe(200);
    expect((await stolen.signIn()).error?.code).toBe('PASSKEY_NOT_RECOGNIZED');
    expect(await post('/oauth-handoff/exchange', { code })).toMatchObject({ status: 401, error: { code: 'INVALID_OAUTH_HANDOFF' } });
    expect(await links(user)).toEqual([{ sub: 'owner' }]);
    expect((await kept.signIn()).status).toBe(200);
    expect(await links(bystander)).toHaveLength(1);
  });

  type Attack = (user: TestPerson, key: ReturnType<typeof passkey>) => Promise<unknown>;
  test.each<[string, string, Attack]>([
    ['passkey registration', 'createPasskeyCredential', (user) => passkey().register(user)],
    ['passkey sign-in', 'createAuthSession', (_, key) => key.signIn()],
    ['provider link', 'linkAuthProviderIdentity', (user) => withApple(`new ${user.id}`, undefined, user)],
    ['provider link refresh', 'upsertAuthProviderIdentity', (user) => withApple(user.id)],
    ['provider sign-in', 'createAuthSession', (user) => withApple(user.id)],
    ['browser provider sign-in', 'createAuthSession', (user) => browserSignIn(user.id)],
  ])('a %s in flight leaves nothing behind', async (_, step, attack) => {
    const user = await victim();
    const key = passkey();
    await key.register(user);
    await withApple(user.id, undefined, user);
    raceWith(step, () => resetPassword(user.email));
    await attack(user, key);
    expect(await Promise.all([db.listAuthSessions(user.id), db.listPasskeyCredentials(user.id), links(user)])).toEqual([[], [], []]);
  });

  test('a link by e-mail in flight fails once the address has left the account', async () => {
    const user = await victim();
    raceWith('linkAuthProviderIdentity', () => db.markContactVerified(user.id, 'email', `new.${user.email}`));
    expect((await withApple(user.id, user.email)).status).toBe(401);
    expect(await links(user)).toEqual([]);
  });
});

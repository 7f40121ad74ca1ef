/*
 * Tests registration through the API of one test app, for both the short form and the full one,
 * with and without an identity handed over by a provider. The tests share a database, so handles,
 * addresses and phone numbers used in one remain taken in the next. Parallel requests check that
 * uniqueness holds when several registrations pass the early lookups together.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { generateOAuthHandoffCode, hashOAuthHandoffCode } from '../../../server/data/providers.ts';
import { newId } from '../../../server/ids.ts';
import { createTestApp } from '../../testing/api.ts';

const person = { birthDate: '1998-04-02', gender: 'Female' };
/**
 * Has a handle and password but no name, which is what sends it to the short form.
 */
const native = { ...person, username: '@Ada_Obi', password: 'long enough', confirmPassword: 'long enough' };
/**
 * The name selects the full form, and leaving the password out is allowed there.
 */
const full = { ...person, name: 'Ngozi Ada Obi', username: 'ngozi_o' };

// The birth dates at the age limit depend on today's date.
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2030, 5, 15, 12) }));
afterAll(() => void vi.useRealTimers());

describe('registration', () => {
  const { api, db, person: makePerson } = createTestApp({ VITE_PLACEHOLDER_EMAIL_DOMAIN: 'phone.kelumi.test' });
  const register = (body: unknown) => api('POST /api/auth/register', { body });

  test('a handle and password create an account in onboarding', async () => {
    const { status, data } = await register(native);
    expect(status).toBe(201);
    expect(data.onboarding).toEqual({ status: 'in_progress', step: 'mood' });
    expect(data.user).toMatchObject({ username: 'ada_obi', name: 'ada_obi', gender: 'female', onboardingStep: 'mood', hasEmail: false });
    expect((await api('GET /api/auth/me', { token: data.token })).data.user.id).toBe(data.user.id);
    // Creating a user must also create an empty wallet.
    expect(await db.first('SELECT balance_kobo FROM wallets WHERE user_id = ?', data.user.id)).toEqual({ balance_kobo: 0 });
  });

  test('the full form takes everything at once and needs no password', async () => {
    // The untidy input is deliberate: the address has spaces and capitals, and the phone number's
    // 00 prefix and separators must turn into +2348035550101.
    const { status, data } = await register({
      ...full,
      email: ' Ngozi@Mail.test ',
      phone_number: '00234 803-555-0101',
      callName: 'Zizi',
      avatarUrl: 'https://pictures.test/a.png',
      futureDirection: ['I want to earn from my content'],
      interests: ['Something else', 'Music'],
    });
    expect(status).toBe(201);
    expect(data.user).toMatchObject({
      username: 'ngozi_o',
      callName: 'Zizi',
      avatar: 'https://pictures.test/a.png',
      email: 'ngozi@mail.test',
      emailVerified: false,
      phoneNumber: '+2348035550101',
      role: 'creator',
      bio: 'A music legend has arrived',
      onboardingStatus: null,
    });
    // The last name is everything after the first word, so 'Ngozi Ada Obi' gives 'Ada Obi'.
    expect(await db.findUserById(data.user.id)).toMatchObject({ password_hash: null, last_name: 'Ada Obi' });
    // An account without a password must not be opened by typing the word null, which would match
    // if the missing hash were ever turned into text.
    expect((await api('POST /api/auth/login', { body: { identifier: 'ngozi_o', password: 'null' } })).error?.code).toBe(
      'INVALID_CREDENTIALS',
    );
  });

  test('a typed handle is cleaned, which differs between the two forms', async () => {
    // The short form drops the dot, while the full form replaces it with an underscore.
    expect((await register({ ...native, username: '@Some.User' })).data.user.username).toBe('someuser');
    expect((await register({ ...full, username: '@Some.User' })).data.user.username).toBe('some_user');
  });

  test('someone who has not typed a handle gets a free one', async () => {
    const body = { ...person, name: 'Kemi Ade', callName: 'Kemi' };
    // The same body is sent twice: the first takes kemi, so the second must get a number appended.
    expect((await register(body)).data.user.username).toBe('kemi');
    expect((await register(body)).data.user.username).toMatch(/^kemi_\d+$/);
  });

  test.each([
    ['AGE_REQUIREMENT_NOT_MET', { ...native, birthDate: '2012-06-16' }],
    ['GENDER_REQUIRED', { ...native, gender: 'other' }],
    ['VALIDATION_FAILED', { ...native, username: '@a.d' }],
    ['VALIDATION_FAILED', { ...native, username: 'k3lumi' }],
    ['WEAK_PASSWORD', { ...native, password: 'x'.repeat(129) }],
    ['PASSWORD_MISMATCH', { ...native, confirmPassword: 'long enougH' }],
    ['VALIDATION_FAILED', { ...full, name: ' ' }],
    ['VALIDATION_FAILED', { ...full, username: 'n' }],
    ['VALIDATION_FAILED', { ...full, name: 'Kelumi Support' }],
    ['VALIDATION_FAILED', { ...full, username: 'long_bio', bio: 'b'.repeat(2001) }],
    ['VALIDATION_FAILED', { ...full, username: 'no_mail', email: 'me@phone.kelumi.test' }],
    ['VALIDATION_FAILED', { ...full, username: 'no_mail', email: 'me@nowhere' }],
    ['INVALID_OAUTH_REGISTRATION', { ...full, username: 'no_code', providerRegistrationCode: 'never made' }],
  ])('returns %s for %o', async (code, body) => {
    expect((await register(body)).error?.code).toBe(code);
  });

  test('an eighteenth birthday today is old enough', async () => {
    expect((await register({ ...native, username: 'just_of_age', birthDate: '2012-06-15' })).status).toBe(201);
  });

  // The last function supplies what must differ between requests. In the phone case each gets its
  // own handle, so the number is the one thing they collide on.
  test.each([
    ['USERNAME_TAKEN', { ...native, username: 'racer' }, () => ({})],
    ['PHONE_TAKEN', { ...full, phoneNumber: '+2348035550199' }, (n: number) => ({ username: `phone_${n}` })],
  ])('of fifty parallel registrations one succeeds and the others get %s', async (code, body, own) => {
    const responses = await Promise.all(Array.from({ length: 50 }, (_, n) => register({ ...body, ...own(n) })));
    // The default sort compares as text, and digits come before letters, so the single 201 ends up
    // first.
    const outcomes = responses.map((response) => response.error?.code ?? response.status).sort();
    expect(outcomes).toEqual([201, ...Array(49).fill(code)]);
  });

  describe('with an identity from a provider', () => {
    // Stores the hash alone and returns the plain code, which is the form a client would send.
    const handOff = async (providerSubject: string) => {
      const code = generateOAuthHandoffCode();
      await db.createOAuthRegistrationHandoff({
        id: newId('oauth_reg'),
        codeHash: await hashOAuthHandoffCode(code),
        provider: 'google',
        providerSubject,
        providerEmail: `${providerSubject}@mail.test`,
        emailVerified: true,
        isPrivateRelay: false,
        avatarUrl: 'https://pictures.test/a.png',
        expiresAt: Date.now() + 60_000,
      });
      return code;
    };

    test('the code links the identity once, and an earlier validation error leaves it usable', async () => {
      const providerRegistrationCode = await handOff('g1');
      await makePerson('taken_name');
      // The handle is refused before the code is consumed, so the same code still works below.
      expect((await register({ ...full, username: 'taken_name', providerRegistrationCode })).error?.code).toBe('USERNAME_TAKEN');

      const responses = await Promise.all(
        [1, 2].map((n) => register({ ...full, username: `goog_${n}`, email: '', providerRegistrationCode })),
      );
      const made = responses.find((response) => response.status === 201);
      // No address was typed, so the one from the provider is used.
      expect(made?.data.user).toMatchObject({ email: 'g1@mail.test', avatar: 'https://pictures.test/a.png' });
      expect((await db.findAuthProviderIdentity('google', 'g1'))?.user_id).toBe(made?.data.user.id);
      // The loser's error depends on timing: EMAIL_TAKEN if the winner's account already exists
      // when the address is checked, otherwise the code turns out to be used up.
      expect(['INVALID_OAUTH_REGISTRATION', 'EMAIL_TAKEN']).toContain(responses.find((response) => response !== made)?.error?.code);
    });

    test('an already linked identity is told to sign in, and the code is consumed', async () => {
      const code = await handOff('g2');
      const { id: userId } = await makePerson('linked');
      const identity = { provider: 'google', providerSubject: 'g2', emailVerified: true, isPrivateRelay: false } as const;
      await db.linkAuthProviderIdentity({ ...identity, id: newId('idp'), userId });
      const body = { ...full, username: 'second_account', providerRegistrationCode: code };
      expect((await register(body)).error).toMatchObject({
        code: 'ACCOUNT_ALREADY_REGISTERED',
        message: 'This Google account is already registered on Kelumi. Please sign in instead.',
      });
      // The first attempt consumed the code before it found the existing link, so repeating it
      // fails on the code itself.
      expect((await register(body)).error?.code).toBe('INVALID_OAUTH_REGISTRATION');
    });
  });
});

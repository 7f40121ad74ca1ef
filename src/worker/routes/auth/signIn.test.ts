import { describe, expect, test } from 'vitest';
import { sha256Hex } from '../../../server/crypto.ts';
import { hashPassword } from '../../passwords.ts';
import { createTestApp } from '../../testing/api.ts';

describe('signing in', () => {
  const { api, db, person } = createTestApp({ LEGACY_PASSWORD_PREFIX: 'old_prefix_v1_' });
  const login = (body: unknown) => api('POST /api/auth/login', { body });

  test('login works by handle, e-mail, phone number or id', async () => {
    const password_hash = await hashPassword('right one');
    const { id } = await person('ada', { email: 'ada@mail.test', phone_number: '+2348035550101', password_hash });
    for (const name of ['@Adá', 'A da ', ' ADA@mail.test', '00234 (803) 555-0101', id]) {
      const { data } = await login({ identifier: name, password: 'right one' });
      expect([name, data.user.id]).toEqual([name, id]);
      expect((await api('GET /api/auth/me', { token: data.token })).data.authenticated).toBe(true);
    }
    const rejected = [
      { username: 'ada', password: 'wrong one' },
      { email: 'nobody@mail.test', password: 'right one' },
    ];
    for (const body of rejected) expect((await login(body)).error?.code).toBe('INVALID_CREDENTIALS');
    expect((await login({ phone: ' ', password: 'right one' })).error?.code).toBe('VALIDATION_FAILED');
    expect((await login('{')).error?.code).toBe('BAD_REQUEST');
  });

  test('a client has 20 wrong passwords an hour for each account, and stops nobody else', async () => {
    const { id } = await person('owner', { email: 'owner@mail.test', password_hash: await hashPassword('right one') });
    const attempt = (identifier: string, password: string, client = 'stranger') =>
      api('POST /api/auth/login', { client, body: { identifier, password } });
    expect((await attempt('owner', 'right one')).status).toBe(200);
    // An unknown name has the same limit, so that it does not reveal who has an account.
    for (const spellings of [
      ['@Ọw ner', id],
      ['nobody', '@No body'],
      ['+234 803 555 0101', '002348035550101'],
    ]) {
      const guesses = await Promise.all(Array.from({ length: 30 }, (_, n) => attempt(spellings[n % 2] ?? '', `guess ${n}`)));
      expect(guesses.map(({ status }) => status).sort()).toEqual([...Array(20).fill(401), ...Array(10).fill(429)]);
    }
    expect((await attempt('owner', 'right one')).error?.code).toBe('TOO_MANY_GUESSES');
    // Nor does it reveal whose address this is.
    expect((await attempt('owner@mail.test', 'guess')).status).toBe(401);
    const { token } = (await attempt('owner', 'right one', 'home')).data;
    const change = { currentPassword: 'right one', newPassword: 'new secret' };
    expect((await api('PUT /api/auth/password', { token, client: 'stranger', body: change })).status).toBe(429);
    expect((await api('PUT /api/auth/password', { token, client: 'home', body: change })).status).toBe(200);
    // After a reset, the owner may sign in on the device that was refused.
    expect((await attempt('owner', 'new secret')).status).toBe(200);
    expect((await attempt('nobody', 'guess')).status).toBe(429);
    await db.change('UPDATE code_guesses SET created_at = created_at - 3600000');
    expect((await attempt('nobody', 'guess')).status).toBe(401);
  });

  test('a legacy password hash works only with the configured prefix', async () => {
    await person('elder', { password_hash: await sha256Hex('old_prefix_v1_secret') });
    await person('stranger', { password_hash: await sha256Hex('secret') });
    expect((await login({ username: 'elder', password: 'secret' })).status).toBe(200);
    expect((await login({ username: 'stranger', password: 'secret' })).status).toBe(401);
  });

  test('/me reports a guest as unauthenticated, also after logout', async () => {
    const { token } = await person('eve');
    expect((await api('GET /api/auth/me')).data).toEqual({ authenticated: false, user: null });
    expect((await api('POST /api/auth/logout', { token })).data).toEqual({ success: true, message: 'Logged out successfully.' });
    expect((await api('GET /api/auth/me/', { token })).data.authenticated).toBe(false);
    expect((await api('POST /api/auth/logout', { token })).status).toBe(200);
  });

  test('onboarding can be completed and reopened', async () => {
    const { token } = await person('newcomer');
    const report = (step: string) => api('PUT /api/auth/onboarding', { token, body: { step } });
    expect((await report('Mood')).error?.code).toBe('VALIDATION_FAILED');
    expect((await report(' interests ')).data.user).toMatchObject({ onboardingStatus: 'in_progress', onboardingStep: 'interests' });
    expect((await report('completed')).data.user.onboardingCompletedAt).toBeGreaterThan(0);
    expect((await report('name')).data.user.onboardingCompletedAt).toBeNull();
  });

  test('production without a signing secret returns 503', async () => {
    const { api: bare } = createTestApp({ JWT_SECRET: ' ', ENVIRONMENT: 'production' });
    const { status, error } = await bare('POST /api/auth/logout');
    expect([status, error?.code]).toEqual([503, 'SERVER_MISCONFIGURED']);
  });
});

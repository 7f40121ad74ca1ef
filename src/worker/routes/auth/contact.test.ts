/*
 * Tests changes of e-mail, phone and password through the /contact and /password routes. Results
 * are checked both in the responses and in the stored user row, since a refused request must leave
 * the row as it was. The tests share one app and database, so numbers and addresses claimed
 * earlier stay taken. The password tests also check which sessions survive a change.
 */
import { describe, expect, test } from 'vitest';
import { hashPassword, verifyPassword } from '../../passwords.ts';
import { createTestApp } from '../../testing/api.ts';

describe('contact and password changes', () => {
  const { api, db, person } = createTestApp();

  // Compares with the stored hash directly, so it needs no login and creates no session.
  const hasPassword = async (id: string, password: string) => verifyPassword(password, (await db.findUserById(id))?.password_hash, {});

  test('a changed address becomes unverified, and an unchanged one stays verified', async () => {
    const { id, token } = await person('ada', { email: 'ada@mail.test', email_verified: 1 });
    const change = (body: object) => api('POST /api/auth/contact', { token, body });
    // Differs from the stored address in case only, which does not count as a change. The phone
    // number is stored without its spaces.
    expect((await change({ email: 'ADA@mail.test', phone: '+234 803 555 0101' })).data.user).toMatchObject({
      emailVerified: true,
      phoneNumber: '+2348035550101',
    });
    // An empty phone means "leave it alone", not "remove it".
    expect((await change({ email: 'new@mail.test', phone: '' })).data.user).toMatchObject({ emailVerified: false, hasPhone: true });
    expect((await change({ email: 'new@mail' })).error?.message).toBe('Please enter a valid email address.');
    expect((await change({ phone: '0803' })).error?.message).toBe('Please enter a valid phone number.');

    await person('owner', { email: 'owned@mail.test', email_verified: 1 });
    const { token: other } = await person('obi');
    // The password is valid, but the address is taken. The request must fail as a whole, and the
    // null hash below shows that no part of it was stored.
    const response = await api('PUT /api/auth/contact', { token: other, body: { email: 'owned@mail.test', password: 'never stored' } });
    expect(response.error?.code).toBe('EMAIL_TAKEN');
    // The number has belonged to ada since the first change above, though she never proved it with
    // a code.
    expect((await api('PUT /api/auth/contact', { token: other, body: { phoneNumber: '+2348035550101' } })).error?.code).toBe('PHONE_TAKEN');
    expect((await db.findUserByUsername('obi'))?.password_hash).toBeNull();
    // The two invalid requests above changed nothing.
    expect((await db.findUserById(id))?.email).toBe('new@mail.test');
  });

  test.each([
    ['POST /api/auth/password', 'newPassword'],
    ['PUT /api/auth/contact', 'password'],
  ])('%s changes the password only with the current one, and ends the other sessions', async (line, field) => {
    const { id, token } = await person(`user_${field.toLowerCase()}`, { password_hash: await hashPassword('old secret') });
    await db.change('UPDATE users SET created_at = created_at - 3600000 WHERE id = ?', id);
    // An undefined currentPassword is left out of the JSON body, so the loop below covers a
    // missing, an empty and a wrong one.
    const change = (currentPassword?: string) => api(line, { token, body: { [field]: 'new secret', currentPassword } });
    const login = async (password: string) => api('POST /api/auth/login', { body: { identifier: id, password } });
    const { token: elsewhere } = (await login('old secret')).data;
    for (const wrong of [undefined, '', 'guess']) {
      const { status, error } = await change(wrong);
      expect([status, error?.code]).toEqual([403, 'INVALID_CURRENT_PASSWORD']);
    }
    expect(await hasPassword(id, 'old secret')).toBe(true);
    expect((await change('old secret')).status).toBe(200);
    expect(await hasPassword(id, 'new secret')).toBe(true);
    const isSignedIn = async (session: string) => (await api('GET /api/auth/me', { token: session })).data.authenticated;
    // The session that made the change goes on; the one from the second login has ended.
    expect([await isSignedIn(token), await isSignedIn(elsewhere)]).toEqual([true, false]);
  });

  test('an account without a password sets one without a current one, but a wrong one is rejected', async () => {
    const { id, token } = await person('passwordless');
    const body = { newPassword: 'new secret' };
    // Leaving the field out is fine without a stored password, but a value that is given must be
    // right.
    expect((await api('PUT /api/auth/password', { token, body: { ...body, currentPassword: 'guess' } })).status).toBe(403);
    expect((await api('PUT /api/auth/password', { token, body })).data.updated).toBe(true);
    expect(await hasPassword(id, 'new secret')).toBe(true);
  });

  test('the minimum length is eight on /password and six on /contact', async () => {
    const { token } = await person('short');
    // "sixsix" has six characters: too short here, yet accepted by /contact below, where "five5"
    // with five fails.
    expect((await api('PUT /api/auth/password', { token, body: { newPassword: 'sixsix' } })).status).toBe(422);
    expect((await api('PUT /api/auth/contact', { token, body: { password: 'five5' } })).status).toBe(422);
    expect((await api('PUT /api/auth/contact', { token, body: { password: 'sixsix' } })).status).toBe(200);
  });
});

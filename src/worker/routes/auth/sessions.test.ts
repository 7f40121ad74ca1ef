import { describe, expect, test, vi } from 'vitest';
import { signJwt } from '../../../server/crypto.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { createTestApp } from '../../testing/api.ts';

describe('sessions', () => {
  const { api, person, db, env } = createTestApp();
  const secret = resolveJwtSecret(env);

  test('a user lists live sessions and revokes one or all of them', async () => {
    const ada = await person('ada');
    const user = { ...ada, account_type: 'personal' };
    const other = await issueAuthSession(db, user, secret, new Request('http://app.test', { headers: { 'User-Agent': 'Phone' } }));
    const { sessions } = (await api('GET /api/auth/sessions/', ada)).data;
    expect(sessions).toHaveLength(2);
    const [mine, phone] = [
      sessions.find((s: { current: boolean }) => s.current),
      sessions.find((s: { userAgent: string }) => s.userAgent === 'Phone'),
    ];

    const obi = await person('obi');
    expect((await api(`DELETE /api/auth/sessions/${phone.id}`, obi)).error?.code).toBe('SESSION_NOT_FOUND');
    for (const own of [mine.id, '']) expect((await api(`DELETE /api/auth/sessions/${own}`, ada)).error?.code).toBe('CURRENT_SESSION');
    expect((await api(`DELETE /api/auth/sessions/${phone.id}`, ada)).data).toEqual({ revoked: true });
    expect((await api('GET /api/auth/sessions', { token: other })).status).toBe(401);

    await api('POST /api/auth/sessions/revoke-all', ada);
    expect((await api('GET /api/auth/sessions', ada)).status).toBe(401);
  });

  test('the signing key is not imported again for each request', async () => {
    const user = await person('frequent');
    const importKey = vi.spyOn(crypto.subtle, 'importKey');
    expect((await api('GET /api/auth/sessions', user)).status).toBe(200);
    expect(importKey).not.toHaveBeenCalled();
    importKey.mockRestore();
  });

  test('only a valid token for a live session of the same user authenticates', async () => {
    const { id, token } = await person('eve');
    const [{ id: jti } = { id: '' }] = await db.listAuthSessions(id);
    const now = Math.floor(Date.now() / 1000);
    const claims = { sub: id, username: 'eve', jti, exp: now + 60 };
    const status = async (header: string) => (await api('GET /api/auth/sessions', { headers: { Authorization: header } })).status;

    expect(await status(`Bearer   ${await signJwt(claims, secret)}`)).toBe(200);
    const rejected = [
      `bearer ${token}`,
      `Bearer ${token}.x`,
      `Bearer ${await signJwt(claims, 'another secret')}`,
      `Bearer ${await signJwt({ ...claims, exp: now - 2 }, secret)}`,
      `Bearer ${await signJwt({ ...claims, sub: 'usr_other' }, secret)}`,
      `Bearer ${await signJwt({ ...claims, jti: undefined, typ: 'kelumi_message_realtime' }, secret)}`,
    ];
    for (const header of rejected) expect([header, await status(header)]).toEqual([header, 401]);
    await db.change('UPDATE auth_sessions SET expires_at = ? WHERE id = ?', Date.now(), jti);
    expect(await status(`Bearer ${token}`)).toBe(401);
  });
});

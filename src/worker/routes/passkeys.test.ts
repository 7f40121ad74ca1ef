import { isoBase64URL, isoCBOR } from '@simplewebauthn/server/helpers';
import { describe, expect, test } from 'vitest';
import { createTestApp, type TestPerson } from '../testing/api.ts';
import { createTestAuthenticator } from '../testing/authenticator.ts';

const AT = '/api/auth/passkeys';

describe('passkeys', () => {
  const { api, person, db } = createTestApp({ ENVIRONMENT: 'production' });
  const device = () => createTestAuthenticator('app.test', 'https://app.test');
  type Device = ReturnType<typeof device>;

  const challengeFor = async (path: string, user?: TestPerson): Promise<string> => (await api(`GET ${AT}${path}`, user)).data.challenge;
  async function register(user: TestPerson, authenticator: Device) {
    const challenge = await challengeFor('/register/options', user);
    return api(`POST ${AT}/register/verify`, { token: user.token, body: { challenge, response: authenticator.register(challenge) } });
  }
  async function signIn(authenticator: Device, name = '') {
    const challenge = await challengeFor(`/login/options?username=${name}`);
    return api(`POST ${AT}/login/verify`, { body: { challenge, response: authenticator.signIn(challenge) } });
  }

  test('a user registers a passkey, signs in with it and removes it', async () => {
    const ada = await person('ada');
    const phone = device();
    expect((await register(ada, phone)).data).toEqual({ registered: true });
    const options = (await api(`GET ${AT}/register/options`, ada)).data;
    expect(options).toMatchObject({ rp: { id: 'app.test', name: 'Kelumi' }, attestation: 'none', user: { name: 'ada' } });
    expect(options.excludeCredentials).toHaveLength(1);

    for (const name of ['', '%20@Ada', 'nobody']) {
      const { data } = await signIn(phone, name);
      expect(data).toMatchObject({ passkey: true, user: { id: ada.id } });
      expect((await api('GET /api/auth/sessions', data)).status).toBe(200);
    }
    const [passkey] = (await api(`GET ${AT}/list`, ada)).data.passkeys;
    expect(passkey).toMatchObject({ transports: ['internal'], lastUsedAt: expect.any(Number) });

    const obi = await person('obi');
    expect((await api(`DELETE ${AT}/${passkey.id}`, obi)).error?.code).toBe('PASSKEY_NOT_FOUND');
    expect((await api(`DELETE ${AT}/${passkey.id}`, ada)).data).toEqual({ deleted: true });
    expect((await signIn(phone)).error?.code).toBe('PASSKEY_NOT_RECOGNIZED');
  });

  test('certificates in an attestation are ignored, so that none can make the server fetch a URL', async () => {
    const sade = await person('sade');
    const phone = device();
    const challenge = await challengeFor('/register/options', sade);
    const credential = phone.register(challenge);
    const sent = credential.response as { attestationObject: string };
    const attestation = isoCBOR.decodeFirst<Map<string, Parameters<typeof isoCBOR.encode>[0]>>(
      isoBase64URL.toBuffer(sent.attestationObject),
    );
    attestation.set('fmt', 'android-key').set('attStmt', new Map([['x5c', [new Uint8Array(32)]]]));
    sent.attestationObject = isoBase64URL.fromBuffer(isoCBOR.encode(attestation));
    const { data } = await api(`POST ${AT}/register/verify`, { token: sade.token, body: { challenge, response: credential } });
    expect(data).toEqual({ registered: true });
    expect((await signIn(phone)).data.user.id).toBe(sade.id);
  });

  test('a challenge works once, before it expires, and only for its user', async () => {
    const [eve, kemi] = [await person('eve'), await person('kemi')];
    const [evesKey, kemisKey] = [device(), device()];
    await register(eve, evesKey);
    const challenge = await challengeFor('/register/options', eve);
    const body = { challenge, response: kemisKey.register(challenge) };
    for (const { token } of [kemi, eve])
      expect((await api(`POST ${AT}/register/verify`, { token, body })).error?.code).toBe('PASSKEY_CHALLENGE_INVALID');
    await register(kemi, kemisKey);

    expect((await signIn(evesKey, 'kemi')).error?.code).toBe('PASSKEY_NOT_RECOGNIZED');
    const shared = await challengeFor('/login/options');
    const requests = Array.from({ length: 5 }, () => ({ body: { challenge: shared, response: kemisKey.signIn(shared) } }));
    const codes = await Promise.all(requests.map(async (request) => (await api(`POST ${AT}/login/verify`, request)).error?.code));
    expect(codes.toSorted()).toEqual([...Array(4).fill('PASSKEY_CHALLENGE_INVALID'), undefined]);

    const late = await challengeFor('/login/options');
    await db.change('UPDATE passkey_challenges SET expires_at = ? WHERE challenge = ?', Date.now(), late);
    const request = { body: { challenge: late, response: kemisKey.signIn(late) } };
    expect((await api(`POST ${AT}/login/verify`, request)).error?.code).toBe('PASSKEY_CHALLENGE_INVALID');
  });

  test('each new challenge deletes a bounded number of expired ones, and no live one', async () => {
    const app = createTestApp();
    const issue = () => app.api(`GET ${AT}/login/options`);
    const count = () => app.db.first('SELECT SUM(expires_at = 1) AS expired, SUM(expires_at > 1) AS live FROM passkey_challenges');
    for (let index = 0; index < 30; index++) await issue();
    await app.db.change('UPDATE passkey_challenges SET expires_at = 1');
    await issue();
    expect(await count()).toEqual({ expired: 10, live: 1 });
    await issue();
    expect(await count()).toEqual({ expired: 0, live: 2 });
  });

  test('a response from another origin or another key is rejected', async () => {
    const zuri = await person('zuri');
    const foreign = createTestAuthenticator('app.test', 'https://evil.test');
    expect(await register(zuri, foreign)).toMatchObject({ status: 400, error: { code: 'PASSKEY_VERIFICATION_FAILED' } });
    const own = device();
    await register(zuri, own);
    const challenge = await challengeFor('/login/options');
    const thief = device();
    thief.register(challenge);
    const { id, rawId } = own.signIn(challenge);
    const rejected = await api(`POST ${AT}/login/verify`, { body: { challenge, response: { ...thief.signIn(challenge), id, rawId } } });
    expect(rejected).toMatchObject({ status: 401, error: { message: 'Kelumi could not verify this passkey.' } });
  });

  test('the request origin is accepted, except in production', async () => {
    for (const [ENVIRONMENT, status] of [
      ['development', 200],
      ['production', 400],
    ] as const) {
      const app = createTestApp({ ENVIRONMENT });
      const dev = await app.person('dev');
      const { challenge } = (await app.api(`GET ${AT}/register/options`, dev)).data;
      const response = createTestAuthenticator('app.test', 'http://app.test').register(challenge);
      expect((await app.api(`POST ${AT}/register/verify`, { token: dev.token, body: { challenge, response } })).status).toBe(status);
    }
    const unset = createTestApp({ ENVIRONMENT: 'production', JWT_SECRET: '' });
    expect((await unset.api(`GET ${AT}/nowhere`)).error?.code).toBe('SERVER_MISCONFIGURED');
  });
});

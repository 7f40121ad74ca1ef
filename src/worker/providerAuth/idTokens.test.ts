import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { startTestProvider } from '../testing/identityProvider.ts';
import { verifyAppleCredential } from './apple.ts';
import { verifyGoogleCredential } from './google.ts';

type Provider = Awaited<ReturnType<typeof startTestProvider>>;

describe('provider ID tokens', () => {
  let provider: Provider;
  beforeAll(async () => {
    provider = await startTestProvider();
  });
  afterAll(() => provider.stop());

  const google = (idToken: string, expectedNonce?: string) => verifyGoogleCredential({ idToken, expectedNonce }, provider.settings);
  const now = () => Math.floor(Date.now() / 1000);

  test('accepts only a signed, unexpired, complete token issued for this app', async () => {
    const email = 'ada@mail.test';
    const accepted = [
      { email },
      { email, aud: ['another', 'kelumi-web'] },
      { email, exp: now() - 20, iat: now() - 600 },
      { email, iat: now() + 290 },
      { email, email_verified: ' TRUE' },
    ];
    for (const claims of accepted) expect((await google(await provider.idToken(claims))).email).toBe(email);

    const other = await startTestProvider();
    const good = await provider.idToken({ email });
    const [head, payload, signature] = good.split('.');
    const segment = (value: object) => btoa(JSON.stringify(value)).replaceAll('=', '');
    const rejected: [token: string, message: string][] = [
      [`${good}.x`, 'Malformed provider identity token.'],
      ['a.b.c', 'Invalid provider identity token encoding.'],
      [`${segment({ alg: 'HS256', kid: 'key-1' })}.${payload}.${signature}`, 'Unsupported provider token signature algorithm.'],
      [await provider.idToken({ email }, { kid: 'key-2' }), 'Provider token signing key could not be verified.'],
      [await other.idToken({ email, iss: provider.issuer }), 'Provider identity token signature verification failed.'],
      [`${head}.${segment({ sub: 'subject-2' })}.${signature}`, 'Provider identity token signature verification failed.'],
      [await provider.idToken({ email, iss: 'https://evil.test' }), 'Provider identity token issuer is invalid.'],
      [await provider.idToken({ email, aud: 'another' }), 'Provider identity token audience does not match Kelumi configuration.'],
      [await provider.idToken({ email, exp: now() - 31, iat: now() - 600 }), 'Provider identity token has expired.'],
      [await provider.idToken({ email, iat: now() + 310 }), 'Provider identity token issue timestamp is invalid.'],
      [await provider.idToken({ email, sub: ' ' }), 'Provider identity token is missing subject identifier.'],
      [await provider.idToken({ email, azp: 'another' }), 'Google token authorized party (azp) does not match Kelumi configuration.'],
      [await provider.idToken({ email, email_verified: 'false' }), 'Google identity token must include a verified email address.'],
      [await provider.idToken({}), 'Google identity token must include a verified email address.'],
    ];
    for (const [token, message] of rejected) await expect(google(token), message).rejects.toThrow(message);
    await expect(google(good, 'expected')).rejects.toThrow('Google identity token nonce mismatch.');
    expect(provider.seen.keyReads).toBe(1);
    await other.stop();
  });

  test('derives the name from whichever claims are present', async () => {
    const named = await google(await provider.idToken({ email: 'a@mail.test', name: 'Ada Obi  Eze', picture: ' https://p.test/a ' }));
    expect(named).toMatchObject({ displayName: 'Ada Obi  Eze', firstName: 'Ada', lastName: 'Obi Eze', avatarUrl: 'https://p.test/a' });

    const apple = async (claims: object, user?: unknown) =>
      verifyAppleCredential({ idToken: await provider.idToken({ email_verified: undefined, ...claims }), user }, provider.settings);
    expect(await apple({ email: 'x@privaterelay.appleid.com' }, { name: { firstName: 'Ngozi', lastName: 'x'.repeat(500) } })).toMatchObject(
      {
        emailVerified: true,
        isPrivateRelay: true,
        firstName: 'Ngozi',
        lastName: 'x'.repeat(80),
      },
    );
    expect(await apple({ email: 'nobody' })).toMatchObject({ email: null, emailVerified: false, displayName: null });
  });

  test('rejects an Apple token whose nonce belongs to another sign-in', async () => {
    const verify = async (claims: object) =>
      verifyAppleCredential({ idToken: await provider.idToken(claims), expectedNonce: 'mine' }, provider.settings);
    for (const claims of [{ nonce: 'mine' }, {}, { nonce_supported: false }]) expect((await verify(claims)).subject).toBe('subject-1');
    for (const claims of [{ nonce: 'other' }, { nonce: 'other', nonce_supported: false }, { nonce_supported: true }])
      await expect(verify(claims)).rejects.toThrow('Apple identity token nonce mismatch.');
  });

  test('reports an unconfigured, unreachable or slow provider with its own error code', async () => {
    const credential = { code: 'code' };
    await expect(verifyGoogleCredential(credential, {})).rejects.toMatchObject({ status: 503, code: 'PROVIDER_NOT_CONFIGURED' });
    const limit = vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => AbortSignal.abort());
    for (const verify of [verifyGoogleCredential, verifyAppleCredential])
      await expect(verify(credential, provider.settings)).rejects.toMatchObject({ status: 502, code: 'PROVIDER_UNAVAILABLE' });
    expect(limit).toHaveBeenCalledWith(10_000);
    limit.mockRestore();
    await expect(verifyGoogleCredential(credential, provider.settings)).rejects.toMatchObject({ code: 'EXPIRED_AUTHORIZATION_CODE' });
    const nowhere = { ...provider.settings, GOOGLE_TOKEN_URL: `${provider.issuer}/keys` };
    await expect(verifyGoogleCredential(credential, nowhere)).rejects.toMatchObject({ code: 'INVALID_AUTHORIZATION_CODE' });
  });
});

/*
 * Tests the URL rules for provider sign-in and the signed OAuth state that depends on them. The
 * first two tests call the origin checks directly with a fixed set of hostnames. The later ones
 * sign a state, move the clock or alter single claims, and verify it against the same settings.
 * Rejections are told apart by error code or message, so those texts are part of what is tested.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { signJwt } from '../../server/crypto.ts';
import type { Settings } from '../env.ts';
import { isAllowedOpenerOrigin, resolveAllowedGoogleRedirectUri, resolveAllowedOpenerOrigin } from './origins.ts';
import { computePkceCodeChallenge, type NewOAuthState, signOAuthState, verifyOAuthState } from './state.ts';

const env: Settings = { APP_HOSTNAME: 'app.test', API_HOSTNAME: 'api.test', PREVIEW_HOST_SUFFIX: 'preview.test' };
const CALLBACK = '/api/auth/google/callback';

test("a sign-in result is posted only to the app's own origins", () => {
  // Only the hostname is compared, after URL parsing, so port, path and letter case do not matter.
  // Plain http passes for local hosts alone, and another scheme fails even on localhost. The
  // preview suffix is matched with a dot in front, which is why both the bare `preview.test` and
  // `evilpreview.test` fail.
  const cases: [origin: string, allowed: boolean][] = [
    ['https://app.test:8443/path', true],
    ['https://API.test', true],
    ['http://app.test', false],
    ['http://localhost:3000', true],
    ['capacitor://localhost', false],
    ['https://one.preview.test', true],
    ['https://preview.test', false],
    ['https://evilpreview.test', false],
    ['https://app.test.evil.com', false],
    ['app.test', false],
  ];
  // Pairing the origin with the result makes a failed assertion show which case broke.
  for (const [origin, allowed] of cases) expect([origin, isAllowedOpenerOrigin(origin, env)]).toEqual([origin, allowed]);
  // An unset suffix must not turn every host that ends in a dot into a preview host.
  for (const suffix of [undefined, '', ' '])
    expect(isAllowedOpenerOrigin('https://evil.com.', { ...env, PREVIEW_HOST_SUFFIX: suffix })).toBe(false);
  // The path is dropped but the port is kept, because the result is a bare origin.
  expect(resolveAllowedOpenerOrigin('https://app.test:8443/path', env)).toBe('https://app.test:8443');
  expect(resolveAllowedOpenerOrigin('https://evil.com', env)).toBe('https://app.test');
});

test('Google redirect URIs must point to this deployment', () => {
  const resolve = (uri: string, origin = 'https://api.test', settings = env) => resolveAllowedGoogleRedirectUri(uri, origin, settings);
  // A blank request gets the default, which is built from `API_HOSTNAME` while
  // `GOOGLE_REDIRECT_URI` is unset.
  expect(resolve(' ')).toBe(`https://api.test${CALLBACK}`);
  expect(resolve('', '', { ...env, GOOGLE_REDIRECT_URI: 'https://set.test/back' })).toBe('https://set.test/back');
  // The first URI is in the fixed list. The other two pass by hostname and callback path, and a
  // query string does no harm because the whole `href` is allowed.
  for (const uri of [`https://app.test${CALLBACK}`, `http://127.0.0.1:5000${CALLBACK}`, `https://x.preview.test${CALLBACK}?a=1`])
    expect(resolve(uri)).toBe(uri);
  // The text as sent must equal the parsed `href`. Parsing lowercases `LOCALHOST` and drops http's
  // default port 80, so those two no longer match themselves. The last one has the wrong path.
  for (const uri of [
    `https://evil.com${CALLBACK}`,
    `http://LOCALHOST${CALLBACK}`,
    `http://localhost:80${CALLBACK}`,
    'http://localhost/else',
  ])
    expect(() => resolve(uri)).toThrow('Unauthorized OAuth redirect_uri parameter.');
  expect(() => resolve('callback')).toThrow('Malformed OAuth redirect_uri parameter.');
});

test('the PKCE code challenge matches the example in the standard', async () => {
  // A SHA-256 digest is 32 bytes, so the challenge is 43 base64url characters. This also pins the
  // alphabet and the absence of padding.
  expect(await computePkceCodeChallenge('dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk')).toBe('E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM');
});

describe('OAuth state', () => {
  // The next test reads the real clock, so a faked date must not leak into it.
  afterEach(() => void vi.useRealTimers());

  const claims: NewOAuthState = {
    provider: 'google',
    stateId: 'id',
    redirectUri: `https://app.test${CALLBACK}`,
    openerOrigin: 'https://app.test',
    nonce: 'n',
    intent: 'register',
  };
  const verify = (state: unknown, provider: 'google' | 'apple' = 'google') =>
    verifyOAuthState(state, provider, 'secret', 'https://api.test', env);

  test('round-trips and is valid for ten minutes', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: 1_700_000_000_000 });
    const state = await signOAuthState(claims, 'secret', env);
    // Exactly `exp` is still valid, because only a later second counts as expired.
    vi.setSystemTime(1_700_000_600_000);
    expect(await verify(state)).toMatchObject({ ...claims, exp: 1_700_000_600 });
    vi.setSystemTime(1_700_000_601_000);
    await expect(verify(state)).rejects.toMatchObject({ code: 'EXPIRED_OAUTH_STATE' });
    // This is 61 seconds before `iat`, one more than the tolerated clock skew of 60.
    vi.setSystemTime(1_699_999_939_000);
    await expect(verify(state)).rejects.toMatchObject({ code: 'EXPIRED_OAUTH_STATE' });
    await expect(signOAuthState({ ...claims, openerOrigin: 'https://evil.com' }, 'secret', env)).rejects.toMatchObject({
      code: 'INVALID_ORIGIN',
    });
  });

  test('rejects a missing, forged or mismatched state', async () => {
    const exp = Math.floor(Date.now() / 1000) + 60;
    // Signs claims directly, since `signOAuthState` would refuse or overwrite some of these
    // values. No `typ` is supplied by default, which verification accepts.
    const signed = (changes: object, secret = 'secret') => signJwt({ ...claims, exp, ...changes }, secret);
    expect((await verify(await signed({ provider: 'apple', stateId: undefined, intent: undefined }), 'apple')).intent).toBe('login');
    // Each row breaks one thing, so its message shows which check refused it. A `stateId` of one
    // space counts as missing because values are trimmed first.
    const rejected: [state: unknown, message: string][] = [
      [undefined, 'Missing authentication state parameter.'],
      ['a.b', 'Malformed authentication state parameter.'],
      [await signed({}, 'another secret'), 'Invalid authentication state signature.'],
      [await signed({ provider: 'apple' }), 'Authentication state provider mismatch.'],
      [await signed({ typ: 'kelumi_message_media' }), 'Authentication state provider mismatch.'],
      [await signed({ stateId: ' ' }), 'Authentication state is missing required security parameters.'],
      [await signed({ nonce: '' }), 'Authentication state is missing required security parameters.'],
      [await signed({ redirectUri: 'https://evil.com/' }), 'Unauthorized OAuth redirect_uri parameter.'],
      [await signed({ openerOrigin: 'https://evil.com' }), 'Unauthorized OAuth client origin.'],
    ];
    for (const [state, message] of rejected) await expect(verify(state), message).rejects.toThrow(message);
  });
});

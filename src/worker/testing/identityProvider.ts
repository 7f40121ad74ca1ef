/*
 * Runs a small OpenID provider on a loopback port, so sign-in can be tested end to end.
 * `authorize` reads the app's authorization URL and stores a signed ID token under a new code,
 * which the app then exchanges at `/token`. Any other path returns the public keys. The returned
 * settings point both Google and Apple sign-in at this server, which runs until `stop` is called.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { exportJWK, exportPKCS8, generateKeyPair, jwtVerify, SignJWT } from 'jose';
import type { Settings } from '../env.ts';
import { computePkceCodeChallenge } from '../providerAuth/state.ts';

const CLIENT_ID = 'kelumi-web';

/** A local OpenID provider with its own keys, used in place of Google and Apple. */
export async function startTestProvider() {
  const keys = await generateKeyPair('RS256', { extractable: true });
  // The app's own key for Apple, which signs its client secrets. It has to be extractable because
  // its private half is exported into the settings.
  const appKeys = await generateKeyPair('ES256', { extractable: true });
  const published = { keys: [{ ...(await exportJWK(keys.publicKey)), kid: 'key-1' }] };
  // Codes are kept after an exchange, so a test can send the same code twice.
  const codes = new Map<string, { idToken: string; query: URLSearchParams }>();
  // Counts the requests to paths other than `/token`. Tests hold this same object, so they see the
  // count change.
  const seen = { keyReads: 0 };

  /** Like a real provider, checks the client secret, redirect URI and PKCE verifier before returning the token. */
  async function exchange(form: URLSearchParams): Promise<object> {
    const issued = codes.get(form.get('code') ?? '');
    if (!issued) return { error: 'invalid_grant', error_description: 'The code has EXPIRED.' };
    const challenge = issued.query.get('code_challenge');
    // The verifier is checked only if the authorization URL carried a challenge.
    if (challenge && challenge !== (await computePkceCodeChallenge(form.get('code_verifier') ?? ''))) return { error: 'invalid_grant' };
    if (form.get('redirect_uri') !== issued.query.get('redirect_uri')) return { error: 'invalid_grant' };
    const secret = form.get('client_secret') ?? '';
    // Anything but the fixed Google secret has to be a client secret JWT signed with the app key.
    // `jwtVerify` throws if it is not, and the server answers `invalid_client`.
    if (secret !== 'google secret') await jwtVerify(secret, appKeys.publicKey, { issuer: 'TEAM', subject: CLIENT_ID, audience: issuer });
    return { id_token: issued.idToken };
  }

  const server = createServer(async (request, response) => {
    let reply: object = published;
    if (request.url === '/token') {
      const form = new URLSearchParams(Buffer.concat(await request.toArray()).toString());
      reply = await exchange(form).catch(() => ({ error: 'invalid_client' }));
    } else seen.keyReads++;
    // OAuth errors are recognised by their `error` field and sent with status 400.
    response.writeHead('error' in reply ? 400 : 200, { 'Content-Type': 'application/json' }).end(JSON.stringify(reply));
  });
  // Port 0 lets the system choose a free port, so `issuer` can be built only after the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const issuer = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  // The line breaks of the Apple private key are written as a backslash and an "n", so the code
  // that reads this setting has to turn them back.
  const settings: Settings = {
    PKCE_LABEL: 'another label:',
    HANDOFF_HASH_PREFIX: 'another prefix:',
    GOOGLE_CLIENT_ID: CLIENT_ID,
    GOOGLE_CLIENT_SECRET: 'google secret',
    GOOGLE_AUTHORIZATION_URL: `${issuer}/authorize`,
    GOOGLE_TOKEN_URL: `${issuer}/token`,
    GOOGLE_KEYS_URL: `${issuer}/keys`,
    GOOGLE_ISSUERS: issuer,
    APPLE_CLIENT_ID: CLIENT_ID,
    APPLE_TEAM_ID: 'TEAM',
    APPLE_KEY_ID: 'APPKEY',
    APPLE_PRIVATE_KEY: (await exportPKCS8(appKeys.privateKey)).replaceAll('\n', '\\n'),
    APPLE_AUTHORIZATION_URL: `${issuer}/authorize`,
    APPLE_TOKEN_URL: `${issuer}/token`,
    APPLE_KEYS_URL: `${issuer}/keys`,
    APPLE_ISSUER: issuer,
  };

  /** Signs an ID token that is valid unless `claims` or `header` override something. */
  function idToken(claims: object = {}, header: { alg?: string; kid?: string } = {}): Promise<string> {
    const now = Math.floor(Date.now() / 1000);
    // Overrides come last: `{ exp: now - 1 }` gives an expired token, and another `kid` names a
    // key that is not published.
    return new SignJWT({ iss: issuer, aud: CLIENT_ID, sub: 'subject-1', iat: now, exp: now + 600, email_verified: true, ...claims })
      .setProtectedHeader({ alg: 'RS256', kid: 'key-1', ...header })
      .sign(keys.privateKey);
  }

  /** Simulates the user approving on the provider's page, and returns the callback parameters. */
  async function authorize(url: string, claims: object): Promise<{ code: string; state: string; nonce: string }> {
    const query = new URL(url).searchParams;
    const code = crypto.randomUUID();
    const nonce = query.get('nonce') ?? '';
    // The nonce comes from the URL unless `claims` replaces it, which lets a test produce a
    // mismatch. The query is kept so `exchange` can compare the redirect URI and the challenge.
    codes.set(code, { idToken: await idToken({ nonce, ...claims }), query });
    return { code, state: query.get('state') ?? '', nonce };
  }

  const stop = () => new Promise((resolve) => server.close(resolve));
  return { settings, issuer, seen, idToken, authorize, stop };
}

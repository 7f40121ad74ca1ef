/*
 * Runs provider sign-in end to end, with a test identity provider in place of Google and Apple.
 * Most tests go from the authorize URL through the provider to the callback, then execute the
 * returned page's script in a fake window to see whether it messages its opener or redirects.
 * Others post identity tokens directly, as a mobile app does. One app and its database serve
 * nearly all the tests, so accounts persist between them: the g-1 identity registered in the first
 * test is used again later, and the tests have to run in order.
 */
import { runInNewContext } from 'node:vm';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { signJwt } from '../../../server/crypto.ts';
import type { ProviderName } from '../../../server/data/providers.ts';
import { resolveJwtSecret } from '../../session.ts';
import { createTestApp } from '../../testing/api.ts';
import { startTestProvider } from '../../testing/identityProvider.ts';

type Provider = Awaited<ReturnType<typeof startTestProvider>>;
type App = ReturnType<typeof createTestApp>;

/** Runs the result page's script against a fake browser and records what it did. */
function openPage(html: string, { opener = true, hash = '' } = {}) {
  // A property stays undefined until the script performs that action, so a test can tell a message
  // from a redirect or a form post.
  const effects: {
    message?: [message: { [key: string]: unknown; data?: { [key: string]: unknown } }, origin: string];
    redirectedTo?: string;
    posted?: object;
  } = {};
  // One kind of fake element stands for both the form and its inputs: an appended element lands
  // here, and submit turns the collected names and values into one object.
  const fields: { name: string; value: string }[] = [];
  // With opener set to false the script sees no opening window, which is how the tests reach the
  // full-page redirect instead of the message.
  const window = {
    opener: opener && { postMessage: (...message: NonNullable<typeof effects.message>) => (effects.message = message) },
    close: () => {},
  };
  const document = {
    createElement: () => ({
      append: (field: (typeof fields)[number]) => fields.push(field),
      submit: () => (effects.posted = Object.fromEntries(fields.map(({ name, value }) => [name, value]))),
    }),
    body: { append: () => {} },
  };
  const location = { hash, pathname: '/here', replace: (url: string) => (effects.redirectedTo = url) };
  // The greedy match runs to the last closing tag, so an unescaped closing tag inside the page's
  // data stays in the captured text and trips the next check instead of cutting the script short.
  // A page without a script yields no effects at all.
  const script = /<script>(.*)<\/script>/s.exec(html)?.[1] ?? '';
  // A browser ends a script at the first closing tag even inside a string literal, so data written
  // into the script must have that sequence escaped.
  expect(script).not.toContain('</');
  // A new context has the language's own globals but not the platform's, so URLSearchParams has to
  // be passed in along with the fakes.
  runInNewContext(script, { window, document, location, URLSearchParams });
  return effects;
}

describe('sign-in through Google and Apple', () => {
  let provider: Provider;
  let app: App;
  // The provider has to start first, since its settings configure the app.
  beforeAll(async () => {
    provider = await startTestProvider();
    app = createTestApp(provider.settings);
  });
  afterAll(() => provider.stop());

  /** Runs the browser flow (authorize URL, provider page, callback) and returns the result page. */
  async function browse(name: ProviderName, claims: object, intent = 'login', extra: Record<string, string> = {}): Promise<string> {
    const { data } = await app.api(`GET /api/auth/${name}/url?intent=${intent}&client_origin=http://localhost:3000/x`);
    const { code, state, nonce } = await provider.authorize(data.url, claims);
    const params = new URLSearchParams({ code, state, ...extra });
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    // Google's answer arrives as a query, while Apple's arrives as a form post, so both ways into
    // the callback are covered.
    const response =
      name === 'google'
        ? await app.raw(`GET /api/auth/google/callback?${params}`)
        : await app.raw('POST /api/auth/apple/callback', { body: params.toString(), headers });
    // After a successful sign-in the page contains a session token, so it must not be kept in a
    // cache.
    expect(response.headers.get('Cache-Control')).toBe('no-store');
    const page = await response.text();
    // The nonce comes back with the result, which lets the opener match the message to the sign-in
    // it started.
    expect(openPage(page).message?.[0].nonce).toBe(nonce);
    return page;
  }
  const exchange = (code: unknown) => app.api('POST /api/auth/oauth-handoff/exchange', { body: { code } });

  test('an unknown identity cannot sign in, then registers, then signs in', async () => {
    // The name holds a closing script tag to test the page's escaping. It also shows how a handle
    // is made from a name: the punctuation goes and the words are joined, giving ada_script_obi.
    const claims = { sub: 'g-1', email: 'ada.obi@mail.test', name: 'Ada </script> Obi', picture: 'https://p.test/a.png' };
    const [stranger, origin] = openPage(await browse('google', claims)).message ?? [];
    expect(origin).toBe('http://localhost:3000');
    expect(stranger).toMatchObject({ type: 'KELUMI_OAUTH_RESULT', provider: 'google', success: false, errorCode: 'ACCOUNT_NOT_FOUND' });
    // A login by an unknown identity must leave no account behind.
    expect(await app.db.findUserByEmail(claims.email)).toBeNull();

    const [result] = openPage(await browse('google', claims, 'register')).message ?? [];
    const data = result?.data as { token: string; user: { id: string }; isNewUser: boolean };
    expect(data).toMatchObject({ isNewUser: true, user: { username: 'ada_script_obi', email: claims.email, emailVerified: true } });
    // The result data is passed straight in as the call's options, so its token is what
    // authenticates the request.
    expect((await app.api('GET /api/auth/sessions', data)).status).toBe(200);

    // The account has a mood by the time the same identity tries to register again, and that
    // attempt is refused.
    await app.db.updateUserProfile(data.user.id, { mood: 'happy' });
    // Without an opener the error has to travel in the redirect's query, including the route the
    // user came from.
    const again = openPage(await browse('google', claims, 'register'), { opener: false });
    expect(again.redirectedTo).toBe(
      'http://localhost:3000/?oauth_error=ACCOUNT_ALREADY_EXISTS&oauth_message=A%20Kelumi%20account%20already%20exists%20for%20this%20Google%20account.%20Please%20sign%20in%20instead.&oauth_route=register',
    );
    // The refused registration leaves the link intact: a plain login still reaches the same user.
    const [back] = openPage(await browse('google', claims)).message ?? [];
    expect(back?.data).toMatchObject({ isNewUser: false, user: { id: data.user.id } });
  });

  test('an address that an account has typed leads to a question, and creates nothing', async () => {
    const email = 'typed@mail.test';
    // Both accounts hold the same unverified address, but the one with a password hash is the only
    // one expected in the list of accounts offered.
    await app.person('typist', { email, password_hash: 'any' });
    await app.person('passwordless', { email });
    for (const name of ['google', 'apple'] as const)
      for (const intent of ['login', 'register']) {
        const page = await browse(name, { sub: 'typed', email }, intent);
        const [message] = openPage(page).message ?? [];
        expect(message).toMatchObject({
          type: 'KELUMI_OAUTH_REGISTRATION',
          provider: name,
          data: { providerIdentity: { accounts: ['typist'] } },
        });
        const code = message?.data?.registrationHandoffCode;
        // The same page is run a second time without an opener, so the redirect must carry the
        // same code and nonce as the message did.
        expect(openPage(page, { opener: false }).redirectedTo).toBe(
          `http://localhost:3000/?oauth_registration=${code}&oauth_nonce=${message?.nonce}`,
        );
        // Asking the question must not link the identity, whichever provider or intent was used.
        expect(await app.db.findAuthProviderIdentity(name, 'typed')).toBeNull();
      }
    // When the provider does not vouch for the address, the list is empty, so the response does
    // not reveal which account has typed it.
    const unproven = { identityToken: await provider.idToken({ sub: 'typed', email, email_verified: false }) };
    expect((await app.api('POST /api/auth/apple', { body: unproven })).data.providerIdentity.accounts).toEqual([]);
  });

  test('a full-page sign-in hands its session over exactly once', async () => {
    // Apple sends the person's name in a separate form field rather than in the identity token, so
    // it goes in through the extra parameters.
    const user = JSON.stringify({ name: { firstName: 'Ngozi', lastName: 'Eze' } });
    const page = await browse('apple', { sub: 'a-1', email: 'x@privaterelay.appleid.com' }, 'register', { user });
    const url = new URL(openPage(page, { opener: false }).redirectedTo ?? '');
    // The redirect carries a short-lived code in place of the session token, which keeps the token
    // out of the URL.
    const code = url.searchParams.get('oauth_handoff');
    const nonce = openPage(page).message?.[0].nonce;
    expect(url.href).toBe(
      `http://localhost:3000/register?oauth_handoff=${code}&provider=apple&oauth_onboarding=1&oauth_route=register&oauth_nonce=${nonce}`,
    );

    // Ten exchanges of one code run in parallel, so a separate read and delete in the handler
    // could let two succeed. Sorting by status puts the single success before the nine errors.
    const responses = await Promise.all(Array.from({ length: 10 }, () => exchange(code)));
    const [won, ...others] = responses.toSorted((a, b) => a.status - b.status);
    expect(won?.data).toMatchObject({ isNewUser: true, user: { name: 'Ngozi Eze', username: 'ngozi_eze' } });
    expect((await app.api('GET /api/auth/sessions', won?.data)).status).toBe(200);
    expect(others.map(({ error }) => error?.code)).toEqual(Array(9).fill('INVALID_OAUTH_HANDOFF'));
    // The stored handoff must not contain the session token in readable form.
    const stored = await app.db.list('SELECT token FROM oauth_handoffs');
    expect(JSON.stringify(stored)).not.toContain(won?.data.token);
    // A code of 19 characters is refused as malformed with 400, whereas a well-formed but expired
    // one gets 401 below.
    expect((await exchange('x'.repeat(19))).status).toBe(400);

    const late = openPage(await browse('apple', { sub: 'a-1' })).message?.[0].data?.handoffCode;
    // The expiry is set to the current time and the exchange follows in the same millisecond or
    // later, so a code whose expiry equals the present moment must already count as expired.
    await app.db.change('UPDATE oauth_handoffs SET expires_at = ?', Date.now());
    expect((await exchange(late)).status).toBe(401);
  });

  test('a token in the fragment is posted back by the page', async () => {
    // A browser does not send the URL fragment to the server, so a callback without parameters
    // returns a page whose script reads the fragment itself.
    const landing = await (await app.raw('GET /api/auth/google/callback')).text();
    const { data } = await app.api('GET /api/auth/google/url');
    const { state, nonce } = await provider.authorize(data.url, {});
    const idToken = await provider.idToken({ sub: 'g-1', email: 'ada.obi@mail.test', nonce });
    const { posted } = openPage(landing, { hash: `#id_token=${idToken}&state=${state}` });
    expect(posted).toEqual({ id_token: idToken, state });
    // A refusal by the user counts as handled and cancelled with no error text. An empty fragment,
    // two checks further down, is reported as not handled.
    expect(openPage(landing, { hash: '#error=access_denied' }).message?.[0]).toMatchObject({ handled: true, cancelled: true, error: null });
    expect(openPage(landing, { hash: '#error=access_denied', opener: false }).redirectedTo).toContain('/?oauth_error=OAUTH_CANCELLED&');
    expect(openPage(landing).message?.[0]).toMatchObject({ handled: false, success: false });

    // Completes the round trip by sending the callback the very fields the page submitted, encoded
    // as a browser form would be.
    const body = new URLSearchParams(posted as Record<string, string>).toString();
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const page = await (await app.raw('POST /api/auth/google/callback', { body, headers })).text();
    expect(openPage(page).message?.[0]).toMatchObject({ success: true });
  });

  test('a cancelled or failed sign-in is reported to an allowed origin only', async () => {
    const { data } = await app.api('GET /api/auth/google/url?client_origin=http://localhost:3000');
    const { state } = await provider.authorize(data.url, {});
    // Returns the whole message call, so the expectations check the target origin together with
    // the content.
    const end = async (query: string) => openPage(await (await app.raw(`GET /api/auth/google/callback?${query}`)).text()).message;
    // Without a state nothing says which client began the sign-in, so the message goes to the
    // app's own origin.
    expect(await end('error=access_denied')).toMatchObject([{ cancelled: true, error: null }, 'https://app.test']);
    // With a state the origin chosen at the start is used again, and the provider's error code is
    // replaced by a general sentence.
    expect(await end(`error=server_error&state=${state}`)).toMatchObject([
      { cancelled: false, error: 'Authentication could not be completed.' },
      'http://localhost:3000',
    ]);
    expect(await end(`state=${state}`)).toMatchObject([
      { error: 'Missing authorization response from provider.' },
      'http://localhost:3000',
    ]);
    expect(await end(`id_token=abc&state=${state}`)).toMatchObject([
      { error: 'Malformed provider identity token.', oauthRoute: 'register' },
      'http://localhost:3000',
    ]);
    // A code without a state is refused, and the error again goes to the app's own origin.
    expect(await end('code=abc')).toMatchObject([
      { error: 'Missing authentication state parameter.', oauthRoute: 'register' },
      'https://app.test',
    ]);
  });

  test('the authorize URL depends on the configuration', async () => {
    // Builds a separate app for each configuration and joins the parameter names in URL order, so
    // the comparisons fix the order as well as the set.
    const keys = async (name: ProviderName, settings = {}) => {
      const { data } = await createTestApp({ ...provider.settings, ...settings }).api(`GET /api/auth/${name}/url`);
      return [...new URL(data.url).searchParams.keys()].join(' ');
    };
    const google = 'client_id redirect_uri response_type scope state nonce prompt';
    // The two code_challenge parameters belong to PKCE, which ties the returned code to a verifier
    // that has to be presented when it is exchanged.
    expect(await keys('google')).toBe(`${google} code_challenge code_challenge_method access_type`);
    expect(await keys('google', { GOOGLE_CLIENT_SECRET: '' })).toBe(`${google} response_mode`);
    expect(await keys('apple')).toBe('client_id redirect_uri response_type response_mode scope state nonce');
    const bare = createTestApp({ APP_URL: 'https://app.test//' });
    expect((await bare.api('GET /api/auth/google/url?client_origin=https://evil.com')).error?.code).toBe('INVALID_ORIGIN');
    expect((await bare.api('GET /api/auth/apple/url')).error?.code).toBe('PROVIDER_NOT_CONFIGURED');
    // Both trailing slashes of APP_URL must go, because a provider compares the redirect URI with
    // the registered one exactly.
    const { data } = await createTestApp({ APP_URL: 'https://app.test//', APPLE_CLIENT_ID: 'x' }).api('GET /api/auth/apple/url');
    expect(data.redirectUri).toBe('https://app.test/api/auth/apple/callback');
  });

  test('a mobile app signs in with a token, or gets a registration code', async () => {
    // Signs a new identity token on each call. The optional session token decides whether the
    // request comes from someone already signed in.
    const post = async (name: ProviderName, claims: object, token?: string) =>
      app.api(`POST /api/auth/${name}`, { body: { identityToken: await provider.idToken(claims) }, token });
    // No account matches yet, so the answer is 200 with a registration code instead of a session.
    const fresh = await post('apple', { sub: 'a-new', email: 'kemi@mail.test' });
    expect(fresh).toMatchObject({ status: 200, data: { provider: 'apple', providerIdentity: { name: null } } });
    const body = { code: fresh.data.registrationHandoffCode };
    // Preparing twice returns the same code, so this step must not consume it.
    for (let times = 0; times < 2; times++)
      expect((await app.api('POST /api/auth/oauth-registration/prepare', { body })).data.registrationHandoffCode).toBe(body.code);
    const unknown = { code: 'x'.repeat(43) };
    expect((await app.api('POST /api/auth/oauth-registration/prepare', { body: unknown })).error?.code).toBe('INVALID_OAUTH_REGISTRATION');

    const kemi = await app.person('kemi');
    // With a session the identity is linked to the signed-in account, which also takes over the
    // address as verified.
    expect(await post('apple', { sub: 'a-new', email: 'kemi@mail.test' }, kemi.token)).toMatchObject({
      status: 200,
      data: { isNewUser: false, user: { id: kemi.id, email: 'kemi@mail.test', emailVerified: true } },
    });
    // Linking must not open another session: the one the account started with is still the only
    // one.
    expect((await app.api('GET /api/auth/sessions', kemi)).data.sessions).toHaveLength(1);
    // These claims have no address, so the account is found by its subject alone. The reply is 201
    // with isNewUser true although the account existed before the identity was linked.
    expect(await post('apple', { sub: 'a-new' })).toMatchObject({ status: 201, data: { isNewUser: true, user: { id: kemi.id } } });
    expect((await app.api('POST /api/auth/google', { body: {} })).error?.code).toBe('VALIDATION_FAILED');
  });

  test('linking by e-mail needs the address verified on both sides', async () => {
    await app.person('proven', { email: 'proven@mail.test', email_verified: 1 });
    const post = async (name: ProviderName, claims: object) =>
      app.api(`POST /api/auth/${name}`, { body: { idToken: await provider.idToken(claims) } });
    const conflict = { status: 409, error: { code: 'ACCOUNT_LINK_VERIFICATION_REQUIRED' } };
    // Apple may send email_verified as text, and the string 'false' is truthy in JavaScript, so a
    // plain truth test would wrongly accept it.
    expect(await post('apple', { sub: 'a-9', email: 'proven@mail.test', email_verified: 'false' })).toMatchObject(conflict);
    // The conflict must leave the identity unlinked.
    expect(await app.db.findAuthProviderIdentity('apple', 'a-9')).toBeNull();
    // The address is capitalised differently from the stored one and still has to find the
    // account.
    expect((await post('google', { sub: 'g-10', email: 'Proven@mail.test' })).data.user.username).toBe('proven');
  });

  test('session tokens, OAuth states and tickets are not interchangeable', async () => {
    const { token } = await app.person('mixer');
    const { data } = await app.api('GET /api/auth/google/url');
    const state = new URL(data.url).searchParams.get('state') ?? '';
    // A state is a signed token too, yet it must not open a session.
    expect((await app.api('GET /api/auth/sessions', { token: state })).status).toBe(401);
    const idToken = await provider.idToken({ sub: 'g-1', email: 'ada.obi@mail.test' });
    // Signed with the app's own secret, so a correct signature alone must not be enough to pass as
    // a state.
    const ticket = await signJwt({ typ: 'kelumi_message_media', sub: 'x', exp: Date.now() }, resolveJwtSecret(app.env));
    for (const wrong of [token, ticket])
      expect((await app.api('POST /api/auth/google', { body: { idToken, state: wrong } })).error?.code).toBe('INVALID_OAUTH_STATE');
  });
});

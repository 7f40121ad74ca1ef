/*
 * Starts the edge deployment and talks to it from outside, over HTTP, WebSocket and SMTP. The
 * tests in the group share one edge, one mail server and one payment provider, so they register
 * different usernames. `clientOf` gives them `register`, which yields a token, and `api`, which
 * sends it and insists on success; requests that should fail use `fetch` directly. The last test
 * starts an edge of its own, with a hook that can hold a chosen SQL statement while a client
 * disconnects.
 */
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { request } from 'node:http';
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { IMMUTABLE_HEADERS, NO_CACHE_HEADERS, SECURITY_HEADERS, VIDEO_HEADERS } from '../src/worker/pageHeaders.ts';
import { FUNDING_PRODUCT } from '../src/worker/payments/deposits.ts';
import { startTestProvider } from '../src/worker/testing/paymentProvider.ts';
import { startEdge } from './testing/edgeRuntime.ts';
import { startSmtpServer } from './testing/edgeSmtp.ts';

const SECRETS = { JWT_SECRET: 'secret of the edge tests' };
const PASSWORD = 'a long password';
const PIN = '482915';

/**
 * What later calls need of an account: the id goes into paths and the token into the Authorization
 * header.
 */
interface User {
  id: string;
  token: string;
}

/**
 * Takes the origin as a parameter because the edge gets its address when it starts. Tests
 * therefore call this in their bodies, after `beforeAll` has run.
 */
function clientOf(origin: string) {
  /** Calls "METHOD /path", expects success and returns the envelope's data. */
  async function api(line: string, user?: User, body?: object | string, headers: Record<string, string> = {}) {
    const [method, path] = line.split(' ');
    // Strings and form data go out untouched: a webhook's signature covers its exact text, and
    // `fetch` has to choose the boundary of a form itself. Other bodies become JSON, and a missing
    // one stays undefined, so a GET sends none.
    const response = await fetch(origin + path, {
      method,
      headers: { ...headers, ...(user && { Authorization: `Bearer ${user.token}` }) },
      body: typeof body === 'string' || body instanceof FormData ? body : JSON.stringify(body),
    });
    const { data, error } = await response.json();
    // The request line is the assertion's message, so a failure names the call that was refused.
    expect(error, line).toBeUndefined();
    return data;
  }

  async function register(username: string): Promise<User> {
    const profile = {
      username,
      name: username,
      email: `${username}@people.example`,
      password: PASSWORD,
      birth_date: '1990-01-01',
      gender: 'female',
    };
    const { user, token } = await api('POST /api/auth/register', undefined, profile);
    return { id: user.id, token };
  }

  return { api, register };
}

describe('the edge deployment', () => {
  let smtp: Awaited<ReturnType<typeof startSmtpServer>>;
  let payments: Awaited<ReturnType<typeof startTestProvider>>;
  let edge: Awaited<ReturnType<typeof startEdge>>;
  beforeAll(async () => {
    // Both helpers must be running before the edge, which receives the mail server's address and
    // the provider's settings when it starts.
    [smtp, payments] = await Promise.all([startSmtpServer(), startTestProvider()]);
    edge = await startEdge({ ...SECRETS, ...payments.settings, SMTP_URL: smtp.url });
  });
  // If the setup fails halfway, some of these are still undefined. The optional calls let the
  // others stop anyway.
  afterAll(() => Promise.all([edge?.stop(), smtp?.stop(), payments?.stop()]));

  test('two people register, publish, find each other, tip and chat', async () => {
    const { api, register } = clientOf(edge.origin);
    const [ada, obi] = await Promise.all([register('adaeze'), register('obinna')]);
    await api('PUT /api/auth/profile', ada, { name: 'Ada Okafor' });

    const picture = readFileSync('public/market_morning.jpg');
    const form = new FormData();
    // The file is uploaded under the id of a post that does not exist yet. The post created next
    // uses the same id.
    form.set('postId', 'post_market');
    form.set('file', new File([picture], 'market.jpg', { type: 'image/jpeg' }));
    const { mediaUrl } = await api('POST /api/posts/upload', ada, form);
    await api('POST /api/posts', ada, {
      id: 'post_market',
      postType: 'feed',
      caption: 'Market day',
      mediaUrls: [mediaUrl],
      mediaType: 'image',
    });
    const { posts } = await api('GET /api/posts/feed', obi);
    expect(posts).toMatchObject([{ caption: 'Market day' }]);
    // Fetches the address as the feed gives it, without the origin or a token, so it has to be
    // absolute and readable on its own. The comparison is byte for byte.
    expect(picture.equals(await (await fetch(posts[0].mediaUrls[0])).bytes())).toBe(true);

    expect(JSON.stringify(await api('GET /api/social/discovery/people-you-may-love', obi))).toContain(ada.id);
    // The letters come from the middle of "Okafor", so the search has to match inside a word, and
    // it has to know the name set after registration.
    expect(JSON.stringify(await api('GET /api/social/search?q=kafo', obi))).toContain(ada.id);
    await api(`POST /api/social/${ada.id}/follow`, obi);
    expect(await api('GET /api/social/me/counts', ada)).toMatchObject({ followers: 1 });
    expect(await api('GET /api/notifications', ada)).toMatchObject([{ type: 'follow' }]);
    await api(`DELETE /api/social/${ada.id}/follow`, obi);
    expect(await api('GET /api/social/me/counts', ada)).toMatchObject({ followers: 0 });

    await api('POST /api/wallet/pin/setup', obi, { pin: PIN, confirmPin: PIN });
    const { reference } = await api('POST /api/wallet/fund/initialize', obi, { amountNaira: 1000, provider: 'paystack' });
    // Ties the provider's event to the user and to the deposit opened just before.
    const metadata = { product: FUNDING_PRODUCT, userId: obi.id, internalReference: reference };
    // The provider counts in kobo, a hundredth of a naira, so the 1000 naira requested above are
    // 100,000 here.
    const paid = await payments.paystackEvent('charge.success', {
      reference,
      status: 'success',
      amount: 100_000,
      currency: 'NGN',
      metadata,
    });
    expect(await api('POST /api/webhooks/paystack', undefined, paid.body, paid.headers)).toMatchObject({ processed: true });
    await api('POST /api/wallet/tip', obi, { creatorId: ada.id, amountNaira: 400, pin: PIN });
    // 1000 naira paid in minus 400 tipped leaves 600, which is 60,000 kobo.
    expect(await api('GET /api/wallet', obi)).toMatchObject({ availableKobo: 60_000 });

    const { id: conversationId } = await api(`POST /api/messages/conversations/${ada.id}`, obi);
    const { ticket } = await api('POST /api/messages/realtime-ticket', ada, { conversationId });
    // The socket's address carries a ticket instead of an Authorization header. Replacing the
    // first "http" also turns "https" into "wss".
    const socket = new WebSocket(`${edge.origin.replace('http', 'ws')}/api/messages/realtime?ticket=${ticket}`);
    const frames: string[] = [];
    // Listens before the connection opens, so that the server's first frame is not lost.
    socket.on('message', (frame) => frames.push(String(frame)));
    await once(socket, 'open');
    socket.send('ping');
    // The whole list is compared, so exactly two frames have arrived by now, and the new message
    // must be the third, at index 2.
    await expect.poll(() => frames).toEqual([expect.stringMatching(`"connection:ready".*${conversationId}`), 'pong']);
    const { id: messageId } = await api(`POST /api/messages/conversations/${conversationId}/messages`, obi, { text: 'Lovely picture' });
    await expect.poll(() => frames[2]).toMatch(`"message:new","messageId":"${messageId}"`);
    // The wait has to exist before the logout, which makes the server close the socket. Code 1008
    // is the WebSocket standard's "policy violation".
    const closed = once(socket, 'close');
    await api('POST /api/auth/logout', ada);
    expect((await closed)[0]).toBe(1008);
  });

  test('the queue consumer mails a code that verifies an address', async () => {
    const { api, register } = clientOf(edge.origin);
    const ngozi = await register('ngozi');
    const email = 'ngozi@people.example';
    await api('POST /api/auth/otp/send', ngozi, { channel: 'email', target: email });
    // Expects a single message on the shared mail server. Another test in this group that sends
    // mail could break this check.
    await expect.poll(() => smtp.messages).toEqual([expect.stringContaining(`To: ${email}`)]);
    const code = /code: (\d{6})/.exec(smtp.messages.join())?.[1];
    // `api` fails on an error, so a refused code fails the test without a further assertion.
    await api('POST /api/auth/otp/verify', ngozi, { channel: 'email', target: email, code });
  });

  // Paths of the app itself get the HTML page, but a missing asset must be a plain 404, because a
  // browser cannot run a page as a script. An expected value of null means that the header must be
  // absent, since `Headers.get` returns null for it.
  test.each([
    ['/', 200, 'text/html', NO_CACHE_HEADERS],
    ['/index.html', 200, 'text/html', NO_CACHE_HEADERS],
    ['/profile/adaeze', 200, 'text/html', NO_CACHE_HEADERS],
    ['/@adaeze', 200, 'text/html', NO_CACHE_HEADERS],
    ['/sw.js', 200, 'javascript', NO_CACHE_HEADERS],
    ['/assets/SCRIPT', 200, 'javascript', IMMUTABLE_HEADERS],
    ['/night_drummer.mp4', 200, 'video/mp4', { 'Cache-Control': VIDEO_HEADERS['Cache-Control'] }],
    ['/assets/missing.js', 404, 'text/plain', { 'Cache-Control': null }],
    ['/.vite/manifest.json', 404, 'text/plain', {}],
  ])("%s responds %i with %s and the host's headers", async (path, status, type, cacheHeaders) => {
    // The script's file name changes with the build, so it is looked up in `dist/assets` and put
    // in place of "SCRIPT". The app has to be built before this test runs.
    const script = readdirSync('dist/assets').find((name) => /^index-.*\.js$/.test(name)) ?? '';
    // A redirect would show up as its own status here instead of being followed, so "/index.html"
    // has to answer directly.
    const response = await fetch(edge.origin + path.replace('SCRIPT', script), { redirect: 'manual' });
    await response.arrayBuffer();
    expect([response.status, response.headers.get('Content-Type')]).toEqual([status, expect.stringContaining(type)]);
    for (const [name, value] of Object.entries({ ...SECURITY_HEADERS, ...cacheHeaders }))
      expect(response.headers.get(name), name).toBe(value);
  });

  test('completing or aborting an unknown upload is a 404', async () => {
    const { id, token } = await clientOf(edge.origin).register('tunde');
    // The key lies under the user's own id and agrees with the post and the index, so that the
    // unknown upload is what the server has to object to.
    const upload = { key: `users/${id}/post_lost/0-clip.mp4`, uploadId: 'unknown', postId: 'post_lost', index: 0 };
    const body = JSON.stringify({ ...upload, parts: [{ partNumber: 1, etag: 'unknown' }] });
    for (const step of ['complete', 'abort']) {
      const headers = { Authorization: `Bearer ${token}` };
      const response = await fetch(`${edge.origin}/api/posts/upload/multipart/${step}`, { method: 'POST', headers, body });
      expect([response.status, (await response.json()).error.code], step).toEqual([404, 'UPLOAD_NOT_FOUND']);
    }
  });

  test('broken JSON is a 400', async () => {
    const headers = { 'Content-Type': 'application/json' };
    // The text breaks off after the colon. The request carries no token either, and the answer is
    // still a 400.
    const response = await fetch(`${edge.origin}/api/auth/logout`, { method: 'POST', headers, body: '{"all":' });
    expect(response.status).toBe(400);
  });
});

test('a client that disconnects mid-request loses no notification and blocks no later request', async () => {
  // Describes the statement to stop at. `reached` tells the test that the worker has got there,
  // and `released` lets the worker go on. While it is undefined, statements pass without delay.
  let hold: { sql: RegExp; reached(): void; released: Promise<void> } | undefined;
  const edge = await startEdge(SECRETS, async (sql) => {
    if (!hold?.sql.test(sql)) return;
    hold.reached();
    await hold.released;
  });
  onTestFinished(edge.stop);
  const { api, register } = clientOf(edge.origin);

  /** Sends a request, and drops the connection while the worker waits for the matching statement. */
  async function disconnectAt(sql: RegExp, line: string, user: User) {
    // Two promises form a handshake: the first tells the test when to cut the connection, the
    // second tells the worker when to continue.
    const [reached, released] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    hold = { sql, reached: reached.resolve, released: released.promise };
    const [method, path] = line.split(' ');
    // Node's own client exposes the socket, which can then be reset. Without an agent the request
    // has a connection to itself, so the reset hits no other request.
    const sent = request(edge.origin + path, { method, headers: { Authorization: `Bearer ${user.token}` }, agent: false });
    // The reset raises an error on this request, and Node would throw it if nobody listened.
    sent.on('error', () => {}).end();
    await reached.promise;
    // Cleared so that a later statement that matches is not held too. The statement already
    // stopped has its promise in hand and keeps waiting.
    hold = undefined;
    // The runtime cancels a request on a TCP reset, but not on an orderly close.
    sent.socket?.resetAndDestroy();
    // A round trip on another connection lets the runtime notice the disconnect first.
    await api('GET /api/health');
    released.resolve();
  }

  const [ada, obi] = [await register('adaeze'), await register('obinna')];
  // The first client vanishes while a table is being created. The same request from another user
  // must then succeed and not wait for the abandoned one.
  await disconnectAt(/CREATE TABLE/, 'GET /api/reels', obi);
  await api('GET /api/reels', ada);

  // The client is gone before the follow has been stored, yet the notification that results from
  // it must still reach the other user.
  await disconnectAt(/INTO follows/, `POST /api/social/${ada.id}/follow`, obi);
  await expect.poll(() => api('GET /api/notifications', ada)).toMatchObject([{ type: 'follow' }]);
});

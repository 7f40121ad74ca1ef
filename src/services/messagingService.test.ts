/*
 * Exercises the messaging service and its real-time connections against a faked page and API.
 * `load` imports the modules afresh and signs in as `usr_1`; `loadLive` adds fake timers and
 * `FakeSocket`, so that tests drive visibility, time and server frames by hand. The callback given
 * to `fakeApi` answers requests, and the array it returns records them for the assertions.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from './testing/fakePage.ts';

beforeEach(() => {
  // The link cache behind `firstLink` is module state and would otherwise outlive the test that
  // filled it.
  vi.resetModules();
  vi.useRealTimers();
});

/**
 * Fakes the page before the dynamic imports, so that modules which touch it while being evaluated
 * find the fake.
 */
async function load(origin?: string) {
  const page = fakePage(origin);
  const { apiClient } = await import('./api/apiClient.ts');
  const { setIdentity } = await import('./accountScope.ts');
  const { messagingService } = await import('./messagingService.ts');
  apiClient.setToken('token');
  setIdentity('usr_1', '');
  return { ...page, apiClient, messagingService };
}

test("reuses a URL only for the user's own upload to the same conversation", async () => {
  const { messagingService } = await load('http://localhost:3000');
  // `nameWithSize` catches this rejection and keeps the file name, so the uploads need no real
  // picture.
  vi.stubGlobal('createImageBitmap', () => Promise.reject(new Error('Not a picture')));
  const uploaded = { mediaUrl: 'uploaded', mediaType: 'image' };
  const sent = fakeApi(({ method }) => (method === 'POST' ? uploaded : new Response('bytes')));
  const own = 'http://localhost:3000/api/messages/media/users/usr_1/messages/conv_1/a.png';
  const older = own.replace('/api/messages/', '/api/posts/');
  const cases = [
    [own, own],
    [`${own}?ticket=abc`, own],
    [older, older],
    [own.replace('usr_1', 'usr_2'), 'uploaded'],
    [own.replace('conv_1', 'conv_2'), 'uploaded'],
    [own.replace('localhost', 'evil.example'), 'uploaded'],
    ['blob:http://localhost:3000/1', 'uploaded'],
  ];
  for (const [url = '', mediaUrl] of cases)
    expect(await messagingService.persistMediaUrl('conv_1', url, 'a.png', 'image')).toEqual({ mediaUrl, mediaType: 'image' });
  // The four URLs that are not reused are read with plain `fetch`, which must not carry the user's
  // token to another host.
  expect(sent.filter(({ method }) => method === 'GET').every(({ headers }) => !headers.has('Authorization'))).toBe(true);
});

test.each([
  [new Response(null, { status: 404 }), 'The selected media could not be read for upload.'],
  [new Response(''), 'The selected media file is empty.'],
])('media that cannot be read is not uploaded: %#', async (response, message) => {
  const { messagingService } = await load();
  const sent = fakeApi(() => response);
  await expect(messagingService.persistMediaUrl('conv_1', 'blob:1', 'a.png', 'image')).rejects.toThrow(message);
  // The one request is the read itself; an upload would be a second.
  expect(sent).toHaveLength(1);
});

test('the first link to a message’s media is reused until it expires', async () => {
  const { messagingService } = await load();
  let ticket = 0;
  const sent = fakeApi(({ method }) => {
    // Numbers the responses, so that a link tells its request: 1 for the send, 2 and 3 for the
    // first two reads, 4 for the last.
    ticket += 1;
    const link = `https://kelumi.test/a.png?ticket=${ticket}`;
    return method === 'POST' ? { id: 'msg_1', mediaUrl: link } : [{ id: 'msg_1', media_url: link }];
  });
  const read = async () => (await messagingService.listMessages('conv/1', { before: 0, limit: 50 }))[0]?.media_url;
  const { mediaUrl } = await messagingService.sendMessage('conv/1', { text: 'Hi' }, 'key');
  expect([await read(), await read()]).toEqual([mediaUrl, mediaUrl]);
  // The slash in the id is escaped, and a `before` of 0 is left out of the query.
  expect(sent.at(-1)?.path).toBe('/api/messages/conversations/conv%2F1/messages?limit=50');
  // An hour ahead is past the 55 minutes that `firstLink` keeps a link, so the newest one replaces
  // it.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  expect(await read()).toBe('https://kelumi.test/a.png?ticket=4');
  clock.mockRestore();
});

test('a stalled load is given up', async () => {
  const { messagingService } = await load();
  const stalled = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort());
  // Settles only if its signal is already aborted, so the test would hang if `listMessages` set no
  // time limit.
  vi.stubGlobal('fetch', (_url: string, { signal }: RequestInit) => new Promise((_, reject) => signal?.aborted && reject(signal.reason)));
  await expect(messagingService.listMessages('conv_1')).rejects.toThrow();
  stalled.mockRestore();
});

class FakeSocket extends EventTarget {
  static readonly CLOSING = 2;
  static opened: FakeSocket[] = [];
  readyState = 1;
  readonly sent: string[] = [];
  readonly url: string;
  constructor(url: URL) {
    super();
    this.url = String(url);
    FakeSocket.opened.push(this);
  }
  close() {
    this.readyState = 3;
    this.dispatchEvent(new Event('close'));
  }
  send(frame: string) {
    this.sent.push(frame);
  }
  /**
   * Strings go out unchanged, so a test can send malformed JSON or a bare `pong`.
   */
  receive(message: unknown) {
    this.dispatchEvent(new MessageEvent('message', { data: typeof message === 'string' ? message : JSON.stringify(message) }));
  }
}

async function loadLive() {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  // `vi.resetModules` does not reset this class, so the list must start anew. The returned
  // `sockets` is this same array and grows as connections open.
  FakeSocket.opened = [];
  const loaded = await load();
  const setVisible = async (isShown: boolean) => {
    loaded.document.hidden = !isShown;
    loaded.document.dispatchEvent(new Event('visibilitychange'));
    // Advancing by zero lets a pending ticket request settle, so that its socket exists when this
    // returns.
    await vi.advanceTimersByTimeAsync(0);
  };
  return { ...loaded, setVisible, pass: (ms: number) => vi.advanceTimersByTimeAsync(ms), sockets: FakeSocket.opened };
}

test('the conversation socket reports readiness, reconnects after a drop and disconnects while the page is hidden', async () => {
  const { messagingService, setVisible, pass, sockets } = await loadLive();
  let tickets = 0;
  const sent = fakeApi(() => {
    tickets += 1;
    return tickets === 1 ? errorResponse(503, 'DOWN') : { ticket: `t${tickets}` };
  });
  const events: string[] = [];
  const states: boolean[] = [];
  await setVisible(false);
  const stop = messagingService.connectRealtime(
    'conv_1',
    ({ type }) => events.push(type),
    (isReady) => states.push(isReady),
  );
  await pass(60_000);
  expect(sent).toHaveLength(0);

  await setVisible(true);
  // The first ticket request fails with 503 and the next attempt comes 3000 ms later: no socket at
  // 2999, then one with ticket `t2`.
  await pass(2999);
  expect(sockets).toHaveLength(0);
  await pass(1);
  expect(sockets.map(({ url }) => url)).toEqual(['wss://kelumi.test/api/messages/realtime?ticket=t2']);
  const [first] = sockets;
  // The first four are broken JSON or lack a string `type`, and must not reach `onEvent`.
  for (const message of ['{', '5', 'null', '{"type":1}', { type: 'connection:ready' }, { type: 'message:new' }]) first?.receive(message);
  expect([events, states]).toEqual([['connection:ready', 'message:new'], [true]]);

  first?.close();
  expect(states).toEqual([true, false]);
  await pass(1500);
  expect(sockets).toHaveLength(2);

  await setVisible(false);
  // The second socket never became ready, yet hiding the page still reports false once more.
  expect([sockets[1]?.readyState, states]).toEqual([3, [true, false, false]]);
  await setVisible(true);
  expect(sockets).toHaveLength(3);
  stop();
  await pass(60_000);
  expect([sockets[2]?.readyState, sockets.length]).toEqual([3, 3]);
});

test('a socket that is silent or never gets ready is replaced, and one that responds is kept', async () => {
  const { messagingService, pass, sockets } = await loadLive();
  fakeApi(() => ({ ticket: 't' }));
  const states: boolean[] = [];
  const stop = messagingService.connectRealtime(
    'conv_1',
    () => undefined,
    (isReady) => states.push(isReady),
  );
  await pass(0);
  sockets[0]?.receive({ type: 'connection:ready' });
  for (let beats = 0; beats < 3; beats += 1) {
    await pass(15_000);
    sockets[0]?.receive('pong');
  }
  expect([sockets.length, sockets[0]?.sent, states]).toEqual([1, ['ping', 'ping', 'ping'], [true]]);
  await pass(30_001);
  expect([sockets.length, sockets[0]?.readyState, states]).toEqual([2, 3, [true, false]]);
  // The second socket never receives `connection:ready`, so it is sent no ping and is replaced
  // within 30 seconds.
  await pass(30_000);
  expect([sockets.length, sockets[1]?.sent]).toEqual([3, []]);
  stop();
});

test('the inbox socket connects only while a user is signed in', async () => {
  const { apiClient, setVisible, pass, sockets } = await loadLive();
  const { connectInboxRealtime } = await import('./messagingRealtime.ts');
  fakeApi(() => ({ ticket: 't' }));
  apiClient.setToken('');
  const onConnection = vi.fn();
  connectInboxRealtime(() => undefined, onConnection);
  await pass(60_000);
  expect(sockets).toHaveLength(0);
  apiClient.setToken('token');
  await setVisible(true);
  expect(sockets).toHaveLength(1);
  await setVisible(false);
  // Unlike a conversation, the inbox pauses quietly: hiding the page before its socket is ready
  // reports nothing.
  expect(onConnection).not.toHaveBeenCalled();
});

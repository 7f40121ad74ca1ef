import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { Agent, request as httpRequest } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { json } from 'node:stream/consumers';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { precompress } from '../../scripts/precompress.ts';
import type { WorkerEnv } from '../worker/env.ts';
import { serveObject } from '../worker/media/serveObject.ts';
import { SECURITY_HEADERS } from '../worker/pageHeaders.ts';
import { createHost, type Host } from './app.ts';
import { FileBucket } from './objectStore.ts';
import { LocalRooms } from './rooms.ts';

type Handler = (request: Request, env: WorkerEnv) => Promise<Response>;

const handler = vi.fn<Handler>();
vi.mock('../worker/http.ts', () => ({ handleHttpRequest: (...call: Parameters<Handler>) => handler(...call) }));

const MEBIBYTE = 1024 * 1024;

/** The file behind an open descriptor, or an empty string if it was closed meanwhile. */
function linkOf(descriptor: string): string {
  try {
    return readlinkSync(`/proc/self/fd/${descriptor}`);
  } catch {
    return '';
  }
}

describe('the host', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-host-'));
  const clientFolder = join(folder, 'dist');
  const rooms = new LocalRooms(async (ids) => ids);
  let host: Host;
  let port: number;
  const send = (path: string, init?: RequestInit) => fetch(`http://localhost:${port}${path}`, init);

  beforeAll(async () => {
    mkdirSync(join(clientFolder, 'assets'), { recursive: true });
    for (const name of ['index.html', 'sw.js', 'logo.svg', 'intro.mp4', 'assets/app-1.js', 'assets/font-1.woff2'])
      writeFileSync(join(clientFolder, name), name);
    const precompressedFolder = join(folder, 'precompressed');
    await precompress(clientFolder, precompressedFolder);
    host = await createHost({ env: { ENVIRONMENT: 'test' }, port: 3000, clientFolder, precompressedFolder, rooms });
    // Only the client closes idle connections. After a stall, the server could close one that the client has just reused.
    host.server.keepAliveTimeout = 0;
    port = await host.listen(0);
  });
  afterAll(async () => {
    await host.close();
    rmSync(folder, { recursive: true });
  });
  beforeEach(() => {
    handler.mockReset();
  });

  test('passes the URL, headers and exact bytes to the handler and sends its response', async () => {
    const bytes = new Uint8Array([123, 34, 195, 169, 34, 58, 32, 49, 125, 10]);
    let seen: unknown;
    handler.mockImplementation(async (request, env) => {
      const { method, url, headers } = request;
      seen = [method, url, headers.get('x-signature'), headers.has('content-length'), env.ENVIRONMENT];
      const response = new Response(await request.arrayBuffer(), { status: 201, headers: { 'Content-Type': 'video/mp4' } });
      response.headers.append('Set-Cookie', 'a=1');
      response.headers.append('Set-Cookie', 'b=2');
      return response;
    });
    const headers = { 'Content-Type': 'application/json', 'X-Forwarded-Proto': 'https', 'X-Signature': 'é' };
    const response = await send('/api/webhooks/a%2Fb?x=1&y=', { method: 'POST', headers, body: bytes });
    expect(seen).toEqual(['POST', `https://localhost:${port}/api/webhooks/a%2Fb?x=1&y=`, 'é', false, 'test']);
    expect([response.status, response.headers.getSetCookie(), response.headers.get('content-type')]).toEqual([
      201,
      ['a=1', 'b=2'],
      'video/mp4',
    ]);
    expect(new Uint8Array(await response.arrayBuffer())).toEqual(bytes);
  });

  test('serves health itself, and reports a bridge failure as a plain 500', async () => {
    expect(await (await send('/api/health/')).json()).toEqual({
      status: 'ok',
      service: 'Kelumi Server',
      environment: 'test',
      timestamp: expect.any(Number),
    });
    expect(handler).not.toHaveBeenCalled();
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    handler.mockRejectedValue(new Error('Broken'));
    const response = await send('/apix');
    log.mockRestore();
    expect([response.status, await response.json()]).toEqual([500, { success: false, error: { code: 'SERVER_ERROR', message: 'Broken' } }]);
  });

  test.each([
    [400, { headers: { Host: 'a b[' } }],
    [405, { method: 'TRACE' }],
  ])('returns %i for %o and logs nothing', async (status, options) => {
    const log = vi.spyOn(console, 'error');
    const [response] = await once(httpRequest({ port, path: '/api/any', ...options }).end(), 'response');
    expect([response.resume().statusCode, log.mock.calls]).toEqual([status, []]);
    log.mockRestore();
  });

  test.each([
    ['https, http', 'https:'],
    ['HTTP,https', 'http:'],
    ['evil.test/?', 'http:'],
  ])('X-Forwarded-Proto "%s" is read as %s', async (forwarded, protocol) => {
    handler.mockImplementation(async (request) => Response.json(request.url));
    const response = await send('/api/any', { headers: { 'X-Forwarded-Proto': forwarded } });
    expect(await response.json()).toBe(`${protocol}//localhost:${port}/api/any`);
  });

  test.each([
    [undefined, '127.0.0.1'],
    ['6.6.6.6, 102.89.1.2', '102.89.1.2'],
    ['::ffff:102.89.1.2', '102.89.1.2'],
    ['2001:db8:5:7:a:b:c:d', '2001:db8:5'],
    ['2001:db8::1', '2001:db8:0'],
  ])('a request forwarded for "%s" counts as %s', async (forwarded, client) => {
    handler.mockImplementation(async (_request, env) => Response.json(env.CLIENT_ADDRESS));
    const headers = forwarded === undefined ? undefined : { 'X-Forwarded-For': forwarded };
    expect(await (await send('/api/any', { headers })).json()).toBe(client);
  });

  test('stored files are sent whole, in ranges and as headers only, and are closed if the client leaves', async () => {
    const bucket = new FileBucket(join(folder, 'media'));
    const bytes = Buffer.from(Array.from({ length: 2 * MEBIBYTE }, (_, index) => index % 251));
    await bucket.put('clip', bytes);
    await bucket.put('empty', '');
    const openFiles = () => readdirSync('/proc/self/fd').filter((fd) => linkOf(fd).startsWith(join(folder, 'media'))).length;
    handler.mockImplementation(async (request) => {
      const key = new URL(request.url).pathname.slice('/api/'.length);
      const response = await serveObject(bucket, key, request.headers.get('Range'), { 'Content-Type': 'video/mp4' });
      // As the request handler does.
      return new Response(response?.body, response ?? undefined);
    });
    const read = async (path: string, init?: RequestInit) => Buffer.from(await (await send(path, init)).arrayBuffer());
    expect((await read('/api/clip')).equals(bytes)).toBe(true);
    expect((await read('/api/clip', { headers: { Range: 'bytes=100-299' } })).equals(bytes.subarray(100, 300))).toBe(true);
    expect((await read('/api/clip', { headers: { Range: 'bytes=1000000-' } })).equals(bytes.subarray(1_000_000))).toBe(true);
    const head = await send('/api/clip', { method: 'HEAD' });
    expect([head.headers.get('content-length'), await head.text(), await read('/api/empty')]).toEqual([
      String(bytes.length),
      '',
      Buffer.alloc(0),
    ]);

    const viewer = new AbortController();
    await send('/api/clip', { signal: viewer.signal });
    viewer.abort();
    await vi.waitFor(() => expect(openFiles()).toBe(0));
  });

  test('closing responds to requests in flight and ends their connections', async () => {
    const closing = await createHost({ env: {}, port: 3000, clientFolder });
    const port = await closing.listen(0);
    const gate = Promise.withResolvers<void>();
    const arrived = Promise.withResolvers<void>();
    handler.mockImplementation(async () => {
      arrived.resolve();
      await gate.promise;
      return Response.json('saved');
    });
    const agent = new Agent({ keepAlive: true });
    const request = httpRequest({ agent, port, path: '/api/any', method: 'POST' }).end();
    await arrived.promise;
    const closed = closing.close();
    gate.resolve();
    const [response] = await once(request, 'response');
    expect([response.headers.connection, await json(response)]).toEqual(['close', 'saved']);
    await closed;
    await expect(once(connect(port, '127.0.0.1'), 'connect')).rejects.toThrow('ECONNREFUSED');
  });

  test('an upload of any size is streamed to the handler', async () => {
    const firstIsRead = Promise.withResolvers<void>();
    handler.mockImplementation(async (request) => {
      let size = 0;
      for await (const chunk of request.body ?? []) {
        size += chunk.length;
        firstIsRead.resolve();
      }
      return Response.json(size);
    });
    async function* slowVideo() {
      yield new Uint8Array(MEBIBYTE);
      await firstIsRead.promise;
      for (let count = 0; count < 19; count++) yield new Uint8Array(MEBIBYTE);
    }
    const response = await send('/api/posts/upload', { method: 'POST', body: slowVideo(), duplex: 'half' } as unknown as RequestInit);
    expect(await response.json()).toBe(20 * MEBIBYTE);
  });

  test('a client whose upload is rejected unread still gets the response', async () => {
    handler.mockImplementation(async () => Response.json('no', { status: 401 }));
    const body = new Uint8Array(20 * MEBIBYTE);
    expect((await send('/api/posts/upload/multipart/part?partNumber=1', { method: 'POST', body })).status).toBe(401);
  });

  test('a rejected upload also gets its response with "Connection: close", as reverse proxies send', async () => {
    handler.mockImplementation(async () => Response.json('no', { status: 413 }));
    const request = httpRequest({ port, path: '/api/any', method: 'POST', headers: { Connection: 'close' } });
    const [[response]] = await Promise.all([once(request, 'response'), once(request.end(new Uint8Array(20 * MEBIBYTE)), 'finish')]);
    expect([response.statusCode, await json(response)]).toEqual([413, 'no']);
  });

  test.each([
    [200, 'gzip'],
    [206, null],
  ])('an image with status %i is encoded as %s', async (status, encoding) => {
    handler.mockResolvedValue(new Response(new Uint8Array(4096), { status, headers: { 'Content-Type': 'image/bmp' } }));
    const response = await send('/api/posts/media/a.bmp', { headers: { 'Accept-Encoding': 'gzip' } });
    expect([response.headers.get('Content-Encoding'), (await response.bytes()).length]).toEqual([encoding, 4096]);
  });

  test('a video stream is cancelled if the client disconnects before the response', async () => {
    const viewer = new AbortController();
    const left = new Promise((resolve) => host.server.once('request', (_, response) => response.once('close', resolve)));
    const cancelled = Promise.withResolvers<void>();
    handler.mockImplementation(async () => {
      viewer.abort();
      await left;
      return new Response(new ReadableStream({ cancel: cancelled.resolve }), { headers: { 'Content-Type': 'video/mp4' } });
    });
    await expect(send('/api/posts/media/clip.mp4', { signal: viewer.signal })).rejects.toThrow();
    await cancelled.promise;
  });

  describe('WebSockets', () => {
    const open = (room: string) => {
      handler.mockImplementation((request) => rooms.get(rooms.idFromName(room)).fetch(new Request('http://room/connect', request)));
      const socket = new WebSocket(`ws://localhost:${port}/api/messages/realtime`);
      const frames: string[] = [];
      socket.on('message', (frame) => frames.push(/"type":"([^"]+)/.exec(String(frame))?.[1] ?? String(frame)));
      const received = async (...types: string[]) => {
        while (frames.length < types.length) await once(socket, 'message');
        expect(frames).toEqual(types);
      };
      return { socket, received, ready: received('connection:ready') };
    };
    const publish = (room: string, type: string) =>
      rooms.get(room).fetch(new Request('http://room/publish', { method: 'POST', body: JSON.stringify({ type }) }));

    test('an event reaches every socket in its room and no other', async () => {
      const ada = open('c1');
      await ada.ready;
      const obi = open('c1');
      await obi.ready;
      const eve = open('c2');
      await eve.ready;
      ada.socket.send('{"type":"forged"}');
      ada.socket.send('ping');
      await ada.received('connection:ready', 'pong');
      await publish('c1', 'message:new');
      await publish('c2', 'typing:start');
      await ada.received('connection:ready', 'pong', 'message:new');
      await obi.received('connection:ready', 'message:new');
      await eve.received('connection:ready', 'typing:start');

      rooms.ping();
      obi.socket.terminate();
      await publish('c1', 'message:new');
      await ada.received('connection:ready', 'pong', 'message:new', 'message:new');
    });

    test('a rejected upgrade gets an ordinary response, and a fake upgrade never reaches the handler', async () => {
      handler.mockImplementation(async () => Response.json({ code: 'UNAUTHORIZED' }, { status: 401 }));
      const socket = new WebSocket(`ws://localhost:${port}/api/messages/realtime`);
      const rejection = await new Promise((resolve) => {
        socket.on('unexpected-response', (_, response) => response.on('data', (body) => resolve([response.statusCode, String(body)])));
      });
      expect(rejection).toEqual([401, '{"code":"UNAUTHORIZED"}']);

      handler.mockImplementation(async (request) => new Response(request.headers.get('upgrade')));
      const plain = connect(port, 'localhost');
      plain.end('GET /api/messages/realtime HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: close\r\n\r\n');
      const response = (await plain.toArray()).join('');
      expect(response).toMatch(/^HTTP\/1.1 200 /);
      expect(response).not.toMatch(/websocket|x-room/i);
    });
  });

  test.each([
    ['app-1.js', 'gzip, deflate, br', 'br'],
    ['app-1.js', 'gzip, br;q=0', 'gzip'],
    ['app-1.js', 'identity', null],
    ['font-1.woff2', 'gzip, br', null],
  ])('the asset %s with Accept-Encoding "%s" is sent as %s', async (name, accepted, encoding) => {
    const response = await send(`/assets/${name}`, { headers: { 'Accept-Encoding': accepted } });
    expect([response.headers.get('Content-Encoding'), await response.text()]).toEqual([encoding, `assets/${name}`]);
    const expected = name.endsWith('.js') ? ['text/javascript; charset=utf-8', 'Accept-Encoding'] : ['font/woff2', null];
    expect([response.headers.get('Content-Type'), response.headers.get('Vary')]).toEqual(expected);
  });

  test('pages get the security headers, but none that break popups, other origins or plain HTTP; the API keeps its own', async () => {
    for (const path of ['/', '/wallet']) {
      const { headers } = await send(path);
      for (const [name, value] of Object.entries(SECURITY_HEADERS)) expect(headers.get(name)).toBe(value);
      expect([...headers.keys()].filter((name) => /^cross-origin-|^strict-transport/.test(name))).toEqual([]);
    }
    handler.mockResolvedValue(new Response('<script></script>', { headers: { 'Content-Type': 'text/html' } }));
    expect((await send('/api/auth/google/callback')).headers.get('Content-Security-Policy')).toBeNull();
  });

  const noCache = 'no-cache, no-store, must-revalidate';
  test.each([
    ['/', 200, noCache, 'index.html'],
    ['/sw.js', 200, noCache, 'sw.js'],
    ['/assets/app-1.js', 200, 'public, max-age=31536000, immutable', 'assets/app-1.js'],
    ['/intro.mp4', 200, 'public, max-age=86400', 'intro.mp4'],
    ['/logo.svg', 200, 'public, max-age=0', 'logo.svg'],
    ['/assets', 200, noCache, 'index.html'],
    ['/register?oauth_handoff=a.b', 200, noCache, 'index.html'],
    ['/@old.handle', 200, noCache, 'index.html'],
    ['/assets/app-0.js', 404, null, 'Not Found'],
    ['/..%2f..%2f..%2fetc/passwd', 200, noCache, 'index.html'],
  ])('GET %s returns %i', async (path, status, cache, body) => {
    const response = await send(path);
    expect([response.status, response.headers.get('cache-control'), await response.text()]).toEqual([status, cache, body]);
  });
});

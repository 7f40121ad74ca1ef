import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { WorkerEnv } from '../worker/env.ts';
import { createHost, type Host } from './app.ts';
import { LocalRooms } from './rooms.ts';

type Entry = (request: Request, env: WorkerEnv) => Promise<Response>;

const entry = vi.fn<Entry>();
vi.mock('../worker/http.ts', () => ({ handleHttpRequest: (...call: Parameters<Entry>) => entry(...call) }));

const MEBIBYTE = 1024 * 1024;

describe('the host', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-host-'));
  const clientFolder = join(folder, 'dist');
  const rooms = new LocalRooms();
  let host: Host;
  let port: number;
  const send = (path: string, init?: RequestInit) => fetch(`http://localhost:${port}${path}`, init);

  beforeAll(async () => {
    mkdirSync(join(clientFolder, 'assets'), { recursive: true });
    for (const name of ['index.html', 'sw.js', 'logo.svg', 'intro.mp4', 'assets/app-1.js']) writeFileSync(join(clientFolder, name), name);
    host = await createHost({ env: { ENVIRONMENT: 'test' }, port: 3000, clientFolder, rooms });
    await new Promise<void>((resolve) => host.server.listen(0, '127.0.0.1', resolve));
    port = (host.server.address() as { port: number }).port;
  });
  afterAll(async () => {
    await host.close();
    rmSync(folder, { recursive: true });
  });
  beforeEach(() => {
    entry.mockReset();
  });

  test('hands on address, headers and the very bytes, and gives back what the entry says', async () => {
    const bytes = new Uint8Array([123, 34, 195, 169, 34, 58, 32, 49, 125, 10]);
    let seen: unknown;
    entry.mockImplementation(async (request, env) => {
      const { method, url, headers } = request;
      seen = [method, url, headers.get('x-signature'), headers.has('content-length'), env.ENVIRONMENT];
      const answer = new Response(await request.arrayBuffer(), { status: 201, headers: { 'Content-Type': 'video/mp4' } });
      answer.headers.append('Set-Cookie', 'a=1');
      answer.headers.append('Set-Cookie', 'b=2');
      return answer;
    });
    const headers = { 'Content-Type': 'application/json', 'X-Forwarded-Proto': 'https', 'X-Signature': 'é' };
    const answer = await send('/api/webhooks/a%2Fb?x=1&y=', { method: 'POST', headers, body: bytes });
    expect(seen).toEqual(['POST', `https://localhost:${port}/api/webhooks/a%2Fb?x=1&y=`, 'é', false, 'test']);
    expect([answer.status, answer.headers.getSetCookie(), answer.headers.get('content-type')]).toEqual([201, ['a=1', 'b=2'], 'video/mp4']);
    expect(new Uint8Array(await answer.arrayBuffer())).toEqual(bytes);
  });

  test('answers health itself, and a failing bridge with one plain refusal', async () => {
    expect(await (await send('/api/health/')).json()).toEqual({
      status: 'ok',
      service: 'Kelumi Server',
      environment: 'test',
      timestamp: expect.any(Number),
    });
    expect(entry).not.toHaveBeenCalled();
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const answer = await send('/apix', { headers: { 'X-Forwarded-Proto': 'https,http' } });
    log.mockRestore();
    expect([answer.status, await answer.json()]).toEqual([
      500,
      { success: false, error: { code: 'SERVER_ERROR', message: 'Invalid URL' } },
    ]);
  });

  test.each([
    ['an empty JSON body', 200, 'application/json', ''],
    ['a JSON list', 200, 'application/json; charset=utf-8', '[1]'],
    ['a bare JSON value', 400, 'application/json', '1'],
    ['half a JSON document', 400, 'application/json', '{"a":'],
    ['15 MiB of anything', 200, 'text/plain', 'x'.repeat(15 * MEBIBYTE)],
    ['one byte more', 413, 'text/plain', 'x'.repeat(15 * MEBIBYTE + 1)],
  ])('%s is answered %i', async (_, status, type, body) => {
    entry.mockImplementation(async (request) => Response.json((await request.text()).length));
    const answer = await send('/api/any', { method: 'POST', headers: { 'Content-Type': type }, body });
    expect(answer.status).toBe(status);
    expect(await answer.text()).toBe({ 200: String(body.length), 400: 'Bad Request', 413: 'Payload Too Large' }[status]);
  });

  test('an upload has no such limit and is passed on as it arrives', async () => {
    const firstIsRead = Promise.withResolvers<void>();
    entry.mockImplementation(async (request) => {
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
    const answer = await send('/api/posts/upload', { method: 'POST', body: slowVideo(), duplex: 'half' } as unknown as RequestInit);
    expect(await answer.json()).toBe(20 * MEBIBYTE);
  });

  test('a refused upload still hears why', async () => {
    entry.mockImplementation(async () => Response.json('no', { status: 401 }));
    const body = new Uint8Array(20 * MEBIBYTE);
    expect((await send('/api/posts/upload/multipart/part?partNumber=1', { method: 'POST', body })).status).toBe(401);
  });

  test.each([
    [200, 'gzip'],
    [206, null],
  ])('a picture answered with %i is packed as %s', async (status, encoding) => {
    entry.mockResolvedValue(new Response(new Uint8Array(4096), { status, headers: { 'Content-Type': 'image/bmp' } }));
    const answer = await send('/api/posts/media/a.bmp', { headers: { 'Accept-Encoding': 'gzip' } });
    expect([answer.headers.get('Content-Encoding'), (await answer.bytes()).length]).toEqual([encoding, 4096]);
  });

  test('a video is let go when its viewer left before the answer', async () => {
    const viewer = new AbortController();
    const left = new Promise((resolve) => host.server.once('request', (_, response) => response.once('close', resolve)));
    const cancel = vi.fn();
    entry.mockImplementation(async () => {
      viewer.abort();
      await left;
      return new Response(new ReadableStream({ cancel }), { headers: { 'Content-Type': 'video/mp4' } });
    });
    await expect(send('/api/posts/media/clip.mp4', { signal: viewer.signal })).rejects.toThrow();
    await vi.waitFor(() => expect(cancel).toHaveBeenCalled());
  });

  describe('live sockets', () => {
    const open = (room: string) => {
      entry.mockImplementation((request) => rooms.get(rooms.idFromName(room)).fetch(new Request('http://room/connect', request)));
      const socket = new WebSocket(`ws://localhost:${port}/api/messages/realtime`);
      const frames: string[] = [];
      socket.on('message', (frame) => frames.push(JSON.parse(String(frame)).type));
      return { socket, frames, ready: vi.waitFor(() => expect(frames).toEqual(['connection:ready'])) };
    };
    const publish = (room: string, type: string) =>
      rooms.get(room).fetch(new Request('http://room/publish', { method: 'POST', body: JSON.stringify({ type }) }));

    test('everyone in a room hears what is published there, and nobody else', async () => {
      const ada = open('c1');
      await ada.ready;
      const obi = open('c1');
      await obi.ready;
      const eve = open('c2');
      await eve.ready;
      ada.socket.send('{"type":"forged"}');
      await publish('c1', 'message:new');
      await publish('c2', 'typing:start');
      await vi.waitFor(() => expect(eve.frames).toHaveLength(2));
      expect([ada.frames[1], obi.frames[1], eve.frames[1]]).toEqual(['message:new', 'message:new', 'typing:start']);

      rooms.ping();
      obi.socket.terminate();
      await publish('c1', 'message:new');
      await vi.waitFor(() => expect(ada.frames).toHaveLength(3));
    });

    test('a refusal comes as an ordinary answer, and no answer names an upgrade', async () => {
      entry.mockImplementation(async () => Response.json({ code: 'UNAUTHORIZED' }, { status: 401 }));
      const socket = new WebSocket(`ws://localhost:${port}/api/messages/realtime`);
      const refusal = await new Promise((resolve) => {
        socket.on('unexpected-response', (_, answer) => answer.on('data', (body) => resolve([answer.statusCode, String(body)])));
      });
      expect(refusal).toEqual([401, '{"code":"UNAUTHORIZED"}']);

      entry.mockImplementation(async (request) => new Response(request.headers.get('upgrade')));
      const plain = connect(port, 'localhost');
      plain.end('GET /api/messages/realtime HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: close\r\n\r\n');
      const answer = (await plain.toArray()).join('');
      expect(answer).toMatch(/^HTTP\/1.1 200 /);
      expect(answer).not.toMatch(/websocket|x-room/i);
    });
  });

  const fresh = 'no-cache, no-store, must-revalidate';
  test.each([
    ['/', 200, fresh, 'index.html'],
    ['/sw.js', 200, fresh, 'sw.js'],
    ['/assets/app-1.js', 200, 'public, max-age=31536000, immutable', 'assets/app-1.js'],
    ['/intro.mp4', 200, 'public, max-age=86400', 'intro.mp4'],
    ['/logo.svg', 200, 'public, max-age=0', 'logo.svg'],
    ['/assets', 200, fresh, 'index.html'],
    ['/register?oauth_handoff=a.b', 200, fresh, 'index.html'],
    ['/assets/app-0.js', 404, null, 'Not Found'],
    ['/..%2f..%2f..%2fetc/passwd', 200, fresh, 'index.html'],
  ])('GET %s answers %i', async (path, status, cache, body) => {
    const answer = await send(path);
    expect([answer.status, answer.headers.get('cache-control'), await answer.text()]).toEqual([status, cache, body]);
  });
});

// Times the main roads of the API with a thousand and with a million posts, beside a bare HTTP server that returns the
// same bytes. Fills its databases on the first run, under BENCH_DIR or the system's folder for temporary files.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { KelumiDatabase } from '../src/server/db.ts';
import type { LocalD1Database } from '../src/server/localD1.ts';
import { handleHttpRequest } from '../src/worker/http.ts';
import { issueAuthSession } from '../src/worker/session.ts';
import { openFilled, READER } from './benchData.ts';

const ROUNDS = 300;
const WARM_UP = 50;
const MOST_TIMES_SLOWER = 2;
const SECRET = 'secret of the bench';
const PIN = '739164';

interface Road {
  name: string;
  /** Only pages are held to the bound: a write waits for the disk, which has its moods. */
  page?: boolean;
  request: (round: number) => Request;
}

/** The median time of each work. They take turns, so that whatever else the machine does meets all of them. */
async function medians(works: ((round: number) => Promise<unknown>)[]): Promise<number[]> {
  const times: number[][] = works.map(() => []);
  for (let round = 0; round < WARM_UP + ROUNDS; round += 1)
    for (const [index, work] of works.entries()) {
      const start = performance.now();
      await work(round);
      if (round >= WARM_UP) times[index]?.push(performance.now() - start);
    }
  return times.map((list) => list.sort((one, other) => one - other)[ROUNDS / 2] ?? 0);
}

/** The roads as one person walks them, who knows the same people in both databases. */
async function openRoads(database: LocalD1Database) {
  const env = { DB: database, JWT_SECRET: SECRET, APP_HOSTNAME: 'app.test' };
  const db = new KelumiDatabase(database);
  const reader = await db.findUserByUsername(READER);
  if (!reader) throw new Error('The database of the bench is not filled.');
  const token = await issueAuthSession(db, reader, SECRET, new Request('http://app.test'));

  const request = (path: string, body?: object) =>
    new Request(`http://app.test/api${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
    });
  const answer = async (sent: Request): Promise<string> => {
    const response = await handleHttpRequest(sent, env);
    const text = await response.text();
    if (!response.ok) throw new Error(`${sent.method} ${sent.url} answered ${response.status}: ${text}`);
    return text;
  };

  // An earlier run left a PIN and likes; a like counts only the first time.
  for (const table of ['wallet_pins', 'post_likes']) await db.change(`DELETE FROM ${table} WHERE user_id = ?`, reader.id);
  const { walletAuthToken } = JSON.parse(await answer(request('/wallet/pin/setup', { pin: PIN, confirmPin: PIN }))).data;
  const posts = await db.list<{ id: string; author_id: string }>('SELECT id, author_id FROM posts ORDER BY created_at DESC LIMIT 1000');
  const post = (round: number) => posts[round % posts.length] ?? { id: '', author_id: '' };
  const chat = await db.first<{ id: string }>('SELECT id FROM conversations WHERE rowid = 1');

  const roads: Road[] = [
    { name: 'Home feed page', page: true, request: () => request('/posts/feed?ranked=1') },
    { name: 'Reels page', page: true, request: () => request('/reels') },
    { name: 'Conversation page', page: true, request: () => request(`/messages/conversations/${chat?.id}/messages`) },
    { name: 'Like', request: (round) => request(`/posts/${post(round).id}/engagement`, { action: 'like', liked: true }) },
    { name: 'Tip', request: (round) => request('/wallet/tip', { creatorId: post(round).author_id, amountNaira: 1, walletAuthToken }) },
  ];
  return { roads, answer };
}

/** A server that returns these bytes and does nothing else: what an answer costs when nobody has to find it. */
async function serveBytes(bytes: string) {
  const server = createServer((_, response) => response.setHeader('Content-Type', 'application/json').end(bytes));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const close = () => {
    server.closeAllConnections();
    server.close();
  };
  return { fetchBytes: async () => (await fetch(address)).text(), close };
}

const folder = process.env.BENCH_DIR || join(tmpdir(), 'kelumi-bench');
console.log(`The databases lie in ${folder}.`);
const [few, many] = [await openRoads(openFilled(folder, 1_000)), await openRoads(openFilled(folder, 1_000_000))];

const rows: Record<string, Record<string, string>> = {};
for (const [index, road] of many.roads.entries()) {
  const sameRoad = few.roads[index] ?? road;
  const bare = await serveBytes(await many.answer(road.request(0)));
  const works = [
    (round: number) => few.answer(sameRoad.request(round)),
    (round: number) => many.answer(road.request(round)),
    bare.fetchBytes,
  ];
  const [small = 0, large = 0, bytes = 0] = await medians(works);
  bare.close();

  const tooSlow = road.page && large > small * MOST_TIMES_SLOWER;
  if (tooSlow) process.exitCode = 1;
  rows[road.name] = {
    '1,000 posts': `${small.toFixed(2)} ms`,
    '1,000,000 posts': `${large.toFixed(2)} ms`,
    growth: `${(large / small).toFixed(1)} x${tooSlow ? ' (too slow)' : ''}`,
    'bare HTTP server': `${bytes.toFixed(2)} ms`,
  };
}
console.table(rows);

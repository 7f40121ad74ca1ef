/*
 * Runs the demo script in a child process on a temporary folder, then checks the database, media
 * and secret that it left there, through the HTTP handler and with SQL. The login uses the handle
 * and password printed by the script, so its output is tested too. A second run on the same folder
 * must leave the database file byte for byte the same, so the order of first run, checks, closing
 * and second run matters.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { FileBucket } from '../../src/host/objectStore.ts';
import { LocalD1Database } from '../../src/server/localD1.ts';
import type { HomeFeedPage } from '../../src/shared/wire/posts.ts';
import { handleHttpRequest } from '../../src/worker/http.ts';

const folder = mkdtempSync(join(tmpdir(), 'kelumi-demo-'));
afterAll(() => rmSync(folder, { recursive: true }));

const fill = () =>
  spawnSync(process.execPath, ['scripts/demo.ts'], { env: { ...process.env, NODE_ENV: '', DATA_DIR: folder }, encoding: 'utf8' });

test('fills an empty folder with working accounts, media and balances, and then leaves it as it is', async () => {
  const first = fill();
  expect(first.stderr).toBe('');
  // Without a match both values fall back to an empty string, so the login check fails instead of
  // the destructuring.
  const [, handle = '', password = ''] = /\n {2}(\w+) .*\nPassword of all: (\S+)/s.exec(first.stdout) ?? [];

  const database = new LocalD1Database(join(folder, 'kelumi.db'));
  const env = {
    DB: database,
    MEDIA_BUCKET: new FileBucket(join(folder, 'media')),
    JWT_SECRET: readFileSync(join(folder, 'jwt-secret'), 'utf8'),
  };
  const api = (path: string, init?: RequestInit) => handleHttpRequest(new Request(new URL(path, 'http://127.0.0.1:4200'), init), env);
  const login = await api('/api/auth/login', { method: 'POST', body: JSON.stringify({ username: handle, password }) });
  expect(login.status).toBe(200);

  // Media URLs must work on any port.
  const { data } = (await (await api('/api/posts/feed')).json()) as { data: HomeFeedPage };
  expect(data.posts.length).toBeGreaterThan(9);
  // A blob takes its type from the response's Content-Type, so an error reply in JSON fails here.
  for (const url of data.posts.flatMap((post) => [...post.mediaUrls, post.creator.avatar]))
    expect((await (await api(url)).blob()).type).toMatch(/^(image|video)/);

  // The prefix '/api/posts/media/' has 17 characters. NULL sorts first and stands for comments
  // with text alone; an attachment URL of any other form would add a row.
  const attachments = database.engine.prepare(
    'SELECT DISTINCT substr(COALESCE(audio_url, media_url), 1, 17) AS start FROM post_comments ORDER BY start',
  );
  expect(attachments.all()).toEqual([{ start: null }, { start: '/api/posts/media/' }]);

  // Each balance must equal what came in less fees, minus what went out. The CASE tests the
  // recipient first, so a row with the user on both sides counts as income.
  const mismatchedWallets = database.engine.prepare(
    `SELECT user_id FROM wallets w WHERE user_id <> 'kelumi_treasury' AND balance_kobo <> (SELECT COALESCE(SUM(
       CASE WHEN recipient_user_id = w.user_id THEN amount_kobo - fee_kobo ELSE -amount_kobo END), 0)
     FROM financial_transactions WHERE w.user_id IN (sender_user_id, recipient_user_id))`,
  );
  expect(mismatchedWallets.all()).toEqual([]);
  const { people } = database.engine.prepare('SELECT COUNT(*) AS people FROM users').get() ?? {};
  database.close();
  // PEOPLE has twelve entries and the database one account more, so adding a person changes this
  // number.
  expect(people).toBe(13);

  // So that `npm run demo && npm start` always works.
  const stored = () => readFileSync(join(folder, 'kelumi.db')).toString('base64');
  const before = stored();
  const second = fill();
  expect(second).toMatchObject({ status: 0, stderr: '' });
  expect(second.stdout).toMatch(`sign in as "${handle}" with the password "${password}".\n`);
  // Comparing outside `expect` keeps a failure from printing two whole databases.
  expect(stored() === before, 'the database changed').toBe(true);
});

/*
 * Runs the real server as child processes and checks it from outside, through HTTP responses, exit
 * statuses, log lines and files on disk. The tests share one temporary folder, which is also the
 * working directory of the servers, and each takes its own data folder inside it. A test starts a
 * host, waits for its port, sends requests and then signals it. Children that have not closed stay
 * in a shared set, so that the final cleanup can kill what a failed test left behind.
 */
import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { promisify } from 'node:util';
import { afterAll, describe, expect, test } from 'vitest';

describe('the server process', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-server-'));
  const running = new Set<ChildProcess>();
  afterAll(() => {
    for (const server of running) server.kill('SIGKILL');
    rmSync(folder, { recursive: true });
  });

  /** Starts the real server and waits until it logs its URL or exits. Once `ended` resolves, `lines` holds all of its output. */
  async function start(environment: Record<string, string>, { inShell = false } = {}) {
    // The environment is built from scratch, so settings of the developer's shell cannot change a
    // result. Port 0 lets the system pick a free port, which allows several hosts at once.
    const env = { PATH: process.env.PATH, NODE_ENV: 'production', PORT: '0', ...environment };
    const command = [process.execPath, join(import.meta.dirname, '../../server.ts')] as const;
    // The shell receives the two parts of the command as $0 and $1, runs the host in the
    // background and waits. Killing the shell therefore leaves the host running without its
    // parent.
    const [program, ...args] = inShell ? ['sh', '-c', '"$0" "$1" & wait', ...command] : command;
    const server = spawn(program, args, { cwd: folder, env });
    running.add(server);
    // The close event comes after the output streams have ended, whereas exit can come before the
    // last lines are read. The status is null if a signal killed the process.
    const ended = once(server, 'close').then(([status]) => {
      running.delete(server);
      return status;
    });
    const lines: string[] = [];
    const port = await new Promise<string | undefined>((resolve) => {
      for (const output of [server.stdout, server.stderr]) {
        createInterface(output).on('line', (line) => {
          lines.push(line);
          if (line.includes('Running on')) resolve(line.split(':').at(-1));
        });
      }
      // A promise settles once, so this has an effect only if the process ends before it logs a
      // URL. The port is then undefined.
      ended.then(() => resolve(undefined));
    });
    return { server, ended, lines, port, url: `http://127.0.0.1:${port}` };
  }

  /** Returns the session token of a new account. */
  async function register(url: string, username: string): Promise<string> {
    const password = 'correct horse';
    const body = JSON.stringify({ username, password, confirmPassword: password, birth_date: '1995-05-05', gender: 'female' });
    const response = await fetch(`${url}/api/auth/register`, { method: 'POST', body });
    // Comparing the pair shows the response text when the status is wrong. The clone is needed
    // because a body can be read only once.
    expect([response.status, await response.clone().text()]).toEqual([201, expect.anything()]);
    return ((await response.json()) as { data: { token: string } }).data.token;
  }

  test('acknowledged writes survive a kill during concurrent requests', async () => {
    const data = { DATA_DIR: join(folder, 'data') };
    mkdirSync(data.DATA_DIR);
    const first = await start(data);
    // The mask keeps the permission bits of group and others: mode 0o600 gives 0, while 0o644
    // would give 0o044.
    for (const name of ['kelumi.db', 'kelumi.db-wal', 'jwt-secret']) expect(statSync(join(data.DATA_DIR, name)).mode & 0o077).toBe(0);
    const tokens: string[] = [];
    const writers = Array.from({ length: 4 }, async (_, writer) => {
      // The loop has no exit of its own: a writer ends when its request fails because the server
      // is gone.
      for (let count = 0; ; count++) {
        tokens.push(await register(first.url, `writer${writer}n${count}`));
        // The equality holds for one push, so the kill is sent once, while the other writers may
        // have requests under way. Responses that still arrive can take the count past 20.
        if (tokens.length === 20) first.server.kill('SIGKILL');
      }
    });
    await Promise.allSettled(writers);
    await first.ended;
    expect(tokens.length).toBeGreaterThanOrEqual(20);

    const second = await start(data);
    // A token is recorded only after its 201 response, so each one here stands for a write the
    // killed process had confirmed.
    for (const token of tokens) {
      const response = await fetch(`${second.url}/api/auth/sessions`, { headers: { Authorization: `Bearer ${token}` } });
      expect(response.status).toBe(200);
    }
    second.server.kill('SIGTERM');
    expect(await second.ended).toBe(0);
  });

  test('hosts that start together on a new folder share it, and a host started from its backup has all of it', async () => {
    const data = { DATA_DIR: join(folder, 'shared') };
    const hosts = await Promise.all([start(data), start(data), start(data)]);
    const [first] = hosts;
    const headers = { Authorization: `Bearer ${await register(first.url, 'ada')}` };
    const form = new FormData();
    form.set('postId', 'post_1');
    form.set('index', '0');
    form.set('file', new File([readFileSync('public/avatars/amara.jpg')], 'amara.jpg', { type: 'image/jpeg' }));
    const uploaded = await fetch(`${first.url}/api/posts/upload`, { method: 'POST', headers, body: form });
    const { key } = ((await uploaded.json()) as { data: { key: string } }).data;

    const backups = join(folder, 'backups');
    // The backup runs while all three hosts have the folder open.
    const backUp = (DATA_DIR: string) =>
      promisify(execFile)(process.execPath, ['scripts/backup.ts', backups], { env: { PATH: process.env.PATH, DATA_DIR } });
    const { stdout } = await backUp(data.DATA_DIR);
    // This failing run comes before the backups are listed, so the listing also proves that it
    // left no folder behind.
    await expect(backUp(join(folder, 'nothing'))).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining('has no database') });
    const [name = '', ...others] = readdirSync(backups);
    const copy = join(backups, name);
    expect([stdout, others]).toEqual([`The backup is in ${copy}\n`, []]);
    // The empty path joins to the backup folder itself, so its own mode is checked too.
    for (const path of ['', 'kelumi.db', 'jwt-secret']) expect(statSync(join(copy, path)).mode & 0o077).toBe(0);

    hosts.push(await start({ DATA_DIR: copy }));
    for (const { url, server, ended } of hosts) {
      expect((await fetch(`${url}/api/auth/sessions`, { headers })).status).toBe(200);
      expect((await fetch(`${url}/api/posts/media/${key}`)).status).toBe(200);
      server.kill('SIGTERM');
      expect(await ended).toBe(0);
    }
  });

  test('a host whose npm was killed stops', async () => {
    // The variable imitates a start through npm, with the shell in the place of the npm process.
    const { server, ended, lines } = await start({ DATA_DIR: join(folder, 'npm'), npm_lifecycle_event: 'start' }, { inShell: true });
    server.kill('SIGKILL');
    // The output of the shell ends with the host.
    await ended;
    expect(lines.at(-1)).toContain('npm has ended');
  });

  test('development mode serves the sources but not the data folder', async () => {
    mkdirSync(join(folder, 'src'));
    writeFileSync(join(folder, 'src/page.js'), 'export {};');
    // The relative path puts the data folder inside the working directory, next to the sources
    // that are served. The requests below try it by plain path, with Vite's raw query and through
    // its absolute file prefix.
    const { url, server, ended } = await start({ NODE_ENV: 'development', DATA_DIR: 'private' });
    expect((await fetch(`${url}/src/page.js`)).status).toBe(200);
    for (const path of ['/private/kelumi.db', '/private/jwt-secret', '/private/jwt-secret?raw', `/@fs${folder}/private/jwt-secret`]) {
      expect([403, 404], path).toContain((await fetch(url + path)).status);
    }
    server.kill('SIGTERM');
    await ended;
  });

  test.each([
    ['', true],
    ['https://kelumi.test', false],
  ])('in production with APP_URL "%s", a warning is logged: %s', async (APP_URL, warns) => {
    const { server, ended, lines } = await start({ DATA_DIR: join(folder, 'warning'), APP_URL });
    server.kill('SIGTERM');
    expect(await ended).toBe(0);
    // The lines are searched after the process has ended, so a missing warning cannot merely be
    // late.
    expect(lines.some((line) => line.includes('APP_URL is not set'))).toBe(warns);
  });

  test('a failed start logs one line and exits with status 1', async () => {
    const first = await start({ DATA_DIR: join(folder, 'first') });
    const damaged = join(folder, 'damaged');
    mkdirSync(damaged);
    writeFileSync(join(damaged, 'kelumi.db'), 'no database'.repeat(100));
    // The first case has its own data folder, so that only the port collides. The disk reserve
    // case needs one because the reserve is not read without DATA_DIR.
    for (const [environment, reason] of [
      [{ DATA_DIR: join(folder, 'second'), PORT: first.port ?? '' }, 'EADDRINUSE'],
      [{ PORT: 'http' }, 'PORT must be a number'],
      [{ DATA_DIR: join(folder, 'second'), DISK_RESERVE_MB: '1G' }, 'DISK_RESERVE_MB must be'],
      [{ APP_URL: 'app.kelumi.test' }, 'APP_URL must begin with'],
      [{ SMTP_URL: 'mail.kelumi.test:587' }, 'SMTP_URL must begin with'],
      [{ APP_HOSTNAME: 'https://app.kelumi.test' }, 'APP_HOSTNAME must be a host name'],
      [{ DATA_DIR: damaged }, `The database ${damaged}/kelumi.db cannot be opened: file is not a database`],
    ] as const) {
      const { ended, lines } = await start(environment);
      expect(await ended).toBe(1);
      // The array has one element, so a stack trace or any further line of output fails the test.
      expect(lines).toEqual([expect.stringMatching(`^\\[Kelumi Server\\] Could not start: .*${reason}`)]);
    }
    first.server.kill('SIGINT');
    expect(await first.ended).toBe(0);
  });
});

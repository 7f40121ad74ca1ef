// Times the API's lists and writes over HTTP: the built host with a thousand and with a million posts, and a bare server that
// returns the same bytes. The seeded databases are cached in BENCH_DIR, by default in the system's temporary folder.
//
//   --checkout <folder>   time the build in another checkout
//   --only <regex>        time only the routes whose name matches
//   --community           find out how many people can use the host at the same time, with a million posts
//   --people <numbers>    the numbers of people to try, such as 500,700,900; the first of them come at once
//   --idle <number>       how many idle connections the proxy in front keeps; the README configures 1024
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { closeSync, copyFileSync, fsyncSync, mkdirSync, mkdtempSync, openSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { playCommunity } from './bench/community.ts';
import { seededDatabase } from './bench/data.ts';
import { medianLatencies, requestsPerSecond, send } from './bench/load.ts';
import { openRoutes } from './bench/routes.ts';
import { startTable } from './bench/table.ts';

const WARM_UP_MS = 400;
const LATENCY_MS = 800;
const THROUGHPUT_MS = 1000;
const MAX_GROWTH = 2;

const { values: options } = parseArgs({
  options: {
    checkout: { type: 'string', default: join(import.meta.dirname, '..') },
    only: { type: 'string', default: '' },
    community: { type: 'boolean' },
    people: { type: 'string', default: '900,1000,1100,1200,1300,1400,1500' },
    idle: { type: 'string', default: '1024' },
  },
});
const cache = process.env.BENCH_DIR || join(tmpdir(), 'kelumi-bench');
mkdirSync(cache, { recursive: true });
const scratch = mkdtempSync(join(cache, 'run-'));
const servers: ChildProcess[] = [];

process.on('exit', () => {
  for (const server of servers) server.kill('SIGKILL');
  rmSync(scratch, { recursive: true, force: true });
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1));

/** Starts a server in its own process and waits for the port that it prints. */
async function startServer(script: string, env: Record<string, string> = {}) {
  const server = spawn(process.execPath, ['--import', join(import.meta.dirname, 'bench/hostUsage.ts'), script], {
    cwd: options.checkout,
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  servers.push(server);
  const { promise, resolve: listening, reject } = Promise.withResolvers<number>();
  server.stdout?.on('data', (chunk) => {
    const port = /Running on http:\S+:(\d+)/.exec(String(chunk))?.[1];
    if (port) listening(Number(port));
  });
  once(server, 'exit').then(() => reject(new Error(`${script} exited before it was listening.`)), reject);
  return { port: await promise, process: server };
}

/** Runs the host on a copy of the seeded database, so that every run starts from the same data. */
async function startHost(posts: number) {
  const seed = await seededDatabase(cache, posts);
  const dataDir = mkdtempSync(join(scratch, 'data-'));
  const databasePath = join(dataDir, 'kelumi.db');
  copyFileSync(seed, databasePath);
  // Otherwise the system would flush the copy in the middle of the measurements.
  const file = openSync(databasePath, 'r+');
  fsyncSync(file);
  closeSync(file);
  const env = { DATA_DIR: dataDir, PORT: '0', APP_URL: 'http://localhost' };
  return { databasePath, ...(await startServer(resolve(options.checkout, 'dist-server/server.js'), env)) };
}

async function timeRoutes(): Promise<void> {
  const openHost = async (posts: number) => {
    const { port, databasePath } = await startHost(posts);
    return { port, routes: await openRoutes(port, databasePath) };
  };
  const targetOf = ({ port, routes }: Awaited<ReturnType<typeof openHost>>, name: string) => {
    const route = routes[name];
    if (!route) throw new Error(`Unknown route: ${name}`);
    let sent = 0;
    return () => send(port, route(sent++));
  };
  const [smallHost, largeHost] = [await openHost(1_000), await openHost(1_000_000)];
  const { port: barePort } = await startServer(join(import.meta.dirname, 'bench/bareServer.ts'));

  // Lets the JIT compile the code that all routes share before the first one is timed.
  await Promise.all([smallHost, largeHost].map((host) => requestsPerSecond(targetOf(host, 'Home, ranked'), 10 * WARM_UP_MS)));

  const printRow = startTable(['route', '1k posts, ms', '1M posts, ms', 'growth', 'bare, ms', '1M posts, req/s', 'bare, req/s'], 30);
  const tooSlow: string[] = [];
  for (const [name, route] of Object.entries(largeHost.routes)) {
    if (!new RegExp(options.only, 'i').test(name)) continue;
    const [small, large] = [targetOf(smallHost, name), targetOf(largeHost, name)];
    await send(barePort, { method: 'PUT', path: '/', body: JSON.parse(String(await large())) });
    const bare = () => send(barePort, route(0));

    await Promise.all([small, large, bare].map((target) => requestsPerSecond(target, WARM_UP_MS)));
    const [smallMs = 0, largeMs = 0, bareMs = 0] = await medianLatencies([small, large, bare], LATENCY_MS);
    const rates = [await requestsPerSecond(large, THROUGHPUT_MS), await requestsPerSecond(bare, THROUGHPUT_MS / 2)];

    const growth = largeMs / smallMs;
    if (growth > MAX_GROWTH) tooSlow.push(name);
    printRow([
      name,
      smallMs.toFixed(2),
      largeMs.toFixed(2),
      `${growth.toFixed(1)}x`,
      bareMs.toFixed(2),
      ...rates.map((rate) => rate.toFixed(0)),
    ]);
  }

  if (tooSlow.length === 0) return;
  console.error(`\nMore than ${MAX_GROWTH} times slower with a million posts: ${tooSlow.join('; ')}.`);
  process.exitCode = 1;
}

if (options.community) {
  const steps = options.people.split(',').map(Number);
  await playCommunity({ host: await startHost(1_000_000), steps, idleConnections: Number(options.idle) });
} else await timeRoutes();
process.exit();

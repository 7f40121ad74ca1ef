// The benchmark's community: more and more people use the host at the same time, until /api/health takes too long. It begins
// with a rush: the first of them open the app at once, as after a restart.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { setTimeout as sleep } from 'node:timers/promises';
import { READER } from './data.ts';
import type { HostUsage } from './hostUsage.ts';
import type { Joining, Report } from './people.ts';
import { startTable } from './table.ts';

const PROCESSES = 4;
const SETTLE_MS = 5_000;
const MEASURE_MS = 20_000;
const MAX_HEALTH_MS = 250;

interface CommunityOptions {
  host: { port: number; process: ChildProcess; databasePath: string };
  /** The numbers of people to try, in ascending order. */
  steps: number[];
  /** How many idle connections the proxy keeps. */
  idleConnections: number;
}

async function ask<Reply>(process: ChildProcess, message: Joining | 'open' | 'report' | 'usage'): Promise<Reply> {
  const reply = once(process, 'message');
  process.send(message);
  return (await reply)[0];
}

/** Gives this many ordinary users the password of the benchmark, and returns their handles. */
function usersWithPassword(databasePath: string, count: number): string[] {
  const database = new DatabaseSync(databasePath, { timeout: 10_000 });
  const sql = `UPDATE users SET password_hash = (SELECT password_hash FROM users WHERE username = ?)
    WHERE rowid BETWEEN 1001 AND ? RETURNING username`;
  const users = database.prepare(sql).all(READER, 1000 + count);
  database.close();
  return users.map(({ username }) => String(username));
}

/** Counts the writes that the host acknowledged and does not have. */
function countLost(databasePath: string, reports: Report[]): number {
  const database = new DatabaseSync(databasePath);
  let lost = 0;
  for (const table of ['post_comments', 'direct_messages', 'posts'] as const) {
    const ids = JSON.stringify(reports.flatMap(({ stored }) => stored[table]));
    lost += Number(database.prepare(`SELECT COUNT(*) AS n FROM json_each(?) WHERE value NOT IN (SELECT id FROM ${table})`).get(ids)?.n);
  }
  database.close();
  return lost;
}

/** Prints a row for each step, up to the first at which the 99th percentile of /api/health is too high. */
export async function playCommunity({ host, steps, idleConnections }: CommunityOptions): Promise<void> {
  const users = usersWithPassword(host.databasePath, Math.max(...steps));
  const processes = Array.from({ length: PROCESSES }, () => fork(join(import.meta.dirname, 'people.ts')));
  const reports: Report[] = [];
  const measure = async () => {
    const usage = await ask<HostUsage>(host.process, 'usage');
    const current = await Promise.all(processes.map((process) => ask<Report>(process, 'report')));
    reports.push(...current);
    return { usage, current };
  };

  const printRow = startTable(['people', 'requests/s', 'host busy', 'CPU ms/request', 'health p50, ms', 'health p99, ms', 'failed'], 12);
  /** Prints a row and returns the 99th percentile of /api/health. */
  const time = async (name: string, begin?: () => Promise<unknown>) => {
    const { usage: before } = await measure();
    await begin?.();
    await sleep(MEASURE_MS);
    const { usage: after, current } = await measure();

    const responses = current.reduce((sum, report) => sum + report.responses, 0);
    const health = current.flatMap((report) => report.health).sort((a, b) => a - b);
    const percentile = (share: number) => health[Math.floor(health.length * share)] ?? Number.POSITIVE_INFINITY;
    const elapsedMs = after.clockMs - before.clockMs;
    printRow([
      name,
      ((responses / elapsedMs) * 1000).toFixed(0),
      `${(((after.busyMs - before.busyMs) / elapsedMs) * 100).toFixed(0)} %`,
      ((after.cpuMs - before.cpuMs) / responses).toFixed(2),
      percentile(0.5).toFixed(0),
      percentile(0.99).toFixed(0),
      String(current.flatMap((report) => report.failures).length),
    ]);
    return percentile(0.99);
  };

  const openApps = () => Promise.all(processes.map((process) => ask(process, 'open')));
  for (const people of steps) {
    const joining = users.splice(0, people - (steps[steps.indexOf(people) - 1] ?? 0));
    await Promise.all(
      processes.map((process, index) => {
        const usernames = joining.filter((_, position) => position % PROCESSES === index);
        return ask(process, { port: host.port, idleConnections: Math.ceil(idleConnections / PROCESSES), usernames });
      }),
    );
    if (people === steps[0]) await time(`${people} at once`, openApps);
    else await openApps();
    await sleep(SETTLE_MS);
    if ((await time(String(people))) > MAX_HEALTH_MS) break;
  }
  await measure();

  for (const process of processes) process.kill();
  // Without a warning, so that only what is on the disk counts.
  const exit = once(host.process, 'exit');
  host.process.kill('SIGKILL');
  await exit;
  const stored = reports.flatMap((report) => Object.values(report.stored).flat()).length;
  console.log(`\nOf ${stored} acknowledged comments, messages and posts, ${countLost(host.databasePath, reports)} were lost.`);
  const failures = Map.groupBy(
    reports.flatMap((report) => report.failures),
    (text) => text.replace(/\w*\d{4,}\w*/g, '…').slice(0, 200),
  );
  for (const [text, { length }] of failures) console.log(`${length} x ${text}`);
}

import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, describe } from 'vitest';
import { findBrowser } from '../scripts/findBrowser.ts';

const executablePath = findBrowser();
if (!executablePath) {
  const missing = 'No Chromium was found (setting CHROMIUM, or "chromium" in the search path)';
  if (process.env.CI) throw new Error(`${missing}, and CI needs it.`);
  console.warn(`${missing}: the browser tests are skipped.`);
}

const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true } satisfies BrowserContextOptions;

export interface Surroundings {
  /** A fresh visitor on a phone; what goes wrong on the page is collected in `errors`. */
  visit(path?: string): Promise<{ page: Page; errors: string[] }>;
}

/** Tests in a real browser, skipped where there is none. `serve` gives the address and the way to end it. */
export function describeInBrowser(
  name: string,
  serve: () => Promise<{ address: string; stop(): Promise<unknown> }>,
  tests: (surroundings: Surroundings) => void,
): void {
  describe.skipIf(!executablePath)(name, () => {
    let browser: Browser;
    let served: Awaited<ReturnType<typeof serve>>;
    beforeAll(async () => {
      served = await serve();
      browser = await chromium.launch({ executablePath });
    });
    afterAll(async () => {
      await browser?.close();
      await served?.stop();
    });
    tests({
      async visit(path = '/') {
        const page = await browser.newPage(PHONE);
        const errors: string[] = [];
        page.on('pageerror', (error) => errors.push(error.message));
        await page.goto(served.address + path);
        return { page, errors };
      },
    });
  });
}

function addressOf(server: ChildProcess): Promise<string> {
  return new Promise((resolve, reject) => {
    server.once('exit', (status) => reject(new Error(`The server ended with status ${status}.`)));
    createInterface({ input: server.stdout as NodeJS.ReadableStream }).on('line', (line) => {
      const port = /Running on .*:(\d+)/.exec(line)?.[1];
      if (port) resolve(`http://localhost:${port}`);
    });
  });
}

type Settings = Record<string, string | undefined>;

/** The built product on a port of its own with the given settings. Its data directory is empty unless `fill` puts something there. */
export async function serveProduct(settings: Settings = {}, fill?: (settings: Settings) => void) {
  if (!existsSync('dist-server/built')) throw new Error('There is no build to test; its failure stands at the head of this output.');
  const data = mkdtempSync(join(tmpdir(), 'kelumi-e2e-'));
  const env = { ...process.env, ...settings, PORT: '0', DATA_DIR: data };
  fill?.(env);
  const server = spawn(process.execPath, ['dist-server/server.js'], { env, stdio: ['ignore', 'pipe', 'inherit'] });
  return {
    address: await addressOf(server),
    /** Where mails lie, too. */
    data,
    async stop() {
      server.kill();
      if (server.exitCode === null) await once(server, 'exit');
      rmSync(data, { recursive: true, force: true });
    },
  };
}

/** The product with the small world of the demo in it. */
export const serveDemo = () =>
  serveProduct({}, (env) => {
    const { status } = spawnSync(process.execPath, ['scripts/demo.ts'], { env, stdio: ['ignore', 'ignore', 'inherit'] });
    if (status !== 0) throw new Error('The demo could not be filled.');
  });

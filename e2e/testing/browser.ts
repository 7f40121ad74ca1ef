import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, describe, onTestFinished } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser.ts';
import { NEWER_BUILT_INS, removeBuiltIns } from './oldestBrowser.ts';

const executablePath = findBrowser();
if (!executablePath) {
  const missing = 'No Chromium was found (setting CHROMIUM, or "chromium" in the search path)';
  if (process.env.CI) throw new Error(`${missing}, and CI needs it.`);
  console.warn(`${missing}: the browser tests are skipped.`);
}

const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true } satisfies BrowserContextOptions;

const FAKE_CAMERA = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/** The client calls these routes, but this server does not have them. */
const MISSING_ROUTES = /\/api\/(subscriptions|creator-interaction|growth|support|blog)\b/;

export interface BrowserHelpers {
  /**
   * Opens `path` in a fresh, phone-sized browser context. `errors` collects the page's uncaught exceptions, and `logged` the
   * errors on its console, where the browser also reports failed requests. The page lacks what the oldest supported browsers lack.
   */
  visit(path?: string): Promise<{ page: Page; errors: string[]; logged: string[] }>;
}

/** A suite that runs in Chromium against the server that `serve` starts. Skipped when Chromium is not installed. */
export function describeInBrowser(
  name: string,
  serve: () => Promise<{ origin: string; stop(): Promise<unknown> }>,
  tests: (helpers: BrowserHelpers) => void,
): void {
  describe.skipIf(!executablePath)(name, () => {
    let browser: Browser;
    let served: Awaited<ReturnType<typeof serve>>;
    beforeAll(async () => {
      served = await serve();
      browser = await chromium.launch({ executablePath, args: FAKE_CAMERA });
    });
    afterAll(async () => {
      await browser?.close();
      await served?.stop();
    });
    tests({
      async visit(path = '/') {
        const page = await browser.newPage(PHONE);
        // A page left open keeps animating and polling, which slows down the tests after it.
        onTestFinished(() => page.close());
        await page.addInitScript(removeBuiltIns, NEWER_BUILT_INS);
        const errors: string[] = [];
        page.on('pageerror', (error) => errors.push(error.message));
        const logged: string[] = [];
        page.on('console', (message) => {
          const { url } = message.location();
          if (message.type() === 'error' && !MISSING_ROUTES.test(url)) logged.push(`${message.text()} (${url})`);
        });
        await page.goto(served.origin + path);
        return { page, errors, logged };
      },
    });
  });
}

function waitForOrigin(server: ChildProcess): Promise<string> {
  return new Promise((resolve, reject) => {
    server.once('exit', (status) => reject(new Error(`The server ended with status ${status}.`)));
    createInterface({ input: server.stdout as NodeJS.ReadableStream }).on('line', (line) => {
      const port = /Running on .*:(\d+)/.exec(line)?.[1];
      if (port) resolve(`http://localhost:${port}`);
    });
  });
}

type Settings = Record<string, string | undefined>;

/** Starts the built server on a free port, with a temporary data directory that `seed` can fill first. `folder` holds the client's `dist`. */
export async function serveProduct(settings: Settings = {}, seed?: (settings: Settings) => void, folder = '.') {
  if (!existsSync('dist-server/built')) throw new Error('There is no build to test; see the build error at the top of this output.');
  const data = mkdtempSync(join(tmpdir(), 'kelumi-e2e-'));
  const env = { ...process.env, ...settings, PORT: '0', DATA_DIR: data };
  seed?.(env);
  const server = spawn(process.execPath, [resolve('dist-server/server.js')], { env, cwd: folder, stdio: ['ignore', 'pipe', 'inherit'] });
  return {
    origin: await waitForOrigin(server),
    /** The data directory. Sent mail is written to its "mail" folder. */
    data,
    async stop() {
      server.kill();
      if (server.exitCode === null) await once(server, 'exit');
      rmSync(data, { recursive: true, force: true });
    },
  };
}

/** Starts the built server with the demo data. */
export const serveDemo = (settings: Settings = {}, folder?: string) => {
  const seed = (env: Settings) => {
    const { status } = spawnSync(process.execPath, ['scripts/demo.ts'], { env, stdio: ['ignore', 'ignore', 'inherit'] });
    if (status !== 0) throw new Error('Seeding the demo data failed.');
  };
  return serveProduct(settings, seed, folder);
};

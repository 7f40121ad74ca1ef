import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { type Browser, type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, describe, inject, onTestFinished } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser.ts';
import { drawFewFrames } from './fewFrames.ts';
import { NEWER_BUILT_INS, removeBuiltIns } from './oldestBrowser.ts';

const executablePath = findBrowser();
if (!executablePath) {
  const missing = 'No Chromium was found (setting CHROMIUM, or "chromium" in the search path)';
  if (process.env.CI) throw new Error(`${missing}, and CI needs it.`);
  console.warn(`${missing}: the browser tests are skipped.`);
}

const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true } satisfies BrowserContextOptions;

/** Only catches a hang: on a busy machine, a step can take ten times as long as usual. */
const STEP_TIMEOUT_MS = 60_000;

const FLAGS = [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  // Several browsers run at once, so helper threads for each page's scripts would only cost time.
  '--js-flags=--single-threaded',
  '--webgl-antialiasing-mode=none',
  // One process for all pages of a browser context, which `endVisit` keeps for the next test.
  '--renderer-process-limit=1',
];

/** The client calls these routes, but this server does not have them. */
const MISSING_ROUTES = /\/api\/(subscriptions|creator-interaction|growth|support|blog)\b/;

export interface BrowserHelpers {
  /**
   * Opens `path`, or else a page that costs nothing, in a phone-sized browser context without stored data. `errors` collects the page's
   * uncaught exceptions, and `logged` the errors on its console, where the browser also reports failed requests. The page lacks what the
   * oldest supported browsers lack.
   */
  visit(path?: string): Promise<{ page: Page; errors: string[]; logged: string[] }>;
}

/** Shared by the test files of a worker, and closed with it. */
let browser: Browser | undefined;

/** The blank pages of the browser contexts that no test uses. */
const idlePages: Page[] = [];

/**
 * Closes a test's pages, forgets what they stored and leaves a blank page for the next test. As that is opened first, the browser keeps
 * the process, where the app's scripts are already compiled: the next test loads the app with two thirds of the work.
 */
async function endVisit(context: BrowserContext, origin: string): Promise<void> {
  const blank = await context.newPage();
  // A fake clock cannot be removed.
  if (!(await blank.evaluate(() => String(setTimeout).includes('[native code]')))) return context.close();
  await Promise.all(context.pages().map((page) => page !== blank && page.close()));
  await context.setOffline(false);
  const session = await context.newCDPSession(blank);
  await session.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  await session.send('Network.clearBrowserCache');
  await session.detach();
  idlePages.push(blank);
}

/** A suite that runs in Chromium against the server that `serve` starts. Skipped when Chromium is not installed. */
export function describeInBrowser(
  name: string,
  serve: () => Promise<{ origin: string; stop(): Promise<unknown> }>,
  tests: (helpers: BrowserHelpers) => void,
): void {
  describe.skipIf(!executablePath)(name, () => {
    let served: Awaited<ReturnType<typeof serve>>;
    beforeAll(async () => {
      served = await serve();
      browser ??= await chromium.launch({ executablePath, args: FLAGS });
    });
    afterAll(() => served?.stop());
    tests({
      async visit(path = '/api/health') {
        const page = idlePages.pop() ?? (await (await (browser as Browser).newContext(PHONE)).newPage());
        // A page left open would also keep animating and polling, which slows down the tests after it.
        onTestFinished(() => endVisit(page.context(), served.origin));
        page.setDefaultTimeout(STEP_TIMEOUT_MS);
        await page.addInitScript(removeBuiltIns, NEWER_BUILT_INS);
        await page.addInitScript(drawFewFrames);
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

interface Product {
  /** A data folder to start with. It is copied. */
  startWith?: string;
  /** The folder that holds the client's `dist`. */
  folder?: string;
}

/** Starts the built server on a free port, with a temporary data directory. */
export async function serveProduct(settings: Settings = {}, { startWith, folder = '.' }: Product = {}) {
  if (!existsSync('dist-server/built')) throw new Error('There is no build to test; see the build error at the top of this output.');
  const data = mkdtempSync(join(tmpdir(), 'kelumi-e2e-'));
  if (startWith) cpSync(startWith, data, { recursive: true });
  const env = { ...process.env, ...settings, PORT: '0', DATA_DIR: data };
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
export function serveDemo(settings?: Settings, folder?: string) {
  const startWith = inject('demoData');
  if (!existsSync(join(startWith, 'kelumi.db'))) throw new Error('There is no demo data; see the error at the top of this output.');
  return serveProduct(settings, { startWith, folder });
}

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** A data folder with the demo data, to be copied. */
    demoData: string;
  }
}

const run = (script: string, env: NodeJS.ProcessEnv = process.env) =>
  once(spawn(process.execPath, script.split(' '), { env, stdio: ['ignore', 'ignore', 'inherit'] }), 'exit');

/** Marks the data folder as filled, and the app as built. */
export const READY = 'ready';

/**
 * Builds the app and fills a data folder, once for all browser tests, while the other tests run. A failure does not throw here, so that
 * only the tests that need it fail.
 */
export default function prepare({ provide }: TestProject): () => Promise<void> {
  const demoData = mkdtempSync(join(tmpdir(), 'kelumi-demo-'));
  provide('demoData', demoData);
  const scripts = [run('scripts/build.ts --if-changed'), run('scripts/demo.ts', { ...process.env, DATA_DIR: demoData })];
  const done = Promise.all(scripts).then(() => writeFileSync(join(demoData, READY), ''));
  return async () => {
    await done;
    rmSync(demoData, { recursive: true, force: true });
  };
}

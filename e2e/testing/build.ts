import { spawnSync } from 'node:child_process';

/** Builds the app once for all browser tests. A failed build does not throw here, so that only the tests that need it fail. */
export default function build(): void {
  spawnSync(process.execPath, ['scripts/build.ts', '--if-changed'], { stdio: 'inherit' });
}

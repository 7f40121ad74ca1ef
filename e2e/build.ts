import { spawnSync } from 'node:child_process';

/** The journeys go through the built product, which is made once for all of them. A failed build fails them, and no other test. */
export default function build(): void {
  spawnSync(process.execPath, ['scripts/build.ts', '--if-changed'], { stdio: 'inherit' });
}

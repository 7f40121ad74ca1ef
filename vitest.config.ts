import { relative } from 'node:path';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** These only catch a hang. On a busy machine a passing test that starts servers or a browser can take minutes. */
const timeouts = { testTimeout: 300_000, hookTimeout: 300_000 };

const SERVER = ['src/{server,shared,worker}/**/*.test.ts'];

/**
 * The order of the test files. The browser tests wait for a build, which is made during most of the other tests. They begin with those
 * that take long for their size, and end beside short tests, so that no processor is left without work.
 */
const ORDER = [/^src\/(client|host|services|worker)/, /^e2e\/(screens|overlays)/, /^e2e/, /./];

class Sequencer extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ moduleId }: TestSpecification) => ORDER.findIndex((pattern) => pattern.test(relative(import.meta.dirname, moduleId)));
    return (await super.sort(files)).sort((a, b) => rank(a) - rank(b));
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: Sequencer },
    // Many tests provoke errors that the app logs.
    silent: 'passed-only',
    // Each file of browser tests keeps one or two cores busy with its browser and server.
    maxWorkers: '75%',
    projects: [
      // Without isolation, the modules are loaded once for each worker instead of once for each file.
      { test: { name: 'server', include: SERVER, isolate: false, ...timeouts } },
      // Isolated in threads, which start faster than processes.
      {
        test: { name: 'code', include: ['src/**/*.test.{ts,tsx}', 'scripts/**/*.test.ts'], exclude: SERVER, pool: 'threads', ...timeouts },
      },
      {
        test: {
          name: 'browser',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/testing/prepare.ts',
          setupFiles: 'e2e/testing/waitForBuild.ts',
          isolate: false,
          ...timeouts,
          expect: { poll: { timeout: 60_000 } },
        },
      },
    ],
  },
});

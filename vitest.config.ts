import { defineConfig } from 'vitest/config';

/** These only catch a hang. On a busy machine a passing test that starts servers or a browser can take minutes. */
const timeouts = { testTimeout: 300_000, hookTimeout: 300_000 };

const SERVER = ['src/{server,shared,worker}/**/*.test.ts'];

export default defineConfig({
  test: {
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
          ...timeouts,
          expect: { poll: { timeout: 60_000 } },
          // Runs after the other tests: a browser that is starved of CPU can miss a toast.
          sequence: { groupOrder: 1 },
          // Each file keeps one or two cores busy with its browser and server.
          maxWorkers: '75%',
        },
      },
    ],
  },
});

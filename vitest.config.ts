import { defineConfig } from 'vitest/config';

/** These only catch a hang. On a busy machine a passing test that starts servers or a browser can take over 30 s. */
const timeouts = { testTimeout: 120_000, hookTimeout: 120_000 };

export default defineConfig({
  test: {
    projects: [
      { test: { name: 'code', include: ['src/**/*.test.{ts,tsx}', 'scripts/**/*.test.ts'], ...timeouts } },
      {
        test: {
          name: 'browser',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/testing/build.ts',
          ...timeouts,
          expect: { poll: { timeout: 20_000 } },
          // Runs after the other tests: a browser that is starved of CPU can miss a toast.
          sequence: { groupOrder: 1 },
          // Each file keeps two or three cores busy with its browser and server.
          maxWorkers: '50%',
        },
      },
    ],
  },
});

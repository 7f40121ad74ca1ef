import { defineConfig } from 'vitest/config';

const timeouts = { testTimeout: 20_000, hookTimeout: 60_000 };
/** Browsers render in software and share the cores with every other test, so a passing journey can take over 20 s. */
const browserTimeouts = { ...timeouts, testTimeout: 90_000, expect: { poll: { timeout: 20_000 } } };

export default defineConfig({
  test: {
    projects: [
      { test: { name: 'code', include: ['src/**/*.test.{ts,tsx}', 'scripts/**/*.test.ts'], ...timeouts } },
      { test: { name: 'browser', include: ['e2e/**/*.test.ts'], globalSetup: 'e2e/build.ts', ...browserTimeouts } },
    ],
  },
});

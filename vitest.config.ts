import { defineConfig } from 'vitest/config';

const timeouts = { testTimeout: 20_000, hookTimeout: 60_000 };

export default defineConfig({
  test: {
    projects: [
      { test: { name: 'code', include: ['src/**/*.test.{ts,tsx}', 'scripts/**/*.test.ts'], ...timeouts } },
      { test: { name: 'browser', include: ['e2e/**/*.test.ts'], globalSetup: 'e2e/build.ts', ...timeouts } },
    ],
  },
});

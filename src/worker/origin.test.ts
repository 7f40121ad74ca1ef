/*
 * Table test of how a request's URL and the configured host names together decide the origin used
 * in responses.
 */
import { expect, test } from 'vitest';
import type { WorkerEnv } from './env.ts';
import { requestOrigin } from './origin.ts';

/**
 * The path in `APP_URL` must not survive: the fallback for evil.test is expected to be the bare
 * origin.
 */
const NAMED = { APP_URL: 'https://app.test/start', API_HOSTNAME: 'api.test', MARKETING_HOSTNAME: 'www.test' };

test.each<[string, WorkerEnv, string]>([
  ['http://any.test:8080/x', {}, 'http://any.test:8080'],
  ['ftp://any.test/x', {}, 'https://any.test'],
  ['https://api.test/x', NAMED, 'https://api.test'],
  ['https://www.test/x', NAMED, 'https://www.test'],
  ['http://localhost:3000/x', NAMED, 'http://localhost:3000'],
  ['https://evil.test/x', NAMED, 'https://app.test'],
  ['https://evil.test/x', { APP_HOSTNAME: 'app.test' }, 'https://app.test'],
])('%s with the settings %j has the origin %s', (url, env, origin) => {
  expect(requestOrigin(new Request(url), env)).toBe(origin);
});

import { globSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { afterAll, expect, test } from 'vitest';
import { SETTING_NAMES } from '../worker/env.ts';
import { checkSettings, loadEnvironmentFile, readTrustedProxies, workerSettings } from './settings.ts';

const folder = mkdtempSync(join(tmpdir(), 'kelumi-settings-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('payment, mail and test-plan settings need a data folder, where the signing secret is generated once', () => {
  const given = { NODE_ENV: 'production', ENVIRONMENT: 'staging', PAYSTACK_SECRET_KEY: 'sk', CORS_ORIGIN: '', GOOGLE_WEB_CLIENT_ID: 'web' };
  expect(workerSettings(given)).toMatchObject({ ENVIRONMENT: 'production', GOOGLE_CLIENT_ID: 'web', GOOGLE_WEB_CLIENT_ID: 'web' });
  expect(
    workerSettings(given).PAYSTACK_SECRET_KEY ?? workerSettings(given).JWT_SECRET ?? workerSettings(given).CORS_ORIGIN,
  ).toBeUndefined();
  expect(workerSettings({}).JWT_SECRET).toBe(workerSettings({}).JWT_SECRET);

  const withDataDir = workerSettings({ ...given, DATA_DIR: join(folder, 'data') });
  expect(withDataDir).toMatchObject({
    ENVIRONMENT: 'staging',
    PAYSTACK_SECRET_KEY: 'sk',
    JWT_SECRET: expect.stringMatching(/^[\w-]{43}$/),
  });
  expect(workerSettings({ DATA_DIR: join(folder, 'data') }).JWT_SECRET).toBe(withDataDir.JWT_SECRET);
  expect(statSync(join(folder, 'data', 'jwt-secret')).mode & 0o777).toBe(0o600);

  // Such as after a restore that lost the file's content.
  writeFileSync(join(folder, 'data', 'jwt-secret'), '');
  expect(workerSettings({ DATA_DIR: join(folder, 'data') }).JWT_SECRET).toMatch(/^[\w-]{43}$/);
});

test('the first setting of .env is read after a byte order mark, and the environment wins', () => {
  const path = join(folder, '.env');
  writeFileSync(path, '\uFEFFFIRST_SETTING=1\nPATH=2\n');
  loadEnvironmentFile(path);
  expect(process.env).toMatchObject({ FIRST_SETTING: '1', PATH: expect.not.stringMatching(/^2$/) });
});

test.each([
  ['smtps://ada:a%2Fb%23@mail.test:465/?pool=true', true],
  ['smtps://ada:a/b@mail.test', false],
  ['smtps://ada:1/b@mail.test', false],
  ['smtps://ada:1#b@mail.test', false],
])('SMTP_URL may be %s: %s', (SMTP_URL, isValid) => {
  const check = () => checkSettings({ SMTP_URL });
  if (isValid) check();
  else expect(check).toThrow(/^SMTP_URL is invalid. Percent-encode/);
});

test('trusted proxies are addresses or ranges, never names', () => {
  expect(readTrustedProxies({})).toEqual(['loopback']);
  expect(readTrustedProxies({ TRUSTED_PROXIES: '10.0.0.0/8, fd00::1' })).toEqual(['loopback', '10.0.0.0/8', 'fd00::1']);
  expect(() => readTrustedProxies({ TRUSTED_PROXIES: 'proxy.internal' })).toThrow('TRUSTED_PROXIES must be');
});

test('.env.example documents every setting and sets none', () => {
  const root = join(import.meta.dirname, '../..');
  const text = readFileSync(join(root, '.env.example'), 'utf8');
  const clientFiles = globSync('src/{client,services}/**/*.{ts,tsx}', { cwd: root });
  const clientNames = clientFiles.flatMap((file) => readFileSync(join(root, file), 'utf8').match(/\bVITE_[A-Z_]+/g) ?? []);
  const example = parseEnv(text);
  expect([...SETTING_NAMES, ...clientNames].filter((name) => example[name] !== '')).toEqual([]);
  expect(text.match(/^\w+= *$/gm)).toBeNull();
});

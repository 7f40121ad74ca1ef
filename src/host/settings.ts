import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { base64UrlEncode, randomBytes } from '../server/crypto.ts';
import { SETTING_NAMES, type Settings } from '../worker/env.ts';
import { resolveJwtSecret } from '../worker/session.ts';

type Environment = Record<string, string | undefined>;

/** Bound only by a host that keeps its data: without `DATA_DIR` there is nothing that money or mail could rest on. */
const NEED_DATA_DIR = new Set<string>([
  'ENVIRONMENT',
  'MAIL_PAYLOAD_SECRET',
  'PAYSTACK_SECRET_KEY',
  'FLUTTERWAVE_SECRET_KEY',
  'FLUTTERWAVE_SECRET_HASH',
  'PREMIUM_TEST_MODE',
  'PREMIUM_TEST_USERNAME',
  'PREMIUM_TEST_USER_ID',
]);

/** Adds what the file `.env` says to the process's environment. What is set there already wins. */
export function loadEnvironmentFile(): void {
  try {
    process.loadEnvFile();
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
}

export function readPort(environment: Environment): number {
  const text = environment.PORT?.trim() || '3000';
  const port = Number(text);
  if (!/^\d+$/.test(text) || port > 65_535) throw new Error(`PORT must be a number from 0 to 65535, not "${text}".`);
  return port;
}

/** The secret that this data folder's sessions are signed with, made at the first start. */
function keptSecret(dataDir: string): string {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const path = join(dataDir, 'jwt-secret');
  if (!existsSync(path)) {
    // Whole or not at all: a crash must not leave an empty secret behind.
    const passing = `${path}.${process.pid}`;
    writeFileSync(passing, base64UrlEncode(randomBytes(32)), { mode: 0o600, flush: true });
    renameSync(passing, path);
  }
  return readFileSync(path, 'utf8').trim();
}

/** The settings that the request entry gets from this process's environment. */
export function workerSettings(environment: Environment): Settings {
  const dataDir = environment.DATA_DIR;
  const settings: Settings = {};
  for (const name of SETTING_NAMES) {
    if (environment[name] && (dataDir || !NEED_DATA_DIR.has(name))) settings[name] = environment[name];
  }
  settings.ENVIRONMENT ||= environment.NODE_ENV || 'development';

  settings.GOOGLE_WEB_CLIENT_ID ||= environment.VITE_GOOGLE_WEB_CLIENT_ID;
  settings.GOOGLE_CLIENT_ID ||= settings.GOOGLE_WEB_CLIENT_ID;
  settings.GOOGLE_ANDROID_CLIENT_ID ||= environment.VITE_GOOGLE_ANDROID_CLIENT_ID;
  settings.APPLE_CLIENT_ID ||= environment.VITE_APPLE_CLIENT_ID;
  settings.APPLE_SERVICES_ID ||= environment.VITE_APPLE_SERVICES_ID;

  if (!settings.JWT_SECRET?.trim()) {
    if (dataDir) settings.JWT_SECRET = keptSecret(dataDir);
    else if (!['production', 'staging'].includes(settings.ENVIRONMENT)) settings.JWT_SECRET = resolveJwtSecret(settings);
  }
  return settings;
}

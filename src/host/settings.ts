import { existsSync, linkSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { isIP } from 'node:net';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { base64UrlEncode, randomBytes } from '../server/crypto.ts';
import { PAYMENT_SECRETS, SETTING_NAMES, type Settings } from '../worker/env.ts';
import { resolveJwtSecret } from '../worker/session.ts';

type Environment = Record<string, string | undefined>;

/** Ignored without `DATA_DIR`, because payments and mail need durable storage. */
const NEED_DATA_DIR = new Set<string>([
  'ENVIRONMENT',
  'MAIL_PAYLOAD_SECRET',
  ...PAYMENT_SECRETS,
  'PREMIUM_TEST_MODE',
  'PREMIUM_TEST_USERNAME',
  'PREMIUM_TEST_USER_ID',
]);

/** Loads `.env` if it exists. Variables that are already set win. */
export function loadEnvironmentFile(path = '.env'): void {
  if (!existsSync(path)) return;
  // Some editors begin a file with a byte order mark, which Node.js would take for a part of the first name.
  const text = readFileSync(path, 'utf8').replace(/^\uFEFF/, '');
  for (const [name, value] of Object.entries(parseEnv(text))) process.env[name] ??= value;
}

const isHostname = (text: string) => URL.canParse(`https://${text}`) && new URL(`https://${text}`).hostname === text;

/**
 * Throws if a URL or host name has the wrong form. Otherwise sign-in or mail would stop working without an error. The message
 * leaves out the value, which may hold a password.
 */
export function checkSettings(environment: Environment): void {
  const { APP_URL, SMTP_URL } = environment;
  if (APP_URL && !/^https?:$/.test(URL.parse(APP_URL)?.protocol ?? '')) throw new Error('APP_URL must begin with "https://" or "http://".');
  if (SMTP_URL && !/^smtps?:\/\//.test(SMTP_URL)) throw new Error('SMTP_URL must begin with "smtps://" or "smtp://".');
  // A "/" in the password would end the host name there, which leaves an invalid URL or one with another host.
  if (SMTP_URL && (!URL.canParse(SMTP_URL) || /^smtps?:\/\/[^/?#]*[/?#].*@/.test(SMTP_URL)))
    throw new Error('SMTP_URL is invalid. Percent-encode special characters in its password, such as "/" as "%2F" and "#" as "%23".');
  for (const name of ['APP_HOSTNAME', 'MARKETING_HOSTNAME', 'API_HOSTNAME']) {
    const text = environment[name];
    if (text && !isHostname(text)) throw new Error(`${name} must be a host name in lower case, without protocol, port or path.`);
  }
}

export function readPort(environment: Environment): number {
  const text = environment.PORT?.trim() || '3000';
  const port = Number(text);
  if (!/^\d+$/.test(text) || port > 65_535) throw new Error(`PORT must be a number from 0 to 65535, not "${text}".`);
  return port;
}

/** The free disk space, in bytes, below which uploads are refused. */
export function readDiskReserve(environment: Environment): number {
  const text = environment.DISK_RESERVE_MB?.trim() || '1024';
  if (!/^\d+$/.test(text)) throw new Error(`DISK_RESERVE_MB must be a whole number of megabytes, not "${text}".`);
  return Number(text) * 1024 * 1024;
}

/** The proxies that may name a request's client. The app's own machine is always one. */
export function readTrustedProxies(environment: Environment): string[] {
  const proxies = environment.TRUSTED_PROXIES?.split(/[\s,]+/).filter(Boolean) ?? [];
  if (!proxies.every((proxy) => isIP(proxy.replace(/\/\d+$/, ''))))
    throw new Error('TRUSTED_PROXIES must be IP addresses or ranges such as "10.0.0.0/8", separated by commas.');
  return ['loopback', ...proxies];
}

/** The session signing secret stored in the data folder, generated at the first start. */
function storedSecret(dataDir: string): string {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const path = join(dataDir, 'jwt-secret');
  if (existsSync(path) && readFileSync(path, 'utf8').trim() === '') rmSync(path);
  if (!existsSync(path)) {
    // Written atomically, so that a crash cannot leave half a secret.
    const tempPath = `${path}.${crypto.randomUUID()}`;
    writeFileSync(tempPath, base64UrlEncode(randomBytes(32)), { mode: 0o600, flush: true });
    try {
      // Unlike a rename, a link fails if another host, started at the same time, has stored its secret.
      linkSync(tempPath, path);
    } catch {
      // Some file systems have no links.
      if (!existsSync(path)) renameSync(tempPath, path);
    }
    rmSync(tempPath, { force: true });
  }
  return readFileSync(path, 'utf8').trim();
}

/** The request handler's settings, taken from environment variables. */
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
    if (dataDir) settings.JWT_SECRET = storedSecret(dataDir);
    else if (!['production', 'staging'].includes(settings.ENVIRONMENT)) settings.JWT_SECRET = resolveJwtSecret(settings);
  }
  return settings;
}

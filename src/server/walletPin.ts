import { base64ToBytes, bytesToBase64, constantTimeEqual, hmacHex, randomBytes, sha256Hex, slowHash, verifySlowHash } from './crypto.ts';

/** How long a wallet token stays valid after the PIN is entered. */
export const WALLET_AUTH_LIFE_MS = 900_000;

const TRIVIAL_PINS = new Set([...Array.from({ length: 10 }, (_, digit) => String(digit).repeat(6)), '123456', '654321']);

// Changing either salt invalidates the stored hashes.
const RECOVERY_OTP_SALT = 'kelumi_otp_pin:';
const RECOVERY_CODE_SALT = 'kelumi_recovery_code:';

/** No I, O, 0 or 1: people copy the code by hand. */
const CODE_SYMBOLS = '23456789ABCDEFGHJKLMNPQRSTUVWXYZ';

export type ValidationResult = { valid: true } | { valid: false; reason: string };

const invalid = (reason: string): ValidationResult => ({ valid: false, reason });

export function validatePinFormat(pin: unknown): ValidationResult {
  if (typeof pin !== 'string' || !/^[0-9]{6}$/.test(pin)) return invalid('Wallet PIN must be exactly 6 numeric digits.');
  return TRIVIAL_PINS.has(pin) ? invalid('PIN is too simple. Avoid repeated or sequential digits.') : { valid: true };
}

export async function hashWalletPin(pin: string): Promise<string> {
  const format = validatePinFormat(pin);
  if (!format.valid) throw new Error(format.reason);
  return slowHash(pin);
}

export async function verifyWalletPin(pin: unknown, storedHash: unknown): Promise<boolean> {
  return typeof pin === 'string' && pin !== '' && typeof storedHash === 'string' && verifySlowHash(pin, storedHash);
}

export function hashRecoveryOtp(code: string, userId: string): Promise<string> {
  return sha256Hex(`${RECOVERY_OTP_SALT}${userId}:${code}`);
}

/** Masks an e-mail address or phone number, leaving enough for its owner to recognise it. */
export function maskContact(target: string): string {
  const [local = '', domain] = target.split('@');
  if (domain !== undefined) return `${local.slice(0, 1)}***${local.length > 2 ? local.slice(-1) : ''}@${domain}`;
  return target.length >= 7 ? `${target.slice(0, 4)}****${target.slice(-3)}` : '***';
}

/** A new single-use recovery code: "KELUMI-XXXX-XXXX-XXXX". */
export function generateInAppRecoveryCode(): string {
  const symbols = Array.from(randomBytes(12), (byte) => CODE_SYMBOLS[byte % CODE_SYMBOLS.length]).join('');
  return `KELUMI-${symbols.slice(0, 4)}-${symbols.slice(4, 8)}-${symbols.slice(8)}`;
}

export function normalizeRecoveryCode(raw: unknown): string {
  return typeof raw === 'string' ? raw.toUpperCase().replace(/[^A-Z0-9]/g, '') : '';
}

export function hashInAppRecoveryCode(code: unknown, userId: string): Promise<string> {
  return sha256Hex(`${RECOVERY_CODE_SALT}${userId}:${normalizeRecoveryCode(code)}`);
}

function signHmacSha256(data: string, secret: string): Promise<string> {
  return hmacHex('SHA-256', secret, data);
}

/** Creates a token that authorizes spending until it expires or the PIN record's `auth_version` changes. */
export async function createWalletAuthToken(
  userId: string,
  authVersion: number,
  secret: string,
  lifeMs = WALLET_AUTH_LIFE_MS,
): Promise<{ token: string; expiresAt: number }> {
  const issuedAt = Date.now();
  const expiresAt = issuedAt + lifeMs;
  const payload = `${userId}:${authVersion}:${issuedAt}:${expiresAt}`;
  const encoded = bytesToBase64(new TextEncoder().encode(payload));
  return { token: `${encoded}.${await signHmacSha256(payload, secret)}`, expiresAt };
}

export async function verifyWalletAuthToken(
  token: unknown,
  expectedUserId: string,
  currentAuthVersion: number,
  secret: string,
): Promise<ValidationResult> {
  if (typeof token !== 'string' || token === '') return invalid('Missing authorization token.');
  const [encoded = '', signature = '', ...rest] = token.split('.');
  if (rest.length > 0 || !token.includes('.')) return invalid('Malformed authorization token format.');
  try {
    const payload = new TextDecoder('utf-8', { fatal: true }).decode(base64ToBytes(encoded));
    if (!constantTimeEqual(await signHmacSha256(payload, secret), signature)) return invalid('Invalid token cryptographic signature.');
    const [userId, version = '', , expiresAt = ''] = payload.split(':');
    if (userId !== expectedUserId) return invalid('Token user mismatch.');
    if (Number.parseInt(version, 10) !== currentAuthVersion) return invalid('Session authorization has been revoked or superseded.');
    if (!(Number.parseInt(expiresAt, 10) >= Date.now())) return invalid('Wallet authorization token has expired.');
    return { valid: true };
  } catch {
    return invalid('Authorization token decode failure.');
  }
}

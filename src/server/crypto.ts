import { base64url, CompactSign, compactVerify } from 'jose';

const encoder = new TextEncoder();

export const base64UrlEncode = (bytes: Uint8Array): string => base64url.encode(bytes);
export const base64UrlDecode = (text: string): Uint8Array<ArrayBuffer> => new Uint8Array(base64url.decode(text));

/** Standard base64, as used in data URLs and mail payloads. */
export const bytesToBase64 = (bytes: Uint8Array): string => btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));

export function base64ToBytes(text: string): Uint8Array<ArrayBuffer> {
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  // A plain loop: `Uint8Array.from` with a callback blocks the event loop on an avatar-sized input.
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index);
  return bytes;
}

export function randomBytes(length: number): Uint8Array<ArrayBuffer> {
  return crypto.getRandomValues(new Uint8Array(length));
}

export function toHex(bytes: ArrayBuffer | Uint8Array): string {
  return Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function fromHex(text: string): Uint8Array<ArrayBuffer> {
  return new Uint8Array((text.match(/../g) ?? []).map((pair) => Number.parseInt(pair, 16)));
}

/** Lower-case hexadecimal SHA-256 of the text. */
export async function sha256Hex(text: string): Promise<string> {
  return toHex(await crypto.subtle.digest('SHA-256', encoder.encode(text)));
}

/** Takes the same time wherever the strings differ. Strings of different length never match. */
export function constantTimeEqual(a: string, b: string): boolean {
  let difference = a.length ^ b.length;
  for (let index = 0; index < a.length; index++) difference |= a.charCodeAt(index) ^ b.charCodeAt(index);
  return difference === 0;
}

type HmacHash = 'SHA-256' | 'SHA-512';

export async function hmac(hash: HmacHash, key: string, message: string | Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const imported = await crypto.subtle.importKey('raw', encoder.encode(key), { name: 'HMAC', hash }, false, ['sign']);
  return new Uint8Array(await crypto.subtle.sign('HMAC', imported, typeof message === 'string' ? encoder.encode(message) : message));
}

/** Lower-case hexadecimal HMAC of the message under the key. */
export async function hmacHex(hash: HmacHash, key: string, message: string | Uint8Array<ArrayBuffer>): Promise<string> {
  return toHex(await hmac(hash, key, message));
}

const SLOW_HASH_ROUNDS = 100_000;

async function derive(secret: string, salt: Uint8Array<ArrayBuffer>, iterations: number): Promise<string> {
  const key = await crypto.subtle.importKey('raw', encoder.encode(secret), 'PBKDF2', false, ['deriveBits']);
  return toHex(await crypto.subtle.deriveBits({ name: 'PBKDF2', hash: 'SHA-256', salt, iterations }, key, 256));
}

/** Salted slow hash of a password or PIN: "pbkdf2:100000:<salt hex>:<key hex>". Runs off the event loop. */
export async function slowHash(secret: string): Promise<string> {
  const salt = randomBytes(16);
  return `pbkdf2:${SLOW_HASH_ROUNDS}:${toHex(salt)}:${await derive(secret, salt, SLOW_HASH_ROUNDS)}`;
}

export async function verifySlowHash(secret: string, stored: string): Promise<boolean> {
  const [scheme, rounds = '', salt = '', key = '', ...rest] = stored.split(':');
  if (scheme !== 'pbkdf2' || rest.length > 0 || !/^[1-9]\d{0,6}$/.test(rounds) || !/^(?:[0-9a-f]{2})+$/i.test(salt) || !key) return false;
  return constantTimeEqual(await derive(secret, fromHex(salt), Number(rounds)), key);
}

async function deriveAesKey(secret: string): Promise<CryptoKey> {
  const key = await crypto.subtle.digest('SHA-256', encoder.encode(secret));
  return crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt', 'decrypt']);
}

/** Encrypts the value's JSON with AES-256-GCM. Returns "<base64 IV>.<base64 ciphertext and tag>". */
export async function encryptJson(value: unknown, secret: string): Promise<string> {
  const iv = randomBytes(12);
  const plain = encoder.encode(JSON.stringify(value));
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await deriveAesKey(secret), plain);
  return `${bytesToBase64(iv)}.${bytesToBase64(new Uint8Array(sealed))}`;
}

/** Reverses `encryptJson`. Throws if the text was tampered with or encrypted with another secret. */
export async function decryptJson<T = unknown>(text: string, secret: string): Promise<T> {
  const [iv = '', sealed = ''] = text.split('.');
  const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: base64ToBytes(iv) }, await deriveAesKey(secret), base64ToBytes(sealed));
  return JSON.parse(new TextDecoder().decode(plain)) as T;
}

export type Claims = Record<string, unknown>;

/** Holds resolved keys only: on the edge platform, a promise left pending by a cancelled request never settles. */
const signingKeys = new Map<string, CryptoKey>();

/** Imports a key once per secret, because the import costs more than a signature. Secrets are settings, so there are few. */
async function signingKey(secret: string): Promise<CryptoKey> {
  let key = signingKeys.get(secret);
  if (!key) {
    key = await crypto.subtle.importKey('raw', encoder.encode(secret), { name: 'HMAC', hash: 'SHA-256' }, false, ['sign', 'verify']);
    signingKeys.set(secret, key);
  }
  return key;
}

/** Signs the claims as a compact HS256 token, keeping their order. */
export async function signJwt(claims: Claims, secret: string): Promise<string> {
  return new CompactSign(encoder.encode(JSON.stringify(claims)))
    .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
    .sign(await signingKey(secret));
}

const MAX_VERIFIED_TOKENS = 10_000;
/** Payloads of valid tokens and the secret that signed them. Clients send the same token with every request. */
const verifiedTokens = new Map<string, { secret: string; payload: string }>();

/** Returns the token's payload as text. Throws unless it was signed with this secret. */
export async function openJwt(token: string, secret: string): Promise<string> {
  const verified = verifiedTokens.get(token);
  if (verified?.secret === secret) return verified.payload;
  const opened = await compactVerify(token, await signingKey(secret), { algorithms: ['HS256'] });
  const payload = new TextDecoder().decode(opened.payload);
  verifiedTokens.set(token, { secret, payload });
  const [oldest] = verifiedTokens.keys();
  if (oldest !== undefined && verifiedTokens.size > MAX_VERIFIED_TOKENS) verifiedTokens.delete(oldest);
  return payload;
}

/** The claims of a validly signed, unexpired token, else null. A token is still valid at exactly `exp`. */
export async function verifyJwt(token: string, secret: string): Promise<Claims | null> {
  try {
    const claims = JSON.parse(await openJwt(token, secret)) as Claims;
    const { exp } = claims;
    return typeof exp === 'number' && exp !== 0 && Date.now() / 1000 > exp ? null : claims;
  } catch {
    return null;
  }
}

import { toHex } from '../../server/crypto.ts';

/** The magic bytes of each type, in hexadecimal. */
const SIGNATURES = new Map(
  Object.entries({
    'image/jpeg': /^ffd8ff/,
    'image/png': /^89504e470d0a1a0a/,
    'image/webp': /^52494646.{8}57454250/,
    'image/gif': /^474946383[79]61/,
    'video/mp4': /^.{8}66747970/,
    'video/webm': /^1a45dfa3/,
    'video/quicktime': /^.{8}66747970/,
    'audio/webm': /^1a45dfa3/,
    'audio/ogg': /^4f676753/,
    'audio/mp4': /^.{8}66747970/,
    'audio/mpeg': /^(?:494433|ff[ef])/,
    'audio/wav': /^52494646.{8}57415645/,
    'audio/aac': /^fff[0189]/,
  }),
);

export const SIGNED_TYPES = [...SIGNATURES.keys()];

/** Whether a file's first bytes match its declared type. */
export function matchesMediaSignature(type: string, head: Uint8Array): boolean {
  return SIGNATURES.get(type)?.test(toHex(head.slice(0, 16))) ?? false;
}

/** A record id: the prefix and the 32 hexadecimal digits of a random UUID. */
export function newId(prefix: string): string {
  return `${prefix}_${crypto.randomUUID().replaceAll('-', '')}`;
}

/** An id with its creation time: the prefix, the epoch milliseconds and random base-36 characters. */
export function timedId(prefix: string, length: number, now = Date.now()): string {
  const random = Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => (byte % 36).toString(36)).join('');
  return `${prefix}_${now}_${random}`;
}

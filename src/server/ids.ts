/** A record's id: its kind and the 32 hexadecimal digits of a random UUID. */
export function newId(prefix: string): string {
  return `${prefix}_${crypto.randomUUID().replaceAll('-', '')}`;
}

/** An idempotency key: the server charges once, however often the request is retried. */
export function newPaymentReference(prefix: 'subc_' | 'subw_' | 'cii_' | 'dep_'): string {
  // Pages on plain http have no `crypto.randomUUID`.
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return prefix + Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

export const newTipReference = (creatorId: string): string =>
  `tip_${creatorId}_${Date.now()}_${Math.random().toString(36).slice(2, 10).padEnd(8, '0')}`;

/** An idempotency key: the server charges once, however often the request is retried. */
export const newPaymentReference = (prefix: 'subc_' | 'cii_'): string => prefix + crypto.randomUUID().replaceAll('-', '');

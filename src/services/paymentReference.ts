/** Names one payment, so that the server moves money once however often the request is sent. */
export const newPaymentReference = (prefix: 'subc_' | 'cii_'): string => prefix + crypto.randomUUID().replaceAll('-', '');

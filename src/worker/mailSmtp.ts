import type { Socket } from 'node:net';
import { createTransport } from 'nodemailer';
import type { Delivery } from './mailOutbox.ts';

/** Opens the TCP connection in place of the SMTP client, which still negotiates TLS on it. */
export type OpenSocket = (
  server: { host?: string; port?: number | string; secure?: boolean },
  callback: (error: null, opened: { connection: Socket }) => void,
) => void;

export function smtpDelivery(url: string, getSocket?: OpenSocket): Delivery {
  // The timeouts are well below the time after which the outbox considers a job abandoned and sends it again.
  const transport = createTransport({ url, getSocket, connectionTimeout: 15_000, greetingTimeout: 15_000, socketTimeout: 30_000 });
  return { provider: 'smtp', send: async (mail) => (await transport.sendMail(mail)).messageId };
}

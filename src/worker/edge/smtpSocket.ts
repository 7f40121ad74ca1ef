import { connect } from 'node:net';
import type { OpenSocket } from '../mailSmtp.ts';

/**
 * Connects by host name. Left to itself, the SMTP client resolves the name and connects to the IP address. The platform then checks
 * the server's certificate against that address, and every TLS handshake fails.
 */
export const openSmtpSocket: OpenSocket = ({ host, port, secure }, callback) =>
  callback(null, { connection: connect(Number(port) || (secure ? 465 : 587), host) });

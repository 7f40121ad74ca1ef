import { createServer, type IncomingMessage, type Server, STATUS_CODES } from 'node:http';
import type { Socket } from 'node:net';
import compression from 'compression';
import express, { type ErrorRequestHandler } from 'express';
import { enableHashQueue } from '../worker/hashQueue.ts';
import { apiBridge, apiUpgrade, type BridgeOptions } from './bridge.ts';
import { devClient } from './devClient.ts';
import type { LocalRooms } from './rooms.ts';
import { securityHeaders } from './securityHeaders.ts';
import { noCacheForShell, staticClient } from './staticClient.ts';

const API_PATH = /^\/api/i;
/** Longer than the client's ten-minute upload timeout. */
const REQUEST_TIMEOUT_MS = 11 * 60 * 1000;

interface HostOptions extends BridgeOptions {
  rooms?: LocalRooms;
  /** The built client's folder, or null to serve the sources through Vite with hot reloading. */
  clientFolder: string | null;
  /** Brotli and gzip copies of the client's assets, written by the build. */
  precompressedFolder?: string;
}

/** Sends the framework's 4xx errors, such as a malformed URL, as plain status text without a stack trace. */
const sendClientError: ErrorRequestHandler = (error, _request, response, next) => {
  const { status } = error;
  if (response.headersSent || !(status >= 400 && status < 500)) return next(error);
  response
    .status(status)
    .type('text/plain')
    .send(STATUS_CODES[status] ?? 'Bad Request');
};

export interface Host {
  server: Server;
  /** Stops accepting connections, closes WebSockets and waits for requests in flight. */
  close(): Promise<void>;
}

/** Creates the HTTP server for the API, WebSockets and the client. The caller makes it listen. */
export async function createHost({ clientFolder, precompressedFolder, rooms, ...bridge }: HostOptions): Promise<Host> {
  enableHashQueue();
  const app = express().disable('x-powered-by');
  // Only the API and, in development, Vite accept WebSockets. Other upgrade requests are handled as ordinary requests.
  const shouldUpgradeCallback = ({ method, url = '', headers }: IncomingMessage) =>
    method === 'GET' &&
    headers.upgrade?.toLowerCase() === 'websocket' &&
    (API_PATH.test(url) || (!clientFolder && /^vite-/.test(headers['sec-websocket-protocol'] ?? '')));
  const server = createServer({ requestTimeout: REQUEST_TIMEOUT_MS, shouldUpgradeCallback }, app);

  // Browsers preconnect. Node does not count a connection without a request as idle, so `close` would wait for it.
  const unused = new Set<Socket>();
  server.on('connection', (socket: Socket) => {
    unused.add(socket);
    socket.once('close', () => unused.delete(socket));
  });
  server.on('request', ({ socket }) => unused.delete(socket));

  const upgrade = apiUpgrade(bridge, rooms);
  server.on('upgrade', (request: IncomingMessage, socket: Socket, head: Buffer) => {
    unused.delete(socket);
    if (API_PATH.test(request.url ?? '')) upgrade(request, socket, head);
  });

  // Partial responses stay uncompressed, because Content-Range counts the stored bytes.
  if (clientFolder !== null)
    app.use(compression({ filter: (request, response) => response.statusCode !== 206 && compression.filter(request, response) }));
  app.get('/api/health', (_request, response) => {
    response.json({ status: 'ok', service: 'Kelumi Server', environment: bridge.env.ENVIRONMENT, timestamp: Date.now() });
  });
  app.all(API_PATH, apiBridge(bridge));
  // After the API: media have a stricter policy of their own, and the sign-in result page needs its inline script.
  app.use(securityHeaders({ development: clientFolder === null }), noCacheForShell);
  const vite = clientFolder === null ? await devClient(server) : null;
  if (vite) app.use(vite.middlewares);
  if (clientFolder !== null) app.use(staticClient(clientFolder, precompressedFolder));
  app.use(sendClientError);

  return {
    server,
    async close() {
      const closed = new Promise((resolve) => server.close(resolve));
      for (const socket of unused) socket.destroy();
      rooms?.close();
      await vite?.close();
      await closed;
    },
  };
}

import { createServer, type IncomingMessage, type Server, STATUS_CODES } from 'node:http';
import type { Socket } from 'node:net';
import compression from 'compression';
import express, { type ErrorRequestHandler } from 'express';
import { checkJson, readBody } from './body.ts';
import { apiBridge, apiUpgrade, type BridgeOptions } from './bridge.ts';
import { devClient } from './devClient.ts';
import type { LocalRooms } from './rooms.ts';
import { keepShellFresh, staticClient } from './staticClient.ts';

const API_PATH = /^\/api/i;
/** The client gives an upload ten minutes. */
const REQUEST_TIMEOUT_MS = 11 * 60 * 1000;

interface HostOptions extends BridgeOptions {
  rooms?: LocalRooms;
  /** The built client's folder, or null for the client from its sources, renewed in the browser as they change. */
  clientFolder: string | null;
}

const refuse: ErrorRequestHandler = (error, request, response, next) => {
  const { status } = error;
  if (response.headersSent || !(status >= 400 && status < 500)) return next(error);
  response
    .status(status)
    .type('text/plain')
    .send(STATUS_CODES[status] ?? 'Bad Request');
  // The sender hears the answer only once its bytes are taken.
  request.resume();
};

export interface Host {
  server: Server;
  /** Takes no new connection, ends the live sockets and waits for the requests under way. */
  close(): Promise<void>;
}

/** The HTTP server of the whole product, not yet listening: API, live sockets and client on one port. */
export async function createHost({ clientFolder, rooms, ...bridge }: HostOptions): Promise<Host> {
  const app = express().disable('x-powered-by');
  // Only the API opens sockets, and in development the client's build tool; everything else stays an ordinary request.
  const shouldUpgradeCallback = ({ method, url = '', headers }: IncomingMessage) =>
    method === 'GET' &&
    headers.upgrade?.toLowerCase() === 'websocket' &&
    (API_PATH.test(url) || (!clientFolder && /^vite-/.test(headers['sec-websocket-protocol'] ?? '')));
  const server = createServer({ requestTimeout: REQUEST_TIMEOUT_MS, shouldUpgradeCallback }, app);

  // Browsers open connections ahead of their requests. The server counts those as busy, and its end would wait for them.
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

  // A range counts the bytes as they are stored: packed, it would not fit its own header.
  if (clientFolder !== null)
    app.use(compression({ filter: (request, response) => response.statusCode !== 206 && compression.filter(request, response) }));
  app.use(readBody, checkJson);
  app.get('/api/health', (_request, response) => {
    response.json({ status: 'ok', service: 'Kelumi Server', environment: bridge.env.ENVIRONMENT, timestamp: Date.now() });
  });
  app.all(API_PATH, apiBridge(bridge));
  app.use(keepShellFresh);
  const builder = clientFolder === null ? await devClient(server) : null;
  if (builder) app.use(builder.middlewares);
  if (clientFolder !== null) app.use(staticClient(clientFolder));
  app.use(refuse);

  return {
    server,
    async close() {
      const closed = new Promise((resolve) => server.close(resolve));
      for (const socket of unused) socket.destroy();
      rooms?.close();
      await builder?.close();
      await closed;
    },
  };
}

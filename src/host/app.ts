import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse, STATUS_CODES } from 'node:http';
import { type AddressInfo, type ListenOptions, type Socket, Server as TcpServer } from 'node:net';
import compression from 'compression';
import express, { type ErrorRequestHandler } from 'express';
import { enableHashQueue } from '../worker/hashQueue.ts';
import { isUpload } from '../worker/requestBody.ts';
import { apiBridge, apiUpgrade, type BridgeOptions } from './bridge.ts';
import { devClient } from './devClient.ts';
import type { LocalRooms } from './rooms.ts';
import { securityHeaders } from './securityHeaders.ts';
import { noCacheForShell, staticClient } from './staticClient.ts';

const API_PATH = /^\/api/i;
/** Longer than the client's ten-minute upload timeout. */
const REQUEST_TIMEOUT_MS = 11 * 60 * 1000;
/** Longer than the README's proxy keeps idle connections, so that it never sends a request on one that is being closed. */
const KEEP_ALIVE_MS = 150_000;
const CLOSING_MS = 1000;
/**
 * In each turn of the event loop, Node accepts one connection per listening socket. With a single one, people who all come back
 * after a restart would time out. Only Linux spreads connections over the sockets of a port.
 */
const LISTENING_SOCKETS = process.platform === 'linux' ? 16 : 1;
/** Connections that wait to be accepted. With Node's 511, a busy host would reset new ones. The system may cap it (net.core.somaxconn). */
const BACKLOG = 4096;
/** A busy client sends its next request within this time, and is then told to close the connection. */
const IDLE_CHECK_MS = 250;

interface HostOptions extends BridgeOptions {
  rooms?: LocalRooms;
  /** The built client's folder, or null to serve the sources through Vite with hot reloading. */
  clientFolder: string | null;
  /** Brotli and gzip copies of the client's assets, written by the build. */
  precompressedFolder?: string;
  /** Addresses and ranges whose X-Forwarded-For header is believed. */
  trustedProxies?: string[];
}

/** Whether the host waits for a request before it stops. A download can be resumed, and a request that is still arriving repeated. */
const mustFinish = ({ req: { method = '', url = '', complete } }: ServerResponse) =>
  !['GET', 'HEAD'].includes(method) && (complete || isUpload(method, url.split('?')[0] ?? ''));

/** Sends the framework's 4xx errors, such as a malformed URL, as plain status text without a stack trace. */
const sendClientError: ErrorRequestHandler = (error, _request, response, next) => {
  const { status } = error;
  if (response.headersSent || !(status >= 400 && status < 500)) return next(error);
  response
    .status(status)
    .type('text/plain')
    .send(STATUS_CODES[status] ?? 'Bad Request');
};

async function listen(server: TcpServer, options: ListenOptions): Promise<number> {
  await once(server.listen({ host: '0.0.0.0', backlog: BACKLOG, ...options }), 'listening');
  return (server.address() as AddressInfo).port;
}

export interface Host {
  server: Server;
  /** Resolves with the port, which is any free one for 0. */
  listen(port: number): Promise<number>;
  /** Stops accepting connections, closes WebSockets and waits for requests in flight. Only writes and uploads get more than a second. */
  close(): Promise<void>;
}

/** Creates the HTTP server for the API, WebSockets and the client. */
export async function createHost(options: HostOptions): Promise<Host> {
  const { clientFolder, precompressedFolder, rooms, trustedProxies = ['loopback'], ...bridge } = options;
  const disableHashQueue = enableHashQueue();
  const app = express().disable('x-powered-by').set('trust proxy', trustedProxies);
  // Only the API and, in development, Vite accept WebSockets. Other upgrade requests are handled as ordinary requests.
  const shouldUpgradeCallback = ({ method, url = '', headers }: IncomingMessage) =>
    method === 'GET' &&
    headers.upgrade?.toLowerCase() === 'websocket' &&
    (API_PATH.test(url) || (!clientFolder && /^vite-/.test(headers['sec-websocket-protocol'] ?? '')));
  const server = createServer({ requestTimeout: REQUEST_TIMEOUT_MS, keepAliveTimeout: KEEP_ALIVE_MS, shouldUpgradeCallback }, app);

  const sockets = new Set<Socket>();
  server.on('connection', (socket: Socket) => {
    sockets.add(socket);
    socket.once('close', () => sockets.delete(socket));
  });
  const pending = new Set<ServerResponse>();
  let isClosing = false;
  // Registered before the app, which may respond at once.
  server.prependListener('request', (_request: IncomingMessage, response: ServerResponse) => {
    pending.add(response);
    response.once('close', () => pending.delete(response));
    if (isClosing) response.shouldKeepAlive = false;
  });

  const upgrade = apiUpgrade(bridge, rooms);
  server.on('upgrade', (request: IncomingMessage, socket: Socket, head: Buffer) => {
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

  const listeners: TcpServer[] = [server];
  for (let count = 1; count < LISTENING_SOCKETS; count++)
    listeners.push(new TcpServer({ allowHalfOpen: true, noDelay: true }, (socket) => server.emit('connection', socket)));

  return {
    server,
    async listen(requestedPort) {
      // Another host of the same user could share the port too. An exclusive socket fails if one already does.
      const probe = new TcpServer();
      const port = await listen(probe, { port: requestedPort });
      probe.close();
      for (const listener of listeners) await listen(listener, { port, reusePort: LISTENING_SOCKETS > 1 });
      return port;
    },
    async close() {
      isClosing = true;
      for (const response of pending) response.shouldKeepAlive = false;
      // Only closes the port. The HTTP server's own `close` also ends idle connections, on which a request may be arriving.
      const closed = Promise.all(listeners.map((listener) => new Promise((resolve) => TcpServer.prototype.close.call(listener, resolve))));
      const idleCheck = setInterval(() => server.closeIdleConnections(), IDLE_CHECK_MS);
      const cut = setTimeout(() => {
        const needed = new Set([...pending].filter(mustFinish).map(({ req }) => req.socket));
        for (const socket of sockets) if (!needed.has(socket)) socket.destroy();
      }, CLOSING_MS);
      rooms?.close();
      await vite?.close();
      await closed;
      clearInterval(idleCheck);
      clearTimeout(cut);
      disableHashQueue();
    },
  };
}

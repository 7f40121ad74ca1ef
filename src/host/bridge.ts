import { type IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { Readable } from 'node:stream';
import { finished, pipeline } from 'node:stream/promises';
import type { RequestHandler } from 'express';
import { clientOf } from '../worker/clientAddress.ts';
import type { WorkerEnv } from '../worker/env.ts';
import { handleHttpRequest } from '../worker/http.ts';
import { isUpload } from '../worker/requestBody.ts';
import { errorResponse } from '../worker/utils.ts';
import { BodyMemory, readBody } from './requestBodies.ts';
import type { LocalRooms } from './rooms.ts';
import { sendStoredFile } from './storedFile.ts';

/** Each proxy of a chain appends to X-Forwarded-Proto, so the first value is the protocol that the client used. */
function protocolOf(request: IncomingMessage): string {
  const forwarded = request.headersDistinct['x-forwarded-proto']?.[0]?.split(',')[0]?.trim().toLowerCase();
  if (forwarded === 'https' || forwarded === 'wss') return 'https';
  if (forwarded === 'http' || forwarded === 'ws') return 'http';
  return 'encrypted' in request.socket ? 'https' : 'http';
}

/** Passes a Node request to the request handler as a web `Request` with the URL that the client used. */
async function handleNodeRequest(
  request: IncomingMessage,
  { env, port }: BridgeOptions,
  omittedHeaders: string[],
  body?: RequestInit['body'],
): Promise<Response> {
  // A web `Request` can have neither this method nor a malformed URL.
  if (request.method === 'TRACE') return errorResponse('This method is not allowed.', 'METHOD_NOT_ALLOWED', 405);
  const url = URL.parse(request.url ?? '/', `${protocolOf(request)}://${request.headers.host ?? `localhost:${port}`}`);
  if (!url) return errorResponse('The Host header or the URL is malformed.');
  const headers = new Headers();
  for (const [name, values = []] of Object.entries(request.headersDistinct)) {
    if (!omittedHeaders.includes(name)) for (const value of values) headers.append(name, value);
  }
  const init = { method: request.method, headers, body, duplex: 'half' } as RequestInit;
  return handleHttpRequest(new Request(url, init), env);
}

/** Media are streamed; JSON is already in memory and is sent in one write. */
async function sendWebResponse(webResponse: Response, response: ServerResponse): Promise<void> {
  // Video players often abort requests, and a body that is neither read nor cancelled keeps its file open.
  if (response.headersSent || response.destroyed) return void webResponse.body?.cancel();
  response.statusCode = webResponse.status;
  for (const [name, value] of webResponse.headers) {
    try {
      response.appendHeader(name, value);
    } catch {
      // Skip a header that Node rejects instead of failing the response.
    }
  }
  if (!response.hasHeader('Content-Type')) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (!webResponse.body || response.req.method === 'HEAD') {
    await webResponse.body?.cancel();
    response.end();
  } else if (String(response.getHeader('Content-Type')).startsWith('application/json')) {
    response.end(new Uint8Array(await webResponse.arrayBuffer()));
  } else if (!(await sendStoredFile(webResponse.body, response))) {
    await pipeline(Readable.fromWeb(webResponse.body as Parameters<typeof Readable.fromWeb>[0]), response);
  }
}

export interface BridgeOptions {
  env: WorkerEnv;
  /** Used in the URL of a request that has no Host header. */
  port: number;
}

/** Passes API requests to the request handler and sends its responses. */
export function apiBridge({ env, port }: BridgeOptions): RequestHandler {
  const bodyMemory = new BodyMemory();
  return async (request, response) => {
    const streamsToStorage = isUpload(request.method, request.path);
    const hasBody = request.method !== 'GET' && request.method !== 'HEAD';
    const body = hasBody ? readBody(request, streamsToStorage ? undefined : bodyMemory) : undefined;
    try {
      // Real upgrades go through `apiUpgrade`, so an Upgrade header here must not reach the realtime route.
      const omittedHeaders = streamsToStorage ? ['upgrade'] : ['content-length', 'upgrade'];
      // Behind a proxy that `TRUSTED_PROXIES` names, `request.ip` is the address that the proxy forwarded.
      const options = { env: { ...env, CLIENT_ADDRESS: clientOf(request.ip) }, port };
      const webResponse = await handleNodeRequest(request, options, omittedHeaders, body?.stream);
      // Without keep-alive Node closes the socket after the response, and a client that is still sending would only see a reset.
      if (body && !response.shouldKeepAlive && !request.complete) {
        await body.end();
        await finished(request).catch(() => {});
      }
      await sendWebResponse(webResponse, response);
    } catch (error) {
      if (response.destroyed) return;
      console.error('[Kelumi API Server Error]:', error);
      if (response.headersSent) return void response.destroy();
      const message = (error instanceof Error && error.message) || 'Internal API Server Error';
      response.status(500).json({ success: false, error: { code: 'SERVER_ERROR', message } });
    } finally {
      await body?.end();
    }
  };
}

/** Handles a WebSocket upgrade: the socket joins its room, or gets the handler's error as an ordinary HTTP response. */
export function apiUpgrade({ env, port }: BridgeOptions, rooms?: LocalRooms) {
  return async (request: IncomingMessage, socket: Socket, head: Buffer): Promise<void> => {
    socket.on('error', () => socket.destroy());
    try {
      const webResponse = await handleNodeRequest(request, { env: { ...env }, port }, []);
      const room = rooms?.takeUpgrade(webResponse);
      if (room !== undefined) return rooms?.join(room, request, socket, head);
      const response = new ServerResponse(request);
      response.shouldKeepAlive = false;
      response.assignSocket(socket);
      response.on('finish', () => socket.end());
      await sendWebResponse(webResponse, response);
    } catch (error) {
      console.error('[Kelumi API Server Error]:', error);
      socket.destroy();
    }
  };
}

import { type IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { RequestHandler } from 'express';
import type { WorkerEnv } from '../worker/env.ts';
import { handleHttpRequest } from '../worker/http.ts';
import { isUpload } from './body.ts';
import type { LocalRooms } from './rooms.ts';

/** The request as the entry wants it: the address that the caller sees, every header, the body's own bytes. */
function toWebRequest(request: IncomingMessage, port: number, leftOut: string[], body?: RequestInit['body']): Request {
  const protocol = request.headers['x-forwarded-proto'] ?? ('encrypted' in request.socket ? 'https' : 'http');
  const url = new URL(request.url ?? '/', `${protocol}://${request.headers.host ?? `localhost:${port}`}`);
  const headers = new Headers();
  for (const [name, values = []] of Object.entries(request.headersDistinct)) {
    if (!leftOut.includes(name)) for (const value of values) headers.append(name, value);
  }
  return new Request(url, { method: request.method, headers, body, duplex: 'half' } as RequestInit);
}

/** Sends the entry's answer. Media stream through; JSON is in memory already and goes out in one piece. */
async function sendAnswer(answer: Response, response: ServerResponse): Promise<void> {
  // Players drop requests all the time, and a body that nobody reads or cancels keeps its file open.
  if (response.headersSent || response.destroyed) return void answer.body?.cancel();
  response.statusCode = answer.status;
  for (const [name, value] of answer.headers) {
    try {
      response.appendHeader(name, value);
    } catch {
      // A header that cannot be sent must not cost the answer.
    }
  }
  if (!response.hasHeader('Content-Type')) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (!answer.body || response.req.method === 'HEAD') {
    await answer.body?.cancel();
    response.end();
  } else if (String(response.getHeader('Content-Type')).startsWith('application/json')) {
    response.end(new Uint8Array(await answer.arrayBuffer()));
  } else {
    await pipeline(Readable.fromWeb(answer.body as Parameters<typeof Readable.fromWeb>[0]), response);
  }
}

/** A body that arrives while it is read. `finish` lets the rest run dry, so that the sender hears the answer. */
function arrivingBody(request: IncomingMessage) {
  const chunks = request.iterator({ destroyOnReturn: false });
  const stream = new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        const { done, value } = await chunks.next();
        if (done) controller.close();
        else controller.enqueue(value);
      },
    },
    { highWaterMark: 0 },
  );
  const finish = async () => {
    await chunks.return?.();
    request.resume();
  };
  return { stream, finish };
}

export interface BridgeOptions {
  env: WorkerEnv;
  /** Named in addresses when a request does not say which host it wants. */
  port: number;
}

/** Hands every API request to the request entry and its answer back. */
export function apiBridge({ env, port }: BridgeOptions): RequestHandler {
  return async (request, response) => {
    const read = request.method === 'GET' || request.method === 'HEAD' ? undefined : request.body;
    const arriving = isUpload(request) ? arrivingBody(request) : undefined;
    try {
      // Without a real upgrade its header is only a claim.
      const leftOut = arriving ? ['upgrade'] : ['content-length', 'upgrade'];
      const webRequest = toWebRequest(request, port, leftOut, arriving?.stream ?? read);
      await sendAnswer(await handleHttpRequest(webRequest, { ...env }), response);
    } catch (error) {
      if (response.destroyed) return;
      console.error('[Kelumi API Server Error]:', error);
      if (response.headersSent) return void response.destroy();
      const message = (error instanceof Error && error.message) || 'Internal API Server Error';
      response.status(500).json({ success: false, error: { code: 'SERVER_ERROR', message } });
    } finally {
      await arriving?.finish();
    }
  };
}

/** The same for a request that asks for a socket: it joins its room, or hears the refusal as an ordinary answer. */
export function apiUpgrade({ env, port }: BridgeOptions, rooms?: LocalRooms) {
  return async (request: IncomingMessage, socket: Socket, head: Buffer): Promise<void> => {
    socket.on('error', () => socket.destroy());
    try {
      const answer = await handleHttpRequest(toWebRequest(request, port, []), { ...env });
      const room = rooms?.takeUpgrade(answer);
      if (room !== undefined) return rooms?.join(room, request, socket, head);
      const response = new ServerResponse(request);
      response.shouldKeepAlive = false;
      response.assignSocket(socket);
      response.on('finish', () => socket.end());
      await sendAnswer(answer, response);
    } catch (error) {
      console.error('[Kelumi API Server Error]:', error);
      socket.destroy();
    }
  };
}

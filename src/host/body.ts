import type { IncomingMessage } from 'node:http';
import express, { type RequestHandler } from 'express';

/** Their bodies may be larger than memory should hold, so they are passed on as they arrive. */
const UPLOAD_ROUTES =
  /^\/api\/(?:posts\/(?:upload|upload\/multipart\/part|comment-media\/upload|comment-audio\/upload)|messages\/conversations\/[^/]+\/media)\/?(?:\?|$)/;

export const isUpload = ({ method, url = '' }: IncomingMessage): boolean => method === 'POST' && UPLOAD_ROUTES.test(url);

function isJsonDocument(body: Buffer): boolean {
  try {
    const value: unknown = JSON.parse(body.toString());
    return typeof value === 'object' && value !== null;
  } catch {
    return false;
  }
}

/** Reads every other body as it came, into `request.body`. */
export const readBody = express.raw({ limit: '15mb', type: (request) => !isUpload(request), inflate: false });

/** Refuses JSON that is none. Clients send the JSON type on bodiless requests too, so nothing is no broken document. */
export const checkJson: RequestHandler = (request, _response, next) => {
  const { body } = request;
  const broken = Buffer.isBuffer(body) && body.length > 0 && request.is('application/json') && !isJsonDocument(body);
  next(broken ? Object.assign(new Error('The body is not a JSON document.'), { status: 400 }) : undefined);
};

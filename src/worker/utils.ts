/*
 * Builds the worker's JSON replies and CORS headers. Successes and errors share one envelope with
 * `success` and `meta`, so clients can tell them apart by the body alone. The CORS part accepts an
 * origin if any one of several rules matches.
 */
import type { WorkerEnv } from './env.ts';

function jsonResponse(data: unknown, status = 200, headers: Record<string, string> = {}): Response {
  return new Response(JSON.stringify(data), {
    status,
    headers: new Headers({ 'Content-Type': 'application/json; charset=utf-8', ...headers }),
  });
}

const meta = () => ({ timestamp: Date.now(), version: 'v1' });

export function successResponse(data?: unknown, status = 200, headers: Record<string, string> = {}): Response {
  return jsonResponse({ success: true, data, meta: meta() }, status, headers);
}

export function errorResponse(message: string, code = 'BAD_REQUEST', status = 400, details?: unknown): Response {
  // `JSON.stringify` omits `details` when it is undefined.
  return jsonResponse({ success: false, error: { code, message, details }, meta: meta() }, status);
}

/** The two custom schemes are those of the phone app's web views. */
const APP_ORIGINS = ['https://localhost', 'http://localhost', 'capacitor://localhost', 'ionic://localhost'];

function matchesWhole(pattern: string | undefined, text: string): boolean {
  if (!pattern) return false;
  try {
    // The group keeps alternatives inside the anchors: without it, "a|b" would accept any text
    // that starts with "a" or ends with "b".
    return new RegExp(`^(?:${pattern})$`, 'i').test(text);
  } catch {
    // An invalid pattern matches nothing, instead of making the request fail.
    return false;
  }
}

/** `APP_HOSTNAME`, else the host of `APP_URL`, else "localhost". */
export function appHostname(env: Pick<WorkerEnv, 'APP_HOSTNAME' | 'APP_URL'>): string {
  if (env.APP_HOSTNAME) return env.APP_HOSTNAME;
  return env.APP_URL && URL.canParse(env.APP_URL) ? new URL(env.APP_URL).hostname : 'localhost';
}

/**
 * An allowed origin is echoed, since browsers refuse "*" for requests with credentials. "*" is
 * sent only when an allowed request has no `Origin` header.
 */
export function getCorsHeaders(request: Request, allowedOrigins = '*', env: WorkerEnv = {}): Record<string, string> {
  const origin = request.headers.get('Origin') ?? '';
  const listed = allowedOrigins.split(',').map((item) => item.trim());
  const allowed =
    allowedOrigins === '*' ||
    (origin !== '' && listed.includes(origin)) ||
    matchesWhole(env.PREVIEW_ORIGIN_PATTERN, origin) ||
    APP_ORIGINS.includes(origin) ||
    origin === `https://${appHostname(env)}`;
  return {
    'Access-Control-Allow-Origin': allowed ? origin || '*' : 'null',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, OPTIONS',
    'Access-Control-Allow-Headers': 'Content-Type, Authorization, X-Requested-With, Idempotency-Key, X-Paystack-Signature',
    'Access-Control-Allow-Credentials': 'true',
    'Access-Control-Max-Age': '86400',
  };
}

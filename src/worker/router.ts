import type { KelumiDatabase } from '../server/db.ts';
import type { RouteEnv, RouteHandler } from './env.ts';
import { requestOrigin } from './origin.ts';
import { parseBody } from './requestBody.ts';
import { errorResponse } from './utils.ts';

/** An expected failure. Throw it anywhere in a route and the request handler responds with the error envelope. */
export class HttpError extends Error {
  readonly status: number;
  readonly code: string;
  readonly details?: unknown;

  constructor(status: number, code: string, message: string, details?: unknown) {
    super(message);
    this.name = 'HttpError';
    this.status = status;
    this.code = code;
    this.details = details;
  }

  toResponse(): Response {
    return errorResponse(this.message, this.code, this.status, this.details);
  }
}

/** Thrown by the sign-in provider checks, and when the server has no signing secret. */
export class ProviderAuthError extends HttpError {
  constructor(message: string, code: string, status = 400) {
    super(status, code, message);
    this.name = 'ProviderAuthError';
  }
}

export interface Call {
  request: Request;
  url: URL;
  env: RouteEnv;
  db: KelumiDatabase;
  /** The origin for URLs in the response (see `requestOrigin`). */
  origin: string;
  /** Path parameters, percent-decoded. */
  params: Record<string, string>;
}

/** Join several methods with "|". In a pattern ":name" matches one segment and "*name" the rest; a RegExp uses named groups. */
export type Route = [method: string, pattern: string | RegExp, handler: (call: Call) => Promise<Response> | Response];

export interface RouteOptions {
  /** Whether one "/" may follow any path of the table. */
  trailingSlash?: boolean;
  /** The message of the module's 404. */
  notFound?: (call: Call) => string | Promise<string>;
  /** Runs before matching, for checks that apply to every path of the module. */
  before?: (call: Call) => unknown;
}

function compile(pattern: string | RegExp, trailingSlash: boolean): RegExp {
  if (pattern instanceof RegExp) return pattern;
  const source = pattern
    .split(/([:*]\w+)/)
    .map((piece) => {
      if (!/^[:*]\w/.test(piece)) return piece.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
      return `(?<${piece.slice(1)}>${piece[0] === '*' ? '.+' : '[^/]+'})`;
    })
    .join('');
  return new RegExp(`^${source}${trailingSlash ? '/?' : ''}$`);
}

/** The path parameters, or null if the path does not match or has a malformed percent escape. */
function readParams(test: RegExp, path: string): Record<string, string> | null {
  const match = test.exec(path);
  if (!match) return null;
  try {
    return Object.fromEntries(Object.entries(match.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value ?? '')]));
  } catch {
    return null;
  }
}

export const routeNotFound = ({ request, url }: Call): string => `Route not found: ${request.method} ${url.pathname}`;

/** Builds a route module. Routes are matched in order against the path after the prefix; the first match wins. */
export function defineRoutes(prefix: string, routes: Route[], options: RouteOptions = {}): RouteHandler {
  const { before, notFound = routeNotFound, trailingSlash = false } = options;
  const table = routes.map(([methods, pattern, handler]) => ({
    methods: methods.split('|'),
    test: compile(pattern, trailingSlash),
    handler,
  }));

  return async (request, url, env, db) => {
    const path = url.pathname.slice(prefix.length);
    const method = request.method.toUpperCase();
    const call: Call = { request, url, env, db, origin: requestOrigin(request, env), params: {} };
    await before?.(call);
    for (const route of table) {
      if (!route.methods.includes(method)) continue;
      const params = readParams(route.test, path);
      if (params) return route.handler({ ...call, params });
    }
    throw new HttpError(404, 'NOT_FOUND', await notFound(call));
  };
}

/** The body as JSON, whatever its Content-Type. An empty body is `{}`. */
export async function readJson(request: Request): Promise<unknown> {
  const body = await parseBody(request);
  if (body === undefined) throw new HttpError(400, 'BAD_REQUEST', 'The request body is not valid JSON.');
  return body;
}

/** The body as a JSON object, or null when it is anything else. */
export async function readObject(request: Request): Promise<Record<string, unknown> | null> {
  const body = await parseBody(request);
  return typeof body === 'object' && body !== null && !Array.isArray(body) ? (body as Record<string, unknown>) : null;
}

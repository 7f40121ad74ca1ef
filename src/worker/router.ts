import type { KelumiDatabase } from '../server/db.ts';
import type { RouteEnv, RouteHandler } from './env.ts';
import { errorResponse } from './utils.ts';

/** An expected refusal: thrown anywhere in a route, answered as the error envelope. */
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

/** A refusal of the sign-in providers' checks, or of a server without a signing secret. */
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
  /** The path's variable parts, percent-decoded. */
  params: Record<string, string>;
}

/** Several methods are joined by "|". A pattern's ":name" is one segment, "*name" the rest; an expression names its groups. */
export type Route = [method: string, pattern: string | RegExp, handler: (call: Call) => Promise<Response> | Response];

interface RouteOptions {
  /** Whether one "/" may follow any path of the table. */
  trailingSlash?: boolean;
  /** The module's own answer to paths that it does not serve; `path` is the part behind the prefix. */
  notFound: (request: Request, path: string) => Response;
  /** Runs before the table, for modules that ask for a session before anything else. */
  before?: (call: Omit<Call, 'params'>) => Promise<void>;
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

/** The path's variable parts, or null when the path does not fit or an escape in it is broken. */
function readParams(test: RegExp, path: string): Record<string, string> | null {
  const match = test.exec(path);
  if (!match) return null;
  try {
    return Object.fromEntries(Object.entries(match.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value ?? '')]));
  } catch {
    return null;
  }
}

/** A route module: its table is tried top to bottom on the path behind the prefix, first match wins. */
export function defineRoutes(prefix: string, routes: Route[], options: RouteOptions): RouteHandler {
  const table = routes.map(([methods, pattern, handler]) => ({
    methods: methods.split('|'),
    test: compile(pattern, options.trailingSlash ?? false),
    handler,
  }));

  return async (request, url, env, db) => {
    const path = url.pathname.slice(prefix.length);
    const method = request.method.toUpperCase();
    await options.before?.({ request, url, env, db });
    for (const route of table) {
      if (!route.methods.includes(method)) continue;
      const params = readParams(route.test, path);
      if (params) return route.handler({ request, url, env, db, params });
    }
    return options.notFound(request, path);
  };
}

/** The body as JSON. An empty body is an empty object, since clients send the JSON type on bodiless requests too. */
export async function readJson(request: Request): Promise<unknown> {
  const text = await request.text();
  if (text.trim() === '') return {};
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own message quotes the body, which may hold a password, and messages reach the log.
    throw new SyntaxError('The request body is not valid JSON.');
  }
}

/** The body as a JSON object, or null when it is anything else. */
export async function readObject(request: Request): Promise<Record<string, unknown> | null> {
  try {
    const body = await readJson(request);
    return typeof body === 'object' && body !== null && !Array.isArray(body) ? (body as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

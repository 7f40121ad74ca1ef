import type { RouteHandler } from './env.ts';
import { type Call, defineRoutes, HttpError, type Route, type RouteOptions, routeNotFound } from './router.ts';
import { authenticateRequest } from './session.ts';

/** A request from a signed-in user. */
export interface MemberCall extends Call {
  userId: string;
  /** Empty for the development user. */
  sessionId: string;
}

type MemberHandler = (call: MemberCall) => Promise<Response> | Response;
type MemberRoute = [method: string, pattern: Route[1], handler: MemberHandler, signedOutMessage?: string];

interface MemberRouteOptions extends RouteOptions {
  /** Matched first, and need no session. */
  publicRoutes?: Route[];
  /** The message of the 401, for routes without their own. */
  signedOutMessage?: string;
  /** Whether guests get the 404 for an unknown path. Otherwise they get 401 on every path. */
  publicNotFound?: boolean;
  /** Whether requests without a session act for `DEVELOPMENT_USER_ID` in development. */
  allowDevelopmentUser?: boolean;
}

/** A route module that requires a session. */
export function defineMemberRoutes(prefix: string, routes: MemberRoute[], options: MemberRouteOptions): RouteHandler {
  const { publicRoutes = [], signedOutMessage = 'Authentication required.', notFound = routeNotFound } = options;

  async function authenticate(call: Call, message = signedOutMessage): Promise<MemberCall> {
    const { request, env, db } = call;
    const session = await authenticateRequest(request, env, db);
    if (session) return { ...call, userId: session.userId, sessionId: session.sessionId };
    if (options.allowDevelopmentUser && env.ENVIRONMENT === 'development' && env.DEVELOPMENT_USER_ID)
      return { ...call, userId: env.DEVELOPMENT_USER_ID, sessionId: '' };
    throw new HttpError(401, 'UNAUTHORIZED', message);
  }

  const members = routes.map(
    ([method, pattern, handler, message]): Route => [method, pattern, async (call) => handler(await authenticate(call, message))],
  );
  return defineRoutes(prefix, [...publicRoutes, ...members], {
    ...options,
    notFound: async (call) => notFound(options.publicNotFound ? call : await authenticate(call)),
  });
}

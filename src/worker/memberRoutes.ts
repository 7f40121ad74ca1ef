import type { RouteHandler } from './env.ts';
import { type Call, defineRoutes, type Route } from './router.ts';
import { requireUser } from './session.ts';
import { errorResponse } from './utils.ts';

/** A request from a signed-in user. */
export interface MemberCall extends Call {
  userId: string;
}

type MemberHandler = (call: MemberCall) => Promise<Response> | Response;
type MemberRoute = [method: string, pattern: Route[1], handler: MemberHandler];

export const ANY_METHOD = 'GET|HEAD|POST|PUT|PATCH|DELETE';

const forMembers =
  (handler: MemberHandler) =>
  async (call: Call): Promise<Response> =>
    handler({ ...call, userId: (await requireUser(call, 'Authentication required.')).userId });

/**
 * A route module that requires a session: guests get 401 on every path, even unknown ones. `publicRoutes` are matched first
 * and need no session.
 */
export function defineMemberRoutes(
  prefix: string,
  routes: MemberRoute[],
  notFoundMessage: string,
  publicRoutes: Route[] = [],
): RouteHandler {
  const notFound = () => errorResponse(notFoundMessage, 'NOT_FOUND', 404);
  const members = [...routes, [ANY_METHOD, /^/, notFound] satisfies MemberRoute].map(
    ([method, pattern, handler]): Route => [method, pattern, forMembers(handler)],
  );
  return defineRoutes(prefix, [...publicRoutes, ...members], { notFound });
}

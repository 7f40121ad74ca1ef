import type { RouteHandler } from './env.ts';
import { type Call, defineRoutes, type Route } from './router.ts';
import { requireUser } from './session.ts';
import { errorResponse } from './utils.ts';

/** A request of a signed-in person. */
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
 * A route module for people with a session. Everybody else hears 401 on all its paths, served or not, but those of `open`,
 * which are tried first.
 */
export function defineMemberRoutes(prefix: string, routes: MemberRoute[], missing: string, open: Route[] = []): RouteHandler {
  const notFound = () => errorResponse(missing, 'NOT_FOUND', 404);
  const members = [...routes, [ANY_METHOD, /^/, notFound] satisfies MemberRoute].map(
    ([method, pattern, handler]): Route => [method, pattern, forMembers(handler)],
  );
  return defineRoutes(prefix, [...open, ...members], { notFound });
}

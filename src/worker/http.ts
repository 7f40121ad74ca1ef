/*
 * Turns a request into a response: it answers preflights, checks the body, picks a handler by path
 * and converts thrown errors into error responses. `handleHttpRequest` wraps `dispatch`, so CORS
 * headers are added in one place, to successes and failures alike. Handlers receive a copy of the
 * settings in which the database and the mail queue are filled in, so they need not deal with
 * either being absent.
 */
import { defaultLocalDb } from '#default-db';
import type { EmailQueue } from '../server/bindings.ts';
import { KelumiDatabase } from '../server/db.ts';
import { REELS_CATEGORIES } from '../shared/wire/posts.ts';
import type { RouteEnv, RouteHandler, WorkerEnv } from './env.ts';
import { checkBody, RejectedBody } from './requestBody.ts';
import { HttpError } from './router.ts';
import { handleAdsRoutes } from './routes/ads.ts';
import { handleAuthRoutes } from './routes/auth.ts';
import { handleAvatarRoutes } from './routes/avatars.ts';
import { handleMessagesRealtimeRoute, handleMessagesRoutes } from './routes/messages.ts';
import { handleNotificationRoutes } from './routes/notifications.ts';
import { handlePasskeyRoutes } from './routes/passkeys.ts';
import { handlePostsRoutes } from './routes/posts.ts';
import { handleReelsRoutes } from './routes/reels.ts';
import { handleRetentionRoutes } from './routes/retention.ts';
import { handleSocialGraphRoutes } from './routes/socialGraph.ts';
import { handleWalletRoutes } from './routes/wallet.ts';
import { handleWebhooksRoutes } from './routes/webhooks.ts';
import { errorResponse, getCorsHeaders, successResponse } from './utils.ts';

/** A no-op queue for deployments without one. The job stays in the outbox table. */
const defaultLocalEmailQueue: EmailQueue = { send: async () => {} };

/**
 * Compares plain characters, not path segments: `/api/auth` also takes `/api/authx`, and the
 * chosen handler must answer 404 for such paths itself.
 */
const startsWith = (prefix: string) => (path: string) => path.startsWith(prefix);

/** First match wins. */
const DISPATCH: [test: (path: string) => boolean, handler: RouteHandler][] = [
  [startsWith('/api/social'), handleSocialGraphRoutes],
  [(path) => path === '/api/messages/realtime', handleMessagesRealtimeRoute],
  [startsWith('/api/messages'), handleMessagesRoutes],
  [startsWith('/api/auth/passkeys'), handlePasskeyRoutes],
  [startsWith('/api/auth'), handleAuthRoutes],
  [startsWith('/api/reels'), handleReelsRoutes],
  [startsWith('/api/posts'), handlePostsRoutes],
  [startsWith('/api/wallet'), handleWalletRoutes],
  [startsWith('/api/notifications'), handleNotificationRoutes],
  [startsWith('/api/ads'), handleAdsRoutes],
  [startsWith('/api/webhooks'), handleWebhooksRoutes],
  [startsWith('/api/avatars/'), handleAvatarRoutes],
  [(path) => path === '/api/retention/event', handleRetentionRoutes],
];

/**
 * Matched exactly and for any method, so `POST /api/health` succeeds while `/api/health/` falls
 * through to the 404.
 */
const HEALTH_PATHS = ['/api', '/api/', '/api/health'];

function healthRecord(env: WorkerEnv) {
  return {
    service: 'Kelumi Production API Worker',
    status: 'healthy',
    environment: env.ENVIRONMENT || 'development',
    version: 'v1',
    hostnames: { marketing: env.MARKETING_HOSTNAME ?? '', app: env.APP_HOSTNAME ?? '', api: env.API_HOSTNAME ?? '' },
    reelsCategories: REELS_CATEGORIES,
    database: env.DB ? 'Cloudflare D1 (Live)' : 'Local D1 Simulator',
    timestamp: Date.now(),
  };
}

/**
 * Failures of the body check and of the handler become responses here, so that the caller can
 * still add CORS headers to them.
 */
async function dispatch(request: Request, url: URL, env: WorkerEnv): Promise<Response> {
  const path = url.pathname;
  try {
    // Runs before routing, so a rejected body is refused even on a health path or an unknown one.
    // It must stay inside the `try`, which turns `RejectedBody` into its response.
    await checkBody(request, path);
    if (HEALTH_PATHS.includes(path)) return successResponse(healthRecord(env));
    // The order of the table matters: `/api/auth/passkeys` would end up in the general auth
    // handler if `/api/auth` came first, and the realtime path in the messages handler.
    const handler = DISPATCH.find(([test]) => test(path))?.[1];
    if (!handler) return errorResponse(`Endpoint ${request.method} ${path} not found on Kelumi API.`, 'NOT_FOUND', 404);

    // Built only once a handler is found, so health checks and unknown paths never call
    // `defaultLocalDb`.
    const routeEnv: RouteEnv = {
      ...env,
      DB: env.DB ?? defaultLocalDb(),
      EMAIL_QUEUE: env.EMAIL_QUEUE ?? defaultLocalEmailQueue,
    };
    // The `await` is needed: without it, a rejected handler promise would leave this function
    // without passing through the `catch` below.
    return await handler(request, url, routeEnv, new KelumiDatabase(routeEnv.DB));
  } catch (error) {
    if (error instanceof HttpError || error instanceof RejectedBody) return error.toResponse();
    console.error(`[KELUMI] ${request.method} ${path} failed:`, error);
    return errorResponse((error instanceof Error && error.message) || 'Internal Worker Error', 'SERVER_ERROR', 500);
  }
}

/** The entry point of the API, on the edge platform and in the standalone host alike. */
export async function handleHttpRequest(request: Request, env: WorkerEnv = {}, _context?: unknown): Promise<Response> {
  const url = new URL(request.url);
  const cors = getCorsHeaders(request, env.CORS_ORIGIN || '*', env);
  // Answered before `dispatch`, so no handler ever sees an OPTIONS request and a preflight
  // succeeds even for an unknown path.
  if (request.method.toUpperCase() === 'OPTIONS') return new Response(null, { status: 204, headers: { ...cors, Vary: 'Origin' } });

  const response = await dispatch(request, url, env);
  // A WebSocket upgrade only works if the platform gets the room's own response object back.
  if (response.status === 101) return response;
  // Copied, because the headers of a fetched response are immutable.
  const headers = new Headers(response.headers);
  // `set` replaces a CORS header that the handler may have sent, whereas `Vary` is appended below
  // to keep the handler's own values.
  for (const [name, value] of Object.entries(cors)) headers.set(name, value);
  // The allowed origin echoes the request's, so a cache must not reuse the response for another origin.
  headers.append('Vary', 'Origin');
  return new Response(response.body, { status: response.status, statusText: response.statusText, headers });
}

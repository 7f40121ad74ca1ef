// Entry point on the edge platform. `wrangler.json` declares its bindings.

import { clientOf } from './clientAddress.ts';
import { consumeMailQueue } from './edge/mailQueue.ts';
import { type ClientFiles, servePage } from './edge/pages.ts';
import type { WorkerEnv } from './env.ts';
import { handleHttpRequest } from './http.ts';

export { MessagingRoom } from './edge/room.ts';

interface ExecutionContext {
  waitUntil(work: Promise<unknown>): void;
}

export default {
  fetch(request: Request, env: WorkerEnv & { ASSETS?: ClientFiles }, context: ExecutionContext): Promise<Response> {
    if (env.ASSETS && !/^\/api/i.test(new URL(request.url).pathname)) return servePage(request, env.ASSETS);
    // The platform sets this header itself, whatever the client sends.
    const client = clientOf(request.headers.get('CF-Connecting-IP') ?? undefined);
    const response = handleHttpRequest(request, { ...env, CLIENT_ADDRESS: client }, context);
    // The platform cancels a request when its client disconnects, which would drop whatever follows a commit, such as notifications.
    context.waitUntil(response);
    return response;
  },
  queue: consumeMailQueue,
};

import { type Call, HttpError } from './router.ts';

/** Wraps a route so that unexpected errors become a 500 with this code, and the error's message or the fallback. */
export function withErrorCode<C extends Call>(code: string, fallback: string, handler: (call: C) => Promise<Response>) {
  return async (call: C): Promise<Response> => {
    try {
      return await handler(call);
    } catch (error) {
      if (error instanceof HttpError) throw error;
      console.error(`[KELUMI] ${call.request.method} ${call.url.pathname} failed:`, error);
      throw new HttpError(500, code, (error instanceof Error && error.message) || fallback);
    }
  };
}

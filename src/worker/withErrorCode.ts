import { type Call, HttpError } from './router.ts';

/** A route whose unplanned failures carry a code of their own, with the failure's text or the fallback. */
export function withErrorCode(code: string, fallback: string, handler: (call: Call) => Promise<Response>) {
  return async (call: Call): Promise<Response> => {
    try {
      return await handler(call);
    } catch (error) {
      if (error instanceof HttpError) throw error;
      console.error(`[KELUMI] ${call.request.method} ${call.url.pathname} failed:`, error);
      throw new HttpError(500, code, (error instanceof Error && error.message) || fallback);
    }
  };
}

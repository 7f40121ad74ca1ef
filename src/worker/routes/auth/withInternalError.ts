import type { Call } from '../../router.ts';
import { withErrorCode } from '../../withErrorCode.ts';

/** Reports unexpected errors as `INTERNAL_ERROR`, with their own message or the fallback. */
export const withInternalError = (fallback: string, handler: (call: Call) => Promise<Response>) =>
  withErrorCode('INTERNAL_ERROR', fallback, handler);

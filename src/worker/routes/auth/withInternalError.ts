import type { Call } from '../../router.ts';
import { withErrorCode } from '../../withErrorCode.ts';

/** An identity route whose unplanned failures are told with their own text, or with this one. */
export const withInternalError = (fallback: string, handler: (call: Call) => Promise<Response>) =>
  withErrorCode('INTERNAL_ERROR', fallback, handler);

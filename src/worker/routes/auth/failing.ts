import { failingAs } from '../../failingAs.ts';
import type { Call } from '../../router.ts';

/** An identity route whose unplanned failures are told with their own text, or with this one. */
export const failing = (fallback: string, handler: (call: Call) => Promise<Response>) => failingAs('INTERNAL_ERROR', fallback, handler);

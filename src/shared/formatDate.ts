import { onFirstUse } from './onFirstUse.ts';

const day = onFirstUse(() => new Intl.DateTimeFormat('en-NG', { day: 'numeric', month: 'short', year: 'numeric' }));

/** Formats epoch milliseconds as "5 Mar 2026". */
export const formatDate = (time: number): string => day().format(time);

/** Undefined on phones that lack `AbortSignal.timeout`, where the request then has no time limit. */
export const timeoutSignal = (ms: number): AbortSignal | undefined => AbortSignal.timeout?.(ms);

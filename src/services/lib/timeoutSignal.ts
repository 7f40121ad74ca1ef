/** Undefined on phones that lack `AbortSignal.timeout`, where the request then has no time limit. */
export function timeoutSignal(ms: number, cancelled?: AbortSignal | null): AbortSignal | undefined {
  const limit = AbortSignal.timeout?.(ms);
  // Older browsers cannot combine signals. The request then continues.
  return (limit && cancelled && AbortSignal.any?.([limit, cancelled])) ?? limit;
}

/** Also aborts with `cancelled`. Undefined on phones that lack `AbortSignal.timeout`, where a request then has no time limit. */
export function timeoutSignal(ms: number, cancelled?: AbortSignal | null): AbortSignal | undefined {
  const limit = AbortSignal.timeout?.(ms);
  if (!cancelled) return limit;
  const either = new AbortController();
  for (const signal of [limit, cancelled]) {
    if (signal?.aborted) either.abort();
    signal?.addEventListener('abort', () => either.abort());
  }
  return either.signal;
}

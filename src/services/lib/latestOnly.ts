/** Returns true until `start` is called again. */
export type StillLatest = () => boolean;

/**
 * Detects stale responses, so that only the latest request is applied.
 *
 *     const loads = latestOnly();
 *     const latest = loads.start();
 *     const page = await fetchPage();
 *     if (!latest()) return;
 */
export function latestOnly() {
  let generation = 0;
  const join = (): StillLatest => {
    const joined = generation;
    return () => joined === generation;
  };
  return {
    /** Marks every request in flight as stale. */
    start(): StillLatest {
      generation += 1;
      return join();
    },
    /** Joins the current generation without invalidating it, for example to load the next page. */
    join,
  };
}

/** True until somebody starts anew. */
export type StillLatest = () => boolean;

/**
 * Tells answers that came too late from the one that counts.
 *
 *     const loads = latestOnly();
 *     const latest = loads.start();
 *     const page = await fetchPage();
 *     if (!latest()) return;
 */
export function latestOnly() {
  let generation = 0;
  const join = (): StillLatest => {
    const mine = generation;
    return () => mine === generation;
  };
  return {
    /** A new beginning: everything that is still under way becomes outdated. */
    start(): StillLatest {
      generation += 1;
      return join();
    },
    /** Belongs to what runs now, as a further page does to its list. */
    join,
  };
}

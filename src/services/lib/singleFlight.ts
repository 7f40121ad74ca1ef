/** Runs `load` one call at a time. Any number of calls made in the meantime cause one follow-up. `load` must not reject. */
export function singleFlight(load: () => Promise<void>): () => void {
  let isInFlight = false;
  let isOutdated = false;
  return async function run() {
    isOutdated = isInFlight;
    if (isInFlight) return;
    isInFlight = true;
    await load();
    isInFlight = false;
    if (isOutdated) run();
  };
}

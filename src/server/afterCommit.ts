/** Runs a side effect of a committed change. Errors are logged, never thrown, so that the request still reports success. */
export async function afterCommit(label: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn(`[KELUMI] ${label} failed after the change was stored:`, error instanceof Error ? error.message : error);
  }
}

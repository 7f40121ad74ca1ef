/** For what follows a stored change: the change stands whatever happens here, so a failure is logged and never thrown. */
export async function afterCommit(label: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn(`[KELUMI] ${label} failed after the change was stored:`, error instanceof Error ? error.message : error);
  }
}

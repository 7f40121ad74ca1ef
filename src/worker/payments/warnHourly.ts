const QUIET_MS = 3_600_000;
const loggedAt = new Map<string, number>();

/** Logs a problem with a payment provider at most once an hour, because anyone can cause it any number of times. */
export function warnHourly(message: string): void {
  const now = Date.now();
  if (now - (loggedAt.get(message) ?? 0) < QUIET_MS) return;
  loggedAt.set(message, now);
  console.warn(`[KELUMI_PAYMENT] ${message}`);
}

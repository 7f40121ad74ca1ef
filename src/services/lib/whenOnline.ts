/** Limited, because browsers may wrongly report being offline. */
const MAX_OFFLINE_MS = 60_000;

/** Resolves when the browser is online, or has waited long enough. */
export async function whenOnline(): Promise<void> {
  if (navigator.onLine !== false) return;
  await new Promise((resolve) => {
    window.addEventListener('online', resolve, { once: true });
    setTimeout(resolve, MAX_OFFLINE_MS);
  });
}

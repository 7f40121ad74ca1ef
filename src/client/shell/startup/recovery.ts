import { storedText } from '#/services/lib/index.ts';

/** Set while the page has just reloaded itself, so that it does not do so for ever. */
const wasReloaded = storedText('kelumi_chunk_reloaded', 'session');

const RELOAD_PAUSE_MS = 5000;
const ANSWER_WITHIN_MS = 3000;

/** Without the server, what the offline worker keeps is all there is of the app: it must not be thrown away. */
const canLoadAnew = (): Promise<boolean> =>
  fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(ANSWER_WITHIN_MS) }).then(
    ({ ok }) => ok,
    () => false,
  );

async function deleteCaches(): Promise<void> {
  if (!('caches' in window)) return;
  await Promise.allSettled((await caches.keys()).map((name) => caches.delete(name)));
}

async function removeWorkers(): Promise<void> {
  if (!('serviceWorker' in navigator)) return;
  const workers = await navigator.serviceWorker.getRegistrations();
  await Promise.allSettled(workers.map((worker) => worker.unregister()));
}

/** After a new release the old page asks for modules that are gone: it starts anew, once. */
export function recoverFromFailedLoads(): void {
  window.addEventListener('vite:preloadError', async (event) => {
    console.warn('[KELUMI] A part of the app could not be loaded.', event);
    if (!(await canLoadAnew()) || wasReloaded.read()) return;
    // Without a note of it the next page would do the same again.
    if (!wasReloaded.write('true')) return;
    deleteCaches().catch(() => undefined);
    window.location.reload();
  });
  setTimeout(wasReloaded.remove, RELOAD_PAUSE_MS);
}

/** Drops everything that may keep a broken version alive, and starts anew. */
export async function reloadClean(): Promise<void> {
  try {
    wasReloaded.remove();
    if (await canLoadAnew()) {
      await removeWorkers();
      await deleteCaches();
    }
  } catch (error) {
    console.warn('[KELUMI] Recovery cleanup could not fully complete:', error);
  }
  const address = new URL(window.location.href);
  address.searchParams.set('kelumi_recovery', String(Date.now()));
  window.location.replace(address);
}

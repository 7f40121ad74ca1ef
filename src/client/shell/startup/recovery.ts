import { storedText, timeoutSignal } from '#/services/lib/index.ts';

/** Set for a few seconds after an automatic reload, to prevent a reload loop. */
const wasReloaded = storedText('kelumi_chunk_reloaded', 'session');

const RELOAD_PAUSE_MS = 5000;
const PROBE_TIMEOUT_MS = 3000;

/** While the server is unreachable, the service worker's cache is the only copy of the app and must not be deleted. */
const isServerReachable = (): Promise<boolean> =>
  fetch('/', { method: 'HEAD', cache: 'no-store', signal: timeoutSignal(PROBE_TIMEOUT_MS) }).then(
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

/**
 * Reloads the page once when a chunk fails to load. The server keeps the files of the last five builds, but a page can have been
 * open for longer.
 */
export function recoverFromFailedLoads(): void {
  window.addEventListener('vite:preloadError', async (event) => {
    console.warn('[KELUMI] A part of the app could not be loaded.', event);
    if (!(await isServerReachable()) || wasReloaded.read()) return;
    // If the flag cannot be stored, reloading could loop forever.
    if (!wasReloaded.write('true')) return;
    deleteCaches().catch(() => undefined);
    window.location.reload();
  });
  setTimeout(wasReloaded.remove, RELOAD_PAUSE_MS);
}

/** Removes the service worker and caches that may hold a broken version, then reloads. */
export async function reloadClean(): Promise<void> {
  try {
    wasReloaded.remove();
    if (await isServerReachable()) {
      await removeWorkers();
      await deleteCaches();
    }
  } catch (error) {
    console.warn('[KELUMI] Recovery cleanup could not fully complete:', error);
  }
  const url = new URL(window.location.href);
  url.searchParams.set('kelumi_recovery', String(Date.now()));
  window.location.replace(url);
}

import { deleteCaches, wasReloaded } from './guards.ts';

/** Drops everything that may keep a broken version alive, and starts anew. */
export async function reloadClean(): Promise<void> {
  try {
    wasReloaded.remove();
    if ('serviceWorker' in navigator) {
      const workers = await navigator.serviceWorker.getRegistrations();
      await Promise.allSettled(workers.map((worker) => worker.unregister()));
    }
    await deleteCaches();
  } catch (error) {
    console.warn('[KELUMI] Recovery cleanup could not fully complete:', error);
  }
  const address = new URL(window.location.href);
  address.searchParams.set('kelumi_recovery', String(Date.now()));
  window.location.replace(address);
}

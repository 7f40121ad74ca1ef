import { createEmitter, isDevelopmentHost } from '../lib/index.ts';

const CHECK_INTERVAL_MS = 300_000;

/** Absent on plain http and in old browsers. */
const workers = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined;
const emitter = createEmitter<[hasUpdate: boolean, worker: ServiceWorker]>('[PWA] Update listener error:');

let registration: ServiceWorkerRegistration | undefined;
let announced: ServiceWorker | undefined;
let isChecking = false;
let wantsReload = false;
let isReloading = false;

workers?.addEventListener('controllerchange', () => {
  if (!wantsReload || isReloading) return;
  isReloading = true;
  window.location.reload();
});

const skipWaiting = (worker: ServiceWorker): void => worker.postMessage({ type: 'SKIP_WAITING' });

function announce(worker: ServiceWorker): void {
  announced = worker;
  emitter.emit(true, worker);
}

function watchInstallation(worker: ServiceWorker | null): void {
  worker?.addEventListener('statechange', () => {
    // Without a controller this is the first installation, not an update.
    if (worker.state !== 'installed' || !workers?.controller) return;
    skipWaiting(worker);
    announce(worker);
  });
}

/** The first visit's requests bypass the worker. Fetching them again, from the HTTP cache, lets it cache the app for offline starts. */
function cacheFirstVisit(): void {
  const refetch = (url: string) => fetch(url).catch(() => undefined);
  refetch('/');
  new PerformanceObserver((loaded) => {
    for (const { name, workerStart, initiatorType } of loaded.getEntries() as PerformanceResourceTiming[]) {
      if (workerStart === 0 && initiatorType !== 'fetch' && name.startsWith(`${window.location.origin}/assets/`)) refetch(name);
    }
  }).observe({ type: 'resource', buffered: true });
}

async function register(container: ServiceWorkerContainer): Promise<void> {
  if (!container.controller) container.addEventListener('controllerchange', cacheFirstVisit, { once: true });
  let found: ServiceWorkerRegistration;
  try {
    found = await container.register('/sw.js', { updateViaCache: 'none' });
  } catch (error) {
    console.warn('[PWA] Service Worker registration failed:', error);
    return;
  }
  registration = found;
  found.addEventListener('updatefound', () => watchInstallation(found.installing));
  found.update().catch(() => undefined);
  if (found.waiting) {
    skipWaiting(found.waiting);
    announce(found.waiting);
  }
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') checkForUpdates();
  });
  setInterval(checkForUpdates, CHECK_INTERVAL_MS);
}

async function removeWorkers(container: ServiceWorkerContainer): Promise<void> {
  const found = await container.getRegistrations();
  await Promise.all(found.map((one) => one.unregister()));
}

/** Registers the service worker once the page has loaded. On development hosts it unregisters any existing worker instead. */
function init(): void {
  if (!workers) return;
  const start = () => register(workers);
  if (isDevelopmentHost()) removeWorkers(workers).catch(() => undefined);
  else if (document.readyState === 'complete') start();
  else window.addEventListener('load', start, { once: true });
}

/** Resolves to true if a new worker is waiting to activate. */
async function checkForUpdates(): Promise<boolean> {
  if (!registration || isChecking) return false;
  isChecking = true;
  try {
    await registration.update();
    if (!registration.waiting) return false;
    announce(registration.waiting);
    return true;
  } catch (error) {
    console.error('[PWA] Manual update check error:', error);
    return false;
  } finally {
    isChecking = false;
  }
}

/** Reloads into the new version, after activating its worker if that is still waiting. */
function applyUpdate(): void {
  wantsReload = true;
  const waiting = announced?.state === 'installed' ? announced : registration?.waiting;
  if (waiting) skipWaiting(waiting);
  else window.location.reload();
}

/** Manages the service worker and notifies subscribers of a new version of the app. */
export const pwaUpdateService = {
  init,
  checkForUpdates,
  applyUpdate,
  subscribe: (listener: (hasUpdate: boolean, worker: ServiceWorker) => void) => emitter.subscribe(listener, announced && [true, announced]),
};

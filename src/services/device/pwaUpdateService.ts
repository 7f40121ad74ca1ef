import { createAnnouncer, isDevelopmentHost } from '../lib/index.ts';

const CHECK_INTERVAL_MS = 300_000;

/** Absent on plain http and in old browsers. */
const workers = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined;
const announcer = createAnnouncer<[hasUpdate: boolean, worker: ServiceWorker]>('[PWA] Update listener error:');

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
  announcer.announce(true, worker);
}

function followInstallation(worker: ServiceWorker | null): void {
  worker?.addEventListener('statechange', () => {
    // Without a controller this is the first visit, and nothing older is on screen.
    if (worker.state !== 'installed' || !workers?.controller) return;
    skipWaiting(worker);
    announce(worker);
  });
}

/** The first visit comes past the worker. Asked for once more, from the browser's own cache, the app is kept for the next start. */
function keepFirstVisit(): void {
  const keep = (address: string) => fetch(address).catch(() => undefined);
  keep('/');
  new PerformanceObserver((loaded) => {
    for (const { name, workerStart, initiatorType } of loaded.getEntries() as PerformanceResourceTiming[]) {
      if (workerStart === 0 && initiatorType !== 'fetch' && name.startsWith(`${window.location.origin}/assets/`)) keep(name);
    }
  }).observe({ type: 'resource', buffered: true });
}

async function register(container: ServiceWorkerContainer): Promise<void> {
  if (!container.controller) container.addEventListener('controllerchange', keepFirstVisit, { once: true });
  let found: ServiceWorkerRegistration;
  try {
    found = await container.register('/sw.js', { updateViaCache: 'none' });
  } catch (error) {
    console.warn('[PWA] Service Worker registration failed:', error);
    return;
  }
  registration = found;
  found.addEventListener('updatefound', () => followInstallation(found.installing));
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

/** Registers the offline worker once the page has loaded. On development hosts it removes what an earlier visit left. */
function init(): void {
  if (!workers) return;
  const start = () => register(workers);
  if (isDevelopmentHost()) removeWorkers(workers).catch(() => undefined);
  else if (document.readyState === 'complete') start();
  else window.addEventListener('load', start, { once: true });
}

/** Whether a new version waits to take over. */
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

/** Brings the new version on screen. The page reloads when its worker has taken over, which usually has happened by now. */
function applyUpdate(): void {
  wantsReload = true;
  const waiting = announced?.state === 'installed' ? announced : registration?.waiting;
  if (waiting) skipWaiting(waiting);
  else window.location.reload();
}

/** Looks after the offline worker and tells when a new version of the app is there. */
export const pwaUpdateService = {
  init,
  checkForUpdates,
  applyUpdate,
  subscribe: (listener: (hasUpdate: boolean, worker: ServiceWorker) => void) =>
    announcer.subscribe(listener, announced && [true, announced]),
};

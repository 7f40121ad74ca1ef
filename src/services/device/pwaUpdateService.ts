import { createEmitter, isDevelopmentHost } from '../lib/index.ts';

const CHECK_INTERVAL_MS = 300_000;
const REPLY_TIMEOUT_MS = 3000;
const ACTIVATION_TIMEOUT_MS = 2000;

/** Absent on plain http and in old browsers. */
const workers = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined;
const emitter = createEmitter<[hasUpdate: boolean, worker: ServiceWorker]>('[PWA] Update listener error:');

let registration: ServiceWorkerRegistration | undefined;
let announced: ServiceWorker | undefined;
let isChecking = false;
let wantsReload = false;
let isReloading = false;

function reload(): void {
  if (isReloading) return;
  isReloading = true;
  window.location.reload();
}

workers?.addEventListener('controllerchange', () => wantsReload && reload());

const skipWaiting = (worker: ServiceWorker): void => worker.postMessage({ type: 'SKIP_WAITING' });

/** Resolves once the worker is installed, or has failed to install. */
const whenInstalled = (worker: ServiceWorker) =>
  new Promise<void>((resolve) => {
    const check = () => worker.state !== 'installing' && resolve();
    worker.addEventListener('statechange', check);
    check();
  });

/** Undefined if the worker does not reply, because a newer one has replaced it. */
const buildOf = (worker: ServiceWorker) =>
  new Promise<string | undefined>((resolve) => {
    setTimeout(resolve, REPLY_TIMEOUT_MS);
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(data.build);
    worker.postMessage({ type: 'GET_VERSION' }, [port2]);
  });

/** The page's own build. Only built pages are stamped. */
const pageBuild = (): string => document.documentElement.dataset.build ?? '';

/** Activates a new worker. Announces it, unless this page was loaded after the deployment and is of the same build. */
async function examine(worker: ServiceWorker | null): Promise<void> {
  if (!worker || worker === announced) return;
  await whenInstalled(worker);
  if (worker.state === 'redundant') return;
  skipWaiting(worker);
  if ((await buildOf(worker)) === pageBuild() || worker === announced) return;
  announced = worker;
  emitter.emit(true, worker);
}

/**
 * The active worker can be newer than the page: another tab may have activated it while this page was frozen, or the page started from the
 * cache on a slow network. Just after a deployment it can also be older, so it counts only once the check for a new one has succeeded.
 */
async function findUpdate(found: ServiceWorkerRegistration): Promise<void> {
  await found.update();
  await examine(found.installing ?? found.waiting ?? found.active);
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
  found.addEventListener('updatefound', () => examine(found.installing));
  examine(found.installing ?? found.waiting);
  findUpdate(found).catch(() => undefined);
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

/** Resolves to true if there is a newer version than this page. */
async function checkForUpdates(): Promise<boolean> {
  if (!registration || isChecking) return false;
  isChecking = true;
  try {
    await findUpdate(registration);
    return announced !== undefined;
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
  if (waiting) {
    skipWaiting(waiting);
    // The old worker stays until its requests have ended, which a reload forces.
    setTimeout(reload, ACTIVATION_TIMEOUT_MS);
  } else reload();
}

/** Manages the service worker and notifies subscribers of a new version of the app. */
export const pwaUpdateService = {
  init,
  checkForUpdates,
  applyUpdate,
  subscribe: (listener: (hasUpdate: boolean, worker: ServiceWorker) => void) => emitter.subscribe(listener, announced && [true, announced]),
};

/** Lets the app start offline. Caches pages, images and built assets, but never account data. */

// Names the cache. Bump it whenever the caching rules change: all other caches are deleted on activation.
const SW_VERSION = '2.0.2';
const CACHE_NAME = `kelumi-pwa-v${SW_VERSION}`;
// The build script sets these two. A browser notices a new build because this file has changed.
const BUILD = '';
const BUILT_ASSETS = [];
/** Pictures and public responses. */
const MAX_OTHER_ENTRIES = 500;

const PRECACHE_ASSETS = [
  '/manifest.json',
  '/kelumi-logo.png',
  '/kelumi_logo.png',
  '/apple-touch-icon.png',
  '/favicon.png',
  '/favicon.ico',
  '/icon-192.png',
  '/icon-512.png',
  '/military_reel_mascot.jpg',
  '/science_reel_mascot.jpg',
  '/like_button_mascot.jpg',
];

/** Online editors and temporary containers, where a cache would serve outdated code. */
const PREVIEW_HOST_FRAGMENTS = ['.app.github.dev', '.csb.app', '.gitpod.io', '.webcontainer.io'];
const DEV_SERVER_PATHS = /^\/(?:@|src\/|node_modules\/)|\/\.vite\//;
/** File names of the demo videos at the site's root, and of their posters. */
const DEMO_VIDEO_STEMS = ['vedur_uzidu_zez_oz', 'zuzuzoz_aradureri_vizur', 'night_drummer', 'market_morning', 'street_football'];

// This file cannot import `src/shared/mediaNames.ts`. The usual extensions are enough here, as `isMedia` knows a player's requests
// by their headers.
const MEDIA_FILE = /\.(?:mp4|webm|ogv|mov|m4v|3gp|avi|mkv|mp3|wav|ogg|aac|flac|m3u8|ts)$/i;
const HASHED_ASSET = /\/assets\/.*-[\w-]+\.(?:js|css)$/;
const STATIC_FILE = /\.(?:png|jpg|jpeg|svg|webp|ico|gif|woff|woff2|ttf)$/;
const MESSAGE_PATHS = /^\/api\/messages\/|\/api\/posts\/media\/users\/[^/]+\/messages\//;

const { hostname, origin } = self.location;
const isDevOrStudio = hostname === 'localhost' || PREVIEW_HOST_FRAGMENTS.some((fragment) => hostname.includes(fragment));

const OFFLINE_FALLBACK_HTML = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
    <meta name="theme-color" content="#000000">
    <title>KELUMI - Offline</title>
    <style>
      body { min-height: 100dvh; margin: 0; display: grid; place-items: center; background: #000; color: #a1a1aa; font: 500 15px/22px system-ui, sans-serif; }
      main { max-width: 320px; padding: 24px; text-align: center; }
      img { width: 88px; border-radius: 22px; }
      h1 { margin: 24px 0 8px; color: #ff6a00; font-size: 26px; line-height: 32px; }
      button { height: 48px; margin-top: 16px; padding: 0 28px; border: 0; border-radius: 24px; background: #ff6a00; color: #1f0d00; font: 700 15px system-ui, sans-serif; cursor: pointer; }
    </style>
  </head>
  <body>
    <main>
      <img src="/kelumi-logo.png" alt="KELUMI" onerror="this.style.display='none'">
      <h1>You're Offline</h1>
      <p>KELUMI requires an internet connection to sync latest creator updates. Please reconnect and tap below.</p>
      <button type="button" onclick="location.reload()">Retry Connection</button>
    </main>
  </body>
</html>
`;

function isMedia({ destination, headers }, { pathname, search }) {
  const path = pathname.toLowerCase();
  let readable;
  try {
    readable = decodeURIComponent(pathname).toLowerCase();
  } catch {
    return true;
  }
  return (
    destination === 'video' ||
    destination === 'audio' ||
    headers.has('Range') ||
    /video|audio/.test(headers.get('Accept') ?? '') ||
    MEDIA_FILE.test(path) ||
    search.includes('.mp4') ||
    path.includes('/videos/') ||
    DEMO_VIDEO_STEMS.some((stem) => path.includes(stem)) ||
    readable.includes('.mp4')
  );
}

/** Picks one of the `STRATEGIES`, or returns null to leave the request to the browser. */
function classify(request) {
  const url = new URL(request.url);
  const path = url.pathname;
  if (isDevOrStudio || request.method !== 'GET') return null;
  // One account's responses must never be served to another or written to disk.
  if (MESSAGE_PATHS.test(path) || request.headers.has('Authorization')) return null;
  if (DEV_SERVER_PATHS.test(path) || isMedia(request, url)) return null;
  // Pages under /api/ are sign-in callbacks, which contain the session token.
  if (request.mode === 'navigate') return path.startsWith('/api/') ? null : 'page';
  if (url.origin === origin && HASHED_ASSET.test(path)) return 'asset';
  if (STATIC_FILE.test(path)) return 'staleWhileRevalidate';
  return url.origin === origin || path.startsWith('/api/') ? 'networkFirst' : 'staleWhileRevalidate';
}

async function store(request, response) {
  try {
    const cache = await caches.open(CACHE_NAME);
    await cache.put(request, response);
  } catch {
    // Caching is best effort: a full disk must not fail the response.
  }
}

/** Deletes the assets of earlier builds, and the pictures and responses requested longest ago: each request stores them anew. */
async function trimCache() {
  const cache = await caches.open(CACHE_NAME);
  const outdated = [];
  const others = [];
  for (const key of await cache.keys()) {
    const path = key.url.replace(origin, '');
    if (!path.startsWith('/assets/')) others.push(key);
    else if (!BUILT_ASSETS.includes(path.slice('/assets/'.length))) outdated.push(key);
  }
  const surplus = others.slice(0, -MAX_OTHER_ENTRIES).filter(({ url }) => !PRECACHE_ASSETS.includes(url.replace(origin, '')));
  await Promise.all([...outdated, ...surplus].map((key) => cache.delete(key)));
}

async function cachedOr(request, error) {
  const cached = await caches.match(request);
  if (cached) return cached;
  throw error;
}

const RETRY_MS = 1000;
/** `navigator.onLine` can turn true before the network carries requests. */
const RETRIES_AFTER_RECONNECT = 5;

/** Browsers never retry a failed module import, so while offline this keeps retrying for as long as the browser allows. */
async function fetchWhenOnline(request) {
  let retriesLeft = 0;
  for (;;) {
    const wasOnline = self.navigator.onLine;
    try {
      return await fetch(request);
    } catch (error) {
      retriesLeft = wasOnline && self.navigator.onLine ? retriesLeft - 1 : RETRIES_AFTER_RECONNECT;
      if (retriesLeft < 0) throw error;
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

/** On a dead network that the browser takes for a working one, a request fails only after minutes. */
const PAGE_TIMEOUT_MS = 5000;

const STRATEGIES = {
  async page(request) {
    // Cached without the query, which may contain a one-time code and never changes the page.
    const [cacheKey] = request.url.split(/[?#]/);
    const cached = await caches.match(cacheKey);
    // Reloads, which also install updates, wait for the new page.
    const isReload = request.cache === 'no-cache';
    const timeout = new Promise((_, reject) => cached && !isReload && setTimeout(reject, PAGE_TIMEOUT_MS));
    try {
      // With the browser's HTTP cache, a request would wait until an earlier one for the page, which may hang, has ended.
      const response = await Promise.race([fetch(request, { cache: 'no-store' }), timeout]);
      if (response.status === 200) store(cacheKey, response.clone()).then(trimCache);
      return response;
    } catch {
      return cached ?? new Response(OFFLINE_FALLBACK_HTML, { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
    }
  },

  async asset(request) {
    const cached = await caches.match(request);
    if (cached) return cached;
    const response = await fetchWhenOnline(request);
    if (response.status === 200) store(request, response.clone());
    if (response.status === 404) {
      // The cached page refers to assets of an earlier build, so evict it.
      const cache = await caches.open(CACHE_NAME);
      await Promise.all(['/', '/index.html'].map((page) => cache.delete(page)));
    }
    return response;
  },

  async networkFirst(request) {
    try {
      const response = await fetch(request);
      if (response.status === 200) store(request, response.clone());
      return response;
    } catch (error) {
      return cachedOr(request, error);
    }
  },

  async staleWhileRevalidate(request) {
    const fetched = fetch(request).then(
      (response) => {
        if (response.status === 200 || response.type === 'opaque') store(request, response.clone());
        return response;
      },
      () => null,
    );
    return (await caches.match(request)) ?? (await fetched) ?? fetch(request);
  },
};

async function precache() {
  const cache = await caches.open(CACHE_NAME);
  const add = async (path) => {
    try {
      const response = await fetch(path, { cache: 'reload' });
      if (response.status === 200) await cache.put(path, response);
    } catch (error) {
      console.warn('[SW] Precache skip:', path, error);
    }
  };
  await Promise.all(PRECACHE_ASSETS.map(add));
}

async function deleteCaches(isOutdated) {
  const names = (await caches.keys()).filter(isOutdated);
  await Promise.all(names.map((name) => caches.delete(name)));
}

async function takeOver() {
  await deleteCaches((name) => {
    if (name === CACHE_NAME) return false;
    console.log('[SW] Purging outdated cache:', name);
    return true;
  });
  await self.clients.claim();
}

async function removeItself() {
  await deleteCaches(() => true);
  await self.registration.unregister();
  await self.clients.claim();
}

self.addEventListener('install', (event) => {
  self.skipWaiting();
  if (!isDevOrStudio) event.waitUntil(precache());
});

self.addEventListener('activate', (event) => event.waitUntil(isDevOrStudio ? removeItself() : takeOver()));

self.addEventListener('message', ({ data, ports }) => {
  if (data?.type === 'SKIP_WAITING') self.skipWaiting();
  if (data?.type === 'GET_VERSION') ports[0]?.postMessage({ version: SW_VERSION, cacheName: CACHE_NAME, build: BUILD });
  if (data?.type === 'PURGE_CACHE') {
    self.skipWaiting();
    deleteCaches(() => true);
  }
});

self.addEventListener('fetch', (event) => {
  const strategy = classify(event.request);
  if (strategy) event.respondWith(STRATEGIES[strategy](event.request));
});

import { readFileSync } from 'node:fs';
import { createContext, runInContext } from 'node:vm';
import { expect, test, vi } from 'vitest';

const SCRIPT = readFileSync('public/sw.js', 'utf8');

interface RequestOptions {
  method?: string;
  mode?: string;
  destination?: string;
  headers?: Record<string, string>;
}

/** Evaluates the service worker for this host name and returns its `classify` function. */
function load(hostname = 'kelumi.test') {
  const location = { hostname, origin: `https://${hostname}` };
  const self = { location, addEventListener: vi.fn() };
  const context = createContext({ self, URL, console });
  runInContext(SCRIPT, context);
  return (url: string, { method = 'GET', headers, ...more }: RequestOptions = {}) =>
    context.classify({ url: new URL(url, location.origin).href, method, headers: new Headers(headers), ...more });
}

const classify = load();
const page = { mode: 'navigate' };

test.each<[string, RequestOptions | undefined, string | null]>([
  ['/', page, 'page'],
  ['/register?oauth_handoff=code', page, 'page'],
  ['/api/auth/google/callback?code=1', page, null],
  ['/assets/index-B3_x-9a.js', undefined, 'asset'],
  ['/assets/font-abc.woff2', undefined, 'staleWhileRevalidate'],
  ['/icon-192.png', undefined, 'staleWhileRevalidate'],
  ['/PICTURE.PNG', undefined, 'networkFirst'],
  ['/api/posts/feed', undefined, 'networkFirst'],
  ['/api/posts/feed', { headers: { Authorization: 'Bearer token' } }, null],
  ['/api/posts/feed', { method: 'POST' }, null],
  ['/api/messages/conversations', undefined, null],
  ['/api/posts/media/users/usr_1/messages/conv_1/a.jpg', undefined, null],
  ['/api/posts/media/users/usr_1/post_1/a.jpg', undefined, 'staleWhileRevalidate'],
  ['/clip.MP4', undefined, null],
  ['/clip?file=a.mp4', undefined, null],
  ['/a%2Emp4/x', undefined, null],
  ['/%E0%A4%A', undefined, null],
  ['/night_drummer.jpg', undefined, null],
  ['/sound', { headers: { Range: 'bytes=0-' } }, null],
  ['/sound', { destination: 'audio' }, null],
  ['/@vite/client', undefined, null],
  ['/src/client/main.tsx', undefined, null],
  ['https://pictures.example/a', undefined, 'staleWhileRevalidate'],
  // Guests must not get a cached feed from their last visit.
  ['https://api.kelumi.test/api/posts/feed', undefined, 'networkFirst'],
  ['https://api.kelumi.test/api/posts/media/users/usr_1/post_1/a.jpg', undefined, 'staleWhileRevalidate'],
])('%s (%o) uses the strategy %s', (url, request, strategy) => {
  expect(classify(url, request)).toBe(strategy);
});

test('intercepts nothing on development hosts', () => {
  for (const hostname of ['localhost', 'kelumi-3000.app.github.dev']) expect(load(hostname)('/', page)).toBeNull();
  expect(load('127.0.0.1')('/', page)).toBe('page');
});

// Each step is `navigator.onLine` at the start of a failed request and at its end. The request after the last step succeeds.
test.each([
  ['fails at once while online', [[true, true]], 'failed'],
  ['survives a reconnect during the request', [[false, true]], 'loaded'],
  [
    'survives a network that is not ready yet',
    [
      [false, false],
      [true, true],
    ],
    'loaded',
  ],
  ['gives up when the server stays unreachable', [[false, false], ...Array(10).fill([true, true])], 'failed'],
])('loading a chunk %s', async (_, steps, outcome) => {
  const navigator = { onLine: steps[0][0] };
  let attempt = 0;
  const fetch = async () => {
    if (attempt === steps.length) return 'loaded';
    navigator.onLine = steps[attempt++][1];
    throw 'failed';
  };
  const setTimeout = (retry: () => void) => {
    navigator.onLine = steps[attempt]?.[0] ?? true;
    retry();
  };
  const context = createContext({
    self: { location: { hostname: 'kelumi.test' }, navigator, addEventListener: vi.fn() },
    fetch,
    setTimeout,
  });
  runInContext(SCRIPT, context);
  expect(await context.fetchWhenOnline().catch(String)).toBe(outcome);
});

test('the app starts from the cache when the network never answers', async () => {
  const self = { location: { hostname: 'kelumi.test' }, addEventListener: vi.fn() };
  const caches = { match: async () => 'cached page' };
  const context = createContext({ self, caches, fetch: () => new Promise(() => {}), setTimeout: (expire: () => void) => expire() });
  runInContext(SCRIPT, context);
  expect(await runInContext('STRATEGIES', context).page({ url: 'https://kelumi.test/?post=1' })).toBe('cached page');
});

test('the cache keeps the assets of the build, the precached files and what was requested last', async () => {
  const pictures = Array.from({ length: 510 }, (_, index) => `/${index}.png`);
  const paths = new Set(['/manifest.json', '/assets/old-1.js', '/assets/new-2.js', ...pictures]);
  const keys = async () => [...paths].map((path) => ({ url: `https://kelumi.test${path}` }));
  const cache = { keys, delete: async ({ url }: Request) => paths.delete(new URL(url).pathname) };
  const self = { location: { hostname: 'kelumi.test', origin: 'https://kelumi.test' }, addEventListener: vi.fn() };
  const context = createContext({ self, caches: { open: async () => cache } });
  runInContext(SCRIPT.replace('BUILT_ASSETS = []', "BUILT_ASSETS = ['new-2.js']"), context);
  await context.trimCache();
  expect([...paths]).toEqual(['/manifest.json', '/assets/new-2.js', ...pictures.slice(10)]);
});

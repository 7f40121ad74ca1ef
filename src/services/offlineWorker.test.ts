import { readFileSync } from 'node:fs';
import { createContext, runInContext } from 'node:vm';
import { expect, test, vi } from 'vitest';

const SCRIPT = readFileSync('public/sw.js', 'utf8');

interface Asked {
  method?: string;
  mode?: string;
  destination?: string;
  headers?: Record<string, string>;
}

/** The worker's own functions, on a site with this host name. */
function load(hostname = 'kelumi.test') {
  const location = { hostname, origin: `https://${hostname}` };
  const self = { location, addEventListener: vi.fn() };
  const context = createContext({ self, URL, console });
  runInContext(SCRIPT, context);
  return (address: string, { method = 'GET', headers, ...more }: Asked = {}) =>
    context.classify({ url: new URL(address, location.origin).href, method, headers: new Headers(headers), ...more });
}

const classify = load();
const page = { mode: 'navigate' };

test.each<[string, Asked | undefined, string | null]>([
  ['/', page, 'page'],
  ['/register?oauth_handoff=code', page, 'page'],
  ['/api/auth/google/callback?code=1', page, null],
  ['/assets/index-B3_x-9a.js', undefined, 'asset'],
  ['/assets/font-abc.woff2', undefined, 'refreshed'],
  ['/icon-192.png', undefined, 'refreshed'],
  ['/PICTURE.PNG', undefined, 'network'],
  ['/api/posts/feed', undefined, 'network'],
  ['/api/posts/feed', { headers: { Authorization: 'Bearer token' } }, null],
  ['/api/posts/feed', { method: 'POST' }, null],
  ['/api/messages/conversations', undefined, null],
  ['/api/posts/media/users/usr_1/messages/conv_1/a.jpg', undefined, null],
  ['/api/posts/media/users/usr_1/post_1/a.jpg', undefined, 'refreshed'],
  ['/clip.MP4', undefined, null],
  ['/clip?file=a.mp4', undefined, null],
  ['/a%2Emp4/x', undefined, null],
  ['/%E0%A4%A', undefined, null],
  ['/night_drummer.jpg', undefined, null],
  ['/sound', { headers: { Range: 'bytes=0-' } }, null],
  ['/sound', { destination: 'audio' }, null],
  ['/@vite/client', undefined, null],
  ['/src/client/main.tsx', undefined, null],
  ['https://pictures.example/a', undefined, 'refreshed'],
  // What guests see must not be the feed of their last visit.
  ['https://api.kelumi.test/api/posts/feed', undefined, 'network'],
  ['https://api.kelumi.test/api/posts/media/users/usr_1/post_1/a.jpg', undefined, 'refreshed'],
])('%s (%o) goes by %s', (address, request, road) => {
  expect(classify(address, request)).toBe(road);
});

test('on development hosts every request goes alone', () => {
  for (const hostname of ['localhost', 'kelumi-3000.app.github.dev']) expect(load(hostname)('/', page)).toBeNull();
  expect(load('127.0.0.1')('/', page)).toBe('page');
});

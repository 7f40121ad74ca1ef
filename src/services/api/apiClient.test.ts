import { beforeEach, describe, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';
import { readData } from './readData.ts';

beforeEach(() => {
  vi.unstubAllEnvs();
  vi.resetModules();
});

const load = async () => (await import('./apiClient.ts')).apiClient;

test('a request sends the token that is currently stored', async () => {
  const { stored } = fakePage();
  const sent = fakeApi(() => ({}));
  const apiClient = await load();
  apiClient.setToken('first');
  expect(stored.get('kelumi_token')).toBe('first');
  await apiClient.post('/api/posts', { caption: 'ọ' });
  stored.delete('kelumi_token');
  expect(apiClient.getToken()).toBe('first');
  await (await import('./uploads.ts')).upload('/api/posts/upload', new Blob(['x']), 'x.png', { index: 2 });

  const [post, upload] = sent;
  expect(post).toMatchObject({ method: 'POST', path: '/api/posts', body: { caption: 'ọ' } });
  expect(Object.fromEntries(post?.headers ?? [])).toEqual({ authorization: 'Bearer first', 'content-type': 'application/json' });
  expect(Object.fromEntries(upload?.headers ?? [])).toEqual({});
  expect(Object.fromEntries(upload?.body as FormData)).toEqual({ file: expect.any(File), index: '2' });
});

test('nothing is written with the token of an account that another tab has just switched to', async () => {
  const { stored } = fakePage();
  const sent = fakeApi(() => ({}));
  const apiClient = await load();
  const { setIdentity } = await import('../accountScope.ts');
  setIdentity('ada', 'ada');
  stored.set('kelumi_token', `header.${btoa('{"sub":"obi"}')}.signature`);
  await expect(apiClient.post('/api/social/zik/follow')).rejects.toThrow('Your sign-in changed');
  await apiClient.get('/api/auth/me');
  setIdentity('obi', 'obi');
  await apiClient.post('/api/social/zik/follow');
  expect(sent.map(({ method }) => method)).toEqual(['GET', 'POST']);
});

test('a sign-in on a dead network ends', async () => {
  fakePage();
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.abort());
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => signal?.throwIfAborted() ?? new Promise(() => {}));
  await expect((await load()).post('/api/auth/login', {})).rejects.toThrow();
});

test('the user stays signed in when storage is unavailable', async () => {
  const { window } = fakePage();
  window.localStorage.setItem = () => {
    throw new Error('QuotaExceededError');
  };
  const sent = fakeApi(() => ({}));
  const apiClient = await load();
  apiClient.setToken('held');
  await apiClient.get('/api/auth/me');
  expect(sent[0]?.headers.get('Authorization')).toBe('Bearer held');
});

test.each([
  ['an error response', () => errorResponse(403, 'FORBIDDEN'), { code: 'FORBIDDEN', message: 'No.' }],
  [
    'an error response without a message',
    () => Response.json({}, { status: 502, statusText: 'Bad Gateway' }),
    'HTTP Error 502: Bad Gateway',
  ],
  ['an HTML page', () => new Response('<html>', { status: 500 }), 'Invalid JSON response from server'],
  ['an empty body', () => new Response(null, { status: 204 }), 'Invalid JSON response from server'],
])('%s resolves to an error instead of throwing', async (_name, respond, error) => {
  fakePage();
  fakeApi(respond);
  expect(await (await load()).get('/api/x')).toMatchObject({ error });
});

describe('with the API on another origin', () => {
  const lost = () => {
    throw new TypeError('Failed to fetch');
  };
  test.each([
    ['http://localhost:3000', () => errorResponse(404, 'NOT_FOUND'), true],
    ['http://127.0.0.1:3000', lost, true],
    ['http://localhost:3000', () => errorResponse(500, 'SERVER_ERROR'), false],
    ['https://kelumi.test', () => errorResponse(404, 'NOT_FOUND'), false],
  ])("on %s, falls back to the page's origin only for a preview's 404 or network error: %#", async (origin, respond, fallsBack) => {
    vi.stubEnv('VITE_API_BASE_URL', ' https://api.kelumi.test ');
    fakePage(origin);
    const sent = fakeApi(({ path }) => (path.startsWith('https:') ? respond() : 'here'));
    const { success } = await (await load()).get('/api/x');
    expect(success).toBe(fallsBack);
    expect(sent.map(({ path }) => path)).toEqual(['https://api.kelumi.test/api/x', ...(fallsBack ? ['/api/x'] : [])]);
  });

  test('a same-origin API gets one request only', async () => {
    fakePage('http://localhost:3000');
    const sent = fakeApi(() => errorResponse(404, 'NOT_FOUND'));
    await (await load()).get('/api/x');
    expect(sent).toHaveLength(1);
  });
});

test('a request that times out throws', async () => {
  fakePage();
  vi.stubGlobal('fetch', (_path: string, { signal }: { signal: AbortSignal }) => {
    return new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  });
  await expect((await load()).getWithTimeout('/api/x', 1)).rejects.toThrow('Request timed out. Please try again.');
});

test('readData returns the data or throws an error with the code', () => {
  expect(readData({ success: true, data: null }, 'Sorry.')).toBeNull();
  expect(readData({ opportunities: [] } as never, 'Sorry.')).toEqual({ opportunities: [] });
  const failures = [
    [
      { success: false, error: { code: 'INVALID_PIN', attemptsRemaining: 0 } },
      { message: 'Sorry.', code: 'INVALID_PIN', attemptsRemaining: 0 },
    ],
    [
      { success: false, error: 'Too late.', code: 'LATE' },
      { message: 'Too late.', code: 'LATE' },
    ],
    [undefined, { message: 'Sorry.' }],
  ] as const;
  for (const [response, error] of failures) expect(() => readData(response, 'Sorry.')).toThrow(expect.objectContaining(error));
});

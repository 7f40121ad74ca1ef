/*
 * Runs requests through the API's entry point and checks status, error envelope and CORS headers.
 * The routing and envelope tests share one app from `createTestApp`, while the origin table calls
 * `handleHttpRequest` directly because each row needs its own settings.
 */
import { describe, expect, test, vi } from 'vitest';
import { handleHttpRequest } from './http.ts';
import { createTestApp } from './testing/api.ts';

describe('the request handler', () => {
  const { api, raw } = createTestApp();

  // `/api/authx` still matches the `/api/auth` prefix, so its 404 has the wording of the auth
  // routes, not that of the dispatcher.
  test.each([
    ['GET /api', 200, undefined],
    ['POST /api/health', 200, undefined],
    ['GET /api/health/', 404, 'Endpoint GET /api/health/ not found on Kelumi API.'],
    ['GET /API/posts', 404, 'Endpoint GET /API/posts not found on Kelumi API.'],
    ['GET /api/authx', 404, 'Route not found: GET /api/authx'],
  ])('%s returns %i', async (line, status, message) => {
    const response = await api(line);
    expect([response.status, response.error?.message]).toEqual([status, message]);
  });

  test('sets CORS headers on the edge platform too, where every response has a webSocket property', async () => {
    class PlatformResponse extends Response {
      webSocket = null;
    }
    // The handler recognises an upgrade by status 101 alone, so a `webSocket` property that is
    // null must not stop the CORS headers from being added.
    vi.stubGlobal('Response', PlatformResponse);
    expect((await api('GET /api/none')).headers.get('Access-Control-Allow-Origin')).toBe('*');
    vi.unstubAllGlobals();
  });

  test('an error envelope has only code and message, and a timestamp', async () => {
    const body = (await (await raw('GET /api/none')).json()) as { error: object; meta: object };
    expect(Object.keys(body)).toEqual(['success', 'error', 'meta']);
    expect(Object.keys(body.error)).toEqual(['code', 'message']);
    expect(body.meta).toEqual({ timestamp: expect.any(Number), version: 'v1' });
  });

  const list = {
    CORS_ORIGIN: 'https://a.test, *',
    PREVIEW_ORIGIN_PATTERN: 'https://kelumi-[a-z0-9-]+\\.preview\\.test',
    APP_URL: 'https://kelumi.test',
  };
  test.each([
    [{}, 'https://any.test', 'https://any.test'],
    [{}, undefined, '*'],
    [list, 'https://a.test', 'https://a.test'],
    [list, 'https://b.test', 'null'],
    [list, undefined, 'null'],
    [list, 'https://KELUMI-x1.preview.test', 'https://KELUMI-x1.preview.test'],
    [list, 'https://kelumi-x1.preview.test.evil.test', 'null'],
    [list, 'https://kelumi.test', 'https://kelumi.test'],
    [list, 'capacitor://localhost', 'capacitor://localhost'],
    [{ ...list, PREVIEW_ORIGIN_PATTERN: '(' }, 'https://b.test', 'null'],
  ])('with %o the origin %s is allowed as %s, on preflight too', async (env, origin, allowed) => {
    for (const method of ['GET', 'OPTIONS']) {
      const headers = origin ? { Origin: origin } : undefined;
      const response = await handleHttpRequest(new Request('http://app.test/api', { method, headers }), env);
      expect(response.status).toBe(method === 'GET' ? 200 : 204);
      expect(response.headers.get('Access-Control-Allow-Origin')).toBe(allowed);
      expect(response.headers.get('Vary')).toBe('Origin');
    }
  });
});

import { vi } from 'vitest';

/** Stubs storage and the window and document events for tests in Node. Call it before importing the code under test. */
export function fakePage(origin = 'https://kelumi.test') {
  const stored = new Map<string, string>();
  const methods = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  };
  // As in a browser, `Object.keys` returns the stored keys.
  const localStorage = new Proxy(methods, {
    ownKeys: () => [...stored.keys()],
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true, writable: true }),
  });
  const location = new URL(origin);
  const window = Object.assign(new EventTarget(), { localStorage, sessionStorage: localStorage, location });
  const document = Object.assign(new EventTarget(), { visibilityState: 'visible', hidden: false, getElementById: () => null });
  vi.stubGlobal('window', window);
  vi.stubGlobal('document', document);
  vi.stubGlobal('location', location);
  return { stored, window, document };
}

interface SentRequest {
  method: string;
  path: string;
  body: unknown;
  headers: Headers;
}

/** Stubs `fetch`. `respond` returns the `data` of a success envelope, or a whole `Response`. Returns the list of sent requests. */
export function fakeApi(respond: (request: SentRequest) => unknown) {
  const sent: SentRequest[] = [];
  vi.stubGlobal('fetch', async (path: string, { method = 'GET', body, headers }: RequestInit = {}) => {
    const request = { method, path, body: typeof body === 'string' ? JSON.parse(body) : body, headers: new Headers(headers) };
    sent.push(request);
    await null;
    const data = await respond(request);
    return data instanceof Response ? data : Response.json({ success: true, data });
  });
  return sent;
}

export const errorResponse = (status: number, code: string, message = 'No.', more = {}): Response =>
  Response.json({ success: false, error: { code, message, ...more } }, { status });

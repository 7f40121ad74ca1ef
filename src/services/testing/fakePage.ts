import { vi } from 'vitest';

/** For tests without a browser: storage, window and document events. Import what is tested afterwards. */
export function fakePage(origin = 'https://kelumi.test') {
  const stored = new Map<string, string>();
  const methods = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  };
  // As in a browser, `Object.keys` gives the stored keys.
  const localStorage = new Proxy(methods, {
    ownKeys: () => [...stored.keys()],
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true, writable: true }),
  });
  const window = Object.assign(new EventTarget(), { localStorage, sessionStorage: localStorage });
  const document = Object.assign(new EventTarget(), { visibilityState: 'visible', hidden: false });
  vi.stubGlobal('window', window);
  vi.stubGlobal('document', document);
  vi.stubGlobal('location', new URL(origin));
  return { stored, window, document };
}

interface SentRequest {
  method: string;
  path: string;
  body: unknown;
  headers: Headers;
}

/** A network that answers each request with what the function gives: a record for `data`, or a whole answer. Keeps what was sent. */
export function fakeApi(answer: (request: SentRequest) => unknown) {
  const sent: SentRequest[] = [];
  vi.stubGlobal('fetch', async (path: string, { method = 'GET', body, headers }: RequestInit = {}) => {
    const request = { method, path, body: typeof body === 'string' ? JSON.parse(body) : body, headers: new Headers(headers) };
    sent.push(request);
    await null;
    const data = await answer(request);
    return data instanceof Response ? data : Response.json({ success: true, data });
  });
  return sent;
}

export const refusal = (status: number, code: string, message = 'No.', more = {}): Response =>
  Response.json({ success: false, error: { code, message, ...more } }, { status });

import { vi } from 'vitest';
import { fakeApi, fakePage } from './fakePage.ts';

export const ada = { id: 'usr_ada', username: 'ada', name: 'Ada', onboardingStatus: 'completed', location: 'Lagos, Nigeria' };
export const obi = { id: 'usr_obi', username: 'obi', name: 'Obi', onboardingStatus: 'in_progress', location: 'Accra' };
/** Users by session token. */
export const TOKENS: Record<string, typeof ada> = { 'ada-token': ada, 'obi-token': obi };

type Handlers = Record<string, (request: { headers: Headers; body: unknown }) => unknown>;

/** Loads the auth service in a fresh fake page, with an API that knows both users. Extra handlers are keyed by "METHOD /path". */
export async function openPage({
  url = '/',
  stored = {},
  handlers = {},
}: {
  url?: string;
  stored?: Record<string, string>;
  handlers?: Handlers;
} = {}) {
  vi.resetModules();
  const page = fakePage();
  const location = new URL(url, 'https://kelumi.test');
  const replaceState = (_state: unknown, _title: string, to: string) => {
    location.href = new URL(to, location).href;
  };
  Object.assign(page.window, { location, history: { replaceState } });
  for (const [key, value] of Object.entries(stored)) page.stored.set(key, value);
  const routes: Handlers = {
    'GET /api/auth/me': ({ headers }) => {
      const user = TOKENS[headers.get('Authorization')?.slice(7) ?? ''];
      return { authenticated: !!user, user: user ?? null };
    },
    ...handlers,
  };
  const sent = fakeApi((request) => routes[`${request.method} ${request.path.split('?')[0]}`]?.(request) ?? {});
  const { authService, accountManager } = await import('../auth/index.ts');
  return { ...page, location, sent, authService, accountManager };
}

export const lostConnection = (): never => {
  throw new TypeError('Failed to fetch');
};

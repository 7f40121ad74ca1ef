import { vi } from 'vitest';
import { fakeApi, fakePage } from './fakePage.ts';

export const ada = { id: 'usr_ada', username: 'ada', name: 'Ada', onboardingStatus: 'completed', location: 'Lagos, Nigeria' };
export const obi = { id: 'usr_obi', username: 'obi', name: 'Obi', onboardingStatus: 'in_progress', location: 'Accra' };
/** Session tokens of the two. */
export const TOKENS: Record<string, typeof ada> = { 'ada-token': ada, 'obi-token': obi };

type Answers = Record<string, (request: { headers: Headers; body: unknown }) => unknown>;

/** A fresh page at an address, with what its browser stored and a server that knows the two. Answers are named by route. */
export async function openPage({
  address = '/',
  stored = {},
  answers = {},
}: {
  address?: string;
  stored?: Record<string, string>;
  answers?: Answers;
} = {}) {
  vi.resetModules();
  const page = fakePage();
  const location = new URL(address, 'https://kelumi.test');
  const replaceState = (_state: unknown, _title: string, to: string) => {
    location.href = new URL(to, location).href;
  };
  Object.assign(page.window, { location, history: { replaceState } });
  for (const [key, value] of Object.entries(stored)) page.stored.set(key, value);
  const routes: Answers = {
    'GET /api/auth/me': ({ headers }) => {
      const user = TOKENS[headers.get('Authorization')?.slice(7) ?? ''];
      return { authenticated: !!user, user: user ?? null };
    },
    ...answers,
  };
  const sent = fakeApi((request) => routes[`${request.method} ${request.path.split('?')[0]}`]?.(request) ?? {});
  const { authService, accountManager } = await import('../auth/index.ts');
  return { ...page, location, sent, authService, accountManager };
}

export const lostConnection = (): never => {
  throw new TypeError('Failed to fetch');
};

import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const CODE = 'ABCDEF0123456789abcdef01';
const PENDING = 'kelumi_pending_growth_code';
const HELD_FOR = 'kelumi_growth_pending_user';

const who = { isAuthenticated: false, id: '' };
vi.mock('#/services/auth/index.ts', () => ({
  authService: { isAuthenticated: () => who.isAuthenticated },
  accountManager: { getActiveAccount: () => ({ id: who.id }) },
}));

let page: ReturnType<typeof fakePage>;

/** Starts the app at an address as somebody, and gives the calls that this made. */
async function start(query: string, accountId = '', stored: Record<string, string> = {}) {
  for (const [key, value] of Object.entries(stored)) page.stored.set(key, value);
  Object.assign(who, { isAuthenticated: accountId !== '', id: accountId });
  const location = new URL(`https://kelumi.test/${query}`);
  const replaceState = vi.fn();
  Object.assign(page.window, { location, history: { replaceState } });
  const sent = fakeApi(() => ({}));
  const { captureGrowthReferral } = await import('./growthReferral.ts');
  await captureGrowthReferral();
  return { calls: sent.map(({ path }) => path), address: replaceState.mock.calls[0]?.[2] };
}

beforeEach(() => {
  vi.resetModules();
  page = fakePage();
});

test('a guest brings a code that the first account to sign in is credited with', async () => {
  expect(await start(`?growth=${CODE}&tab=2#top`)).toEqual({ calls: [`/api/growth/click/${CODE}`], address: '/?tab=2#top' });
  expect(page.stored.get(PENDING)).toBe(CODE);
  expect((await start('', 'usr_ada')).calls).toEqual(['/api/growth/attribute']);
  expect(page.stored.size).toBe(0);
});

test.each([
  ['a code held for somebody else is dropped', '', { [PENDING]: CODE, [HELD_FOR]: 'usr_bola' }, []],
  ['a new link counts even then', `?growth=${CODE}`, { [HELD_FOR]: 'usr_bola' }, [`/api/growth/click/${CODE}`, '/api/growth/attribute']],
  ['what is no code is left alone', `?growth=${CODE}0`, {}, []],
])('%s', async (_case, query, stored, calls) => {
  expect((await start(query, 'usr_ada', stored)).calls).toEqual(calls);
  expect(page.stored.size).toBe(0);
});

import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const CODE = 'ABCDEF0123456789abcdef01';
const PENDING = 'kelumi_pending_growth_code';
const CAPTURED_FOR = 'kelumi_growth_pending_user';

let page: ReturnType<typeof fakePage>;

/** Runs the capture at a URL for an account, and returns the API calls made and the rewritten URL. */
async function start(query: string, accountId = '', stored: Record<string, string> = {}) {
  for (const [key, value] of Object.entries(stored)) page.stored.set(key, value);
  const location = new URL(`https://kelumi.test/${query}`);
  const replaceState = vi.fn();
  Object.assign(page.window, { location, history: { replaceState } });
  const sent = fakeApi(() => ({}));
  (await import('#/services/accountScope.ts')).setIdentity(accountId, accountId);
  const { captureGrowthReferral } = await import('./growthReferral.ts');
  await captureGrowthReferral();
  await vi.dynamicImportSettled();
  return { calls: sent.map(({ path }) => path), url: replaceState.mock.calls[0]?.[2] };
}

beforeEach(() => {
  vi.resetModules();
  page = fakePage();
});

test('a code captured for a guest is attributed to the first account that signs in', async () => {
  expect(await start(`?growth=${CODE}&tab=2#top`)).toEqual({ calls: [`/api/growth/click/${CODE}`], url: '/?tab=2#top' });
  expect(page.stored.get(PENDING)).toBe(CODE);
  expect((await start('', 'usr_ada')).calls).toEqual(['/api/growth/attribute']);
  expect(page.stored.size).toBe(0);
});

test.each([
  ['a code captured for another account is dropped', '', { [PENDING]: CODE, [CAPTURED_FOR]: 'usr_bola' }, []],
  [
    'a new link replaces another account’s code',
    `?growth=${CODE}`,
    { [CAPTURED_FOR]: 'usr_bola' },
    [`/api/growth/click/${CODE}`, '/api/growth/attribute'],
  ],
  ['a malformed code is ignored', `?growth=${CODE}0`, {}, []],
])('%s', async (_case, query, stored, calls) => {
  expect((await start(query, 'usr_ada', stored)).calls).toEqual(calls);
  expect(page.stored.size).toBe(0);
});

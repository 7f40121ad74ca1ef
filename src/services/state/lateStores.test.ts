import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '../testing/fakePage.ts';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  vi.resetModules();
  page = fakePage();
});

/** Signs in before any store is imported, as for a store in a lazy chunk. */
async function signIn(userId: string | null) {
  const { apiClient } = await import('../api/apiClient.ts');
  const { setIdentity } = await import('../accountScope.ts');
  apiClient.setToken(userId ? 'token' : '');
  setIdentity(userId, userId);
}

const stores = import.meta.glob(['./*.ts', '!./*.test.ts']);

test('stores that are imported after sign-in load the data of the account, once', async () => {
  const sent = fakeApi(({ path }) => {
    if (path === '/api/wallet/me') return { availableNaira: 700 };
    return path.startsWith('/api/support/opportunities') ? Response.json({ success: true, opportunities: [{ creatorId: 'usr_obi' }] }) : [];
  });
  await signIn('usr_ada');
  for (const load of Object.values(stores)) await load();
  const { wallet } = await import('./wallet.ts');
  const { support } = await import('./support.ts');
  await vi.waitFor(() => {
    expect(wallet.get()).toMatchObject({ balance: 700, isLoading: false });
    expect(support.get().supportOpportunity?.creatorId).toBe('usr_obi');
  });
  for (const route of ['/api/wallet/me', '/api/social/me/following', '/api/posts/liked', '/api/posts/bookmarks'])
    expect(
      sent.filter(({ path }) => path.startsWith(route)),
      route,
    ).toHaveLength(1);
});

test("a guest's wallet that is imported late is not left loading", async () => {
  await signIn(null);
  const { wallet } = await import('./wallet.ts');
  expect(wallet.get().isLoading).toBe(false);
});

test("a store that is imported late does not show the previous account's stored data", async () => {
  page.stored.set('kelumi_recent_searches', '["Search of Ada"]');
  page.stored.set('kelumi_recent_searches:owner', 'usr_ada');
  page.stored.set('kelumi_recent_searches:usr_obi', '["Search of Obi"]');
  await signIn('usr_obi');
  const { search } = await import('./search.ts');
  expect(search.get().recent).toEqual(['Search of Obi']);
});

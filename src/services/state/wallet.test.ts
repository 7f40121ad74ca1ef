import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '../testing/fakePage.ts';
import { post } from '../testing/posts.ts';

const summary = (availableNaira: number) => ({ availableNaira, lockedKobo: 250_000, recentTransactions: [] });
const song = post('post_1', { tippedAmount: 200 });
const { creator } = song;

beforeEach(() => {
  vi.resetModules();
  fakePage();
});

async function signIn() {
  const { setIdentity } = await import('../accountScope.ts');
  const store = await import('./wallet.ts');
  setIdentity('usr_ada', 'usr_ada');
  await vi.waitFor(() => expect(store.wallet.get().isLoading).toBe(false));
  return { setIdentity, ...store };
}

test('drops a wallet response that arrives after an account change', async () => {
  fakeApi(() => summary(1000));
  const { loadWallet, wallet, setIdentity } = await signIn();
  expect(wallet.get()).toMatchObject({ balance: 1000, pendingBalance: 2500 });

  const late = Promise.withResolvers<unknown>();
  fakeApi(() => late.promise);
  const load = loadWallet();
  setIdentity(null, null);
  late.resolve(summary(1000));
  await load;
  expect(wallet.get()).toMatchObject({ balance: 0, pendingBalance: 0, isLoading: false, error: null });
});

test('a failed load keeps the known balance and sets the error', async () => {
  fakeApi(() => summary(1000));
  const { loadWallet, wallet } = await signIn();
  fakeApi(() => Promise.reject(new Error('No network.')));
  await loadWallet();
  expect(wallet.get()).toMatchObject({ balance: 1000, isKnown: true, isLoading: false, error: 'No network.' });
});

test("the balance after a tip is the server's, because a repeated tip charges nothing", async () => {
  fakeApi(() => summary(800));
  const { wallet } = await signIn();
  const { tipSucceeded } = await import('./tipSucceeded.ts');
  fakeApi(() => Promise.reject(new Error('No network.')));
  tipSucceeded({ grossAmountNaira: 200, newAvailableNaira: 800 }, { creator });
  await vi.waitFor(() => expect(wallet.get()).toMatchObject({ balance: 800, error: 'No network.' }));
});

test("a tip raises the post's total, and the celebration starts when the tip sheet closes", async () => {
  fakeApi(() => summary(5000));
  await signIn();
  const { closeTip, openTip, tip } = await import('./tip.ts');
  const { tipSucceeded } = await import('./tipSucceeded.ts');
  const { homeFeed } = await import('./homeFeed.ts');
  homeFeed.set({ posts: [song] });

  openTip(creator);
  closeTip();
  expect(tip.get().celebration).toBeNull();

  openTip(creator, song);
  tipSucceeded({ grossAmountNaira: 1000 }, { creator, post: song });
  expect(homeFeed.get().posts[0]?.tippedAmount).toBe(1200);
  expect(tip.get().celebration).toBeNull();
  closeTip();
  expect(tip.get()).toMatchObject({
    tipTarget: null,
    pendingCelebration: null,
    celebration: { amount: 1000, creatorName: creator.name },
  });
});

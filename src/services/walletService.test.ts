import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from './testing/fakePage.ts';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  vi.resetModules();
  page = fakePage();
});

const load = async () => (await import('./walletService.ts')).walletService;
const tip = { creatorId: 'usr_ada', amountNaira: 500 };

function hidePage() {
  page.document.visibilityState = 'hidden';
  page.document.dispatchEvent(new Event('visibilitychange'));
}

test('entering the PIN authorizes further tips until the page is hidden', async () => {
  const sent = fakeApi(({ path }) => ({ walletAuthToken: path.endsWith('tip') ? undefined : 'held' }));
  const walletService = await load();
  await walletService.authorizeSession('123456');
  await walletService.sendTip(tip);
  await walletService.sendTip({ ...tip, walletAuthToken: 'own' });
  hidePage();
  await walletService.sendTip(tip);
  expect(sent.slice(1).map(({ body }) => body)).toEqual([{ ...tip, walletAuthToken: 'held' }, { ...tip, walletAuthToken: 'own' }, tip]);
});

test('a token that arrives after the page was hidden or the account changed is not kept', async () => {
  const { setIdentity } = await import('./accountScope.ts');
  const walletService = await load();
  for (const leave of [hidePage, () => setIdentity('usr_another', 'a')]) {
    fakeApi(() => {
      leave();
      return { walletAuthToken: 'late' };
    });
    await walletService.authorizeSession('123456');
    expect(walletService.hasActiveSessionAuth()).toBe(false);
  }
});

test('a wrong PIN keeps the token, and deauthorizing never fails', async () => {
  fakeApi(() => ({ walletAuthToken: 'held' }));
  const walletService = await load();
  await walletService.authorizeSession('123456');
  fakeApi(() => errorResponse(401, 'INVALID_PIN', '', { attemptsRemaining: 4 }));
  await expect(walletService.authorizeSession('000000')).rejects.toMatchObject({
    message: 'Invalid wallet PIN.',
    code: 'INVALID_PIN',
    attemptsRemaining: 4,
  });
  expect(walletService.getSessionAuthToken()).toBe('held');
  fakeApi(() => Promise.reject(new TypeError('Failed to fetch')));
  await walletService.deauthorizeSession();
  expect(walletService.getSessionAuthToken()).toBeNull();
});

import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '#/services/testing/fakePage.ts';
import { post } from '#/services/testing/posts.ts';
import { KEY_ALREADY_USED } from '#/shared/transferErrors.ts';
import type { TipRequest } from '#/shared/wire/wallet.ts';

beforeEach(() => {
  vi.resetModules();
  fakePage();
});

const FAULTS = {
  offline: () => Promise.reject(new TypeError('Failed to fetch')),
  gateway: () => new Response('<h1>Bad gateway</h1>', { status: 502 }),
  timeout: () => Response.json({ message: 'Timed out' }, { status: 504 }),
  hostCrash: () => errorResponse(500, 'SERVER_ERROR'),
  crash: () => errorResponse(500, 'INTERNAL_ERROR'),
};

/** The amount, and the fault that hits the request before or after the ledger is written. */
type Attempt = [amount: number, fault?: keyof typeof FAULTS, when?: 'before'];

test.each<[string, Attempt[], number[]]>([
  ['the same amount replays', [[100, 'offline'], [100]], [100]],
  ["a gateway's JSON error is not a receipt", [[100, 'timeout'], [100]], [100]],
  ['a crash outside the route keeps the reference', [[100, 'hostCrash'], [100]], [100]],
  ['another amount returns the first tip', [[100, 'gateway'], [200]], [100]],
  ['the charged one of several amounts is found', [[100, 'offline', 'before'], [150, 'crash'], [200]], [150]],
  ['a tip that never arrived gives way to the new amount', [[100, 'offline', 'before'], [200]], [200]],
  ['a tip after a confirmed one is charged', [[100, 'offline'], [100], [100]], [100, 100]],
])('after a lost response, %s', async (_name, attempts, charged) => {
  const { sendTipOnce } = await import('./sendTipOnce.ts');
  const ledger = new Map<unknown, number>();
  let receipt: number | undefined;
  for (const [index, [amount, fault, when]] of attempts.entries()) {
    fakeApi(({ body }) => {
      const { clientReference, amountNaira } = body as TipRequest;
      if (!when && !ledger.has(clientReference)) ledger.set(clientReference, amountNaira);
      if (fault) return FAULTS[fault]();
      if (ledger.get(clientReference) === amountNaira) return { grossAmountNaira: amountNaira };
      return errorResponse(400, 'TRANSFER_FAILED', KEY_ALREADY_USED);
    });
    const sent = await sendTipOnce({ creator: post('post_1').creator }, { amount, note: '', newReference: `tip_${index}` }).catch(
      () => null,
    );
    receipt = sent?.result.grossAmountNaira;
  }
  expect([...ledger.values()]).toEqual(charged);
  expect(receipt).toBe(charged.at(-1));
});

test('a receipt that arrives twice is reported once', async () => {
  const { sendTipOnce } = await import('./sendTipOnce.ts');
  fakeApi(() => ({ reference: 'tip_ledger', grossAmountNaira: 50 }));
  const send = () => sendTipOnce({ creator: post('post_1').creator }, { amount: 50, note: '', newReference: 'tip_0' });
  expect(await send()).toMatchObject({ isEarlierTip: false, wasReported: false });
  expect(await send()).toMatchObject({ isEarlierTip: true, wasReported: true });
});

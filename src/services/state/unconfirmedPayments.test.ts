import { expect, test } from 'vitest';
import { fakeApi, fakePage } from '../testing/fakePage.ts';

fakePage();
const { holdRequests } = await import('../api/apiRequest.ts');
const { walletService } = await import('../walletService.ts');
const { getUnconfirmedPayment, isOutcomeUnknown, payOnce } = await import('./unconfirmedPayments.ts');

test('a payment that was not sent because the session has ended is not unconfirmed', async () => {
  const sent = fakeApi(() => ({}));
  holdRequests(true);
  const payment = { subject: 'tip', amount: 50, newReference: 'tip_1' };
  const sending = payOnce(payment, (clientReference) => walletService.sendTip({ creatorId: 'tobi', amountNaira: 50, clientReference }));
  const error = await sending.catch((reason: unknown) => reason);
  expect([isOutcomeUnknown(error), getUnconfirmedPayment('tip'), sent]).toEqual([false, undefined, []]);
});

/*
 * Runs random deposits, refunds, tips and reconciliations in parallel, with database and provider
 * failures mixed in, and then checks that the wallets agree with the ledger. The first phase
 * collects webhook events and the outcome allowed for each deposit. The second turns the failures
 * off and delivers all events. Finally the expected balances are recomputed from the successful
 * transactions and compared with the stored wallets, and tips and deposit statuses are checked
 * against what the run recorded.
 */
import { setImmediate } from 'node:timers/promises';
import { afterAll, expect, test, vi } from 'vitest';
import type { DatabaseBinding } from '../../../server/bindings.ts';
import { TREASURY_USER_ID } from '../../../server/data/wallet.ts';
import type { Fields } from '../../../server/values.ts';
import { FUNDING_PRODUCT } from '../../payments/deposits.ts';
import { createTestApp } from '../../testing/api.ts';
import { startTestProvider } from '../../testing/paymentProvider.ts';
import { walletPerson } from '../../testing/wallet.ts';

const provider = await startTestProvider();
afterAll(provider.stop);

/** A seeded random number generator for values from 0 to 1. */
function randomNumbers(seed: number): () => number {
  // The state stays in the closure and is cut to 32 bits on each call. Dividing an unsigned 32-bit
  // number by 2 to the power of 32 keeps the result below 1.
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}

/** What can happen to a deposit, and the statuses that it may end with. */
const FATES = {
  paid: ['successful'],
  wronglyPaid: ['pending'],
  refundedFirst: ['reversed'],
  refundedAnytime: ['successful', 'reversed'],
};
/**
 * Fates are compared by identity below, so code must use these arrays and not copies of them.
 */
const { paid, wronglyPaid, refundedFirst, refundedAnytime } = FATES;

// The seed fixes the sequence of random numbers, but parallel requests may draw them in a
// different order.
test.each([1, 2, 3])('balances match the ledger under parallel requests and failures (seed %i)', async (seed) => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const random = randomNumbers(seed);
  const pick = <T>(list: T[]): T => list[Math.floor(random() * list.length)] as T;
  const app = createTestApp(provider.settings);
  const { api, db, database, env } = app;
  const users = await Promise.all(['ada', 'ben', 'cleo', 'dan', 'emma'].map((name) => walletPerson(app, name)));

  let failures = true;
  // Only batch fails or waits; prepare and exec go straight to the real database.
  const failing: DatabaseBinding = {
    prepare: (sql) => database.prepare(sql),
    exec: (sql) => database.exec(sql),
    // Simulates a remote database: requests interleave, and a failure may come before or after the commit.
    batch: async (statements) => {
      await setImmediate();
      // Here nothing has been written. The second error comes after the commit, so the caller sees
      // a failure although the data has changed.
      if (failures && random() < 0.05) throw new Error('The database is unavailable.');
      const results = await database.batch<never>(statements);
      if (failures && random() < 0.05) throw new Error('The response was lost.');
      return results;
    },
  };
  env.DB = failing;
  // One request in ten gets no connection. Of the remaining verifications, one in ten gets an
  // empty body.
  provider.reply = (path) =>
    failures && random() < 0.1 ? null : path.includes('verify') && failures && random() < 0.1 ? { body: '' } : undefined;

  const events: (() => Promise<unknown>)[] = [];
  const fates = new Map<string, string[]>();
  async function deposit() {
    const user = pick(users);
    const kind = pick(['paystack', 'flutterwave'] as const);
    const amountNaira = 50 + Math.floor(random() * 500);
    const { data } = await api('POST /api/wallet/fund/initialize', { ...user, body: { amountNaira, provider: kind } });
    // Initialization may fail through the injected errors. Such a deposit gets no fate and no
    // payment.
    if (!data) return;
    const { reference } = data;
    // Five of the eight entries are paid, so that enough money arrives for the tips.
    const fate = pick([paid, paid, paid, paid, paid, wronglyPaid, refundedFirst, refundedAnytime]);
    fates.set(reference, fate);
    const wrong = fate === wronglyPaid;
    const refund = async () =>
      kind === 'paystack'
        ? api('POST /api/webhooks/paystack', await provider.paystackEvent('refund.processed', { transaction_reference: reference }))
        : api('POST /api/webhooks/flutterwave', {
            ...provider.flutterwaveEvent(''),
            body: { event: 'refund.completed', data: { tx_ref: reference } },
          });
    // Queued with the other events, the refund may arrive before or after the payment event.
    if (fate === refundedAnytime) events.push(refund);
    // Repeats until the refund is acknowledged, since an injected failure can reject it. The
    // payment is registered only afterwards, which guarantees the order of this fate.
    if (fate === refundedFirst) while ((await refund()).status !== 200) await setImmediate();
    if (kind === 'flutterwave') {
      // Nothing is awaited between reading the size and adding the payment, so parallel deposits
      // cannot take the same id.
      const id = String(provider.payments.size + 1);
      provider.payments.set(id, { id, tx_ref: reference, status: wrong ? 'failed' : 'successful', currency: 'NGN', amount: amountNaira });
      events.push(() => api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id)));
    } else {
      const metadata = { product: FUNDING_PRODUCT, userId: user.id, internalReference: reference };
      // A wrongly paid deposit is one kobo short, for example 4999 instead of 5000.
      const payment: Fields = { reference, status: 'success', amount: amountNaira * 100 - (wrong ? 1 : 0), currency: 'NGN', metadata };
      provider.payments.set(reference, payment);
      events.push(async () => api('POST /api/webhooks/paystack', await provider.paystackEvent('charge.success', payment)));
    }
  }

  const tips: Fields[] = [];
  const acknowledged = new Set<unknown>();
  async function tip() {
    const from = pick(users);
    const fresh = { from, creatorId: pick(users).id, amountNaira: Math.ceil(random() * 9000) / 100, clientReference: crypto.randomUUID() };
    // About three in ten tips repeat one of the last five with the same clientReference, as a
    // client does after a lost response. The repeat must not move money again.
    const { from: sender, ...body } = tips.length > 0 && random() < 0.3 ? (pick(tips.slice(-5)) as typeof fresh) : fresh;
    tips.push({ from: sender, ...body });
    const response = await api('POST /api/wallet/tip', { ...sender, body: { ...body, walletAuthToken: sender.walletAuthToken } });
    if (response.status === 200) acknowledged.add(body.clientReference);
  }

  const actions = [
    deposit,
    deposit,
    tip,
    tip,
    tip,
    tip,
    tip,
    () => pick(events)?.(),
    () => pick(events)?.(),
    () => api('POST /api/wallet/fund/reconcile', pick(users)),
  ];
  // Runs 500 actions, 25 at a time; each round ends before the next begins.
  for (let round = 0; round < 20; round++) await Promise.all(Array.from({ length: 25 }, () => pick(actions)()));
  // Providers redeliver events until they are acknowledged.
  failures = false;
  // Each event is sent twice, so that handling the same event again is tested as well.
  await Promise.all([...events, ...events].map((event) => event()));

  const rows = await db.list<{
    sender: string | null;
    recipient: string;
    gross: number;
    fee: number;
    type: string;
    key: string;
  }>(
    `SELECT sender_user_id AS sender, recipient_user_id AS recipient, amount_kobo AS gross, fee_kobo AS fee, transaction_type AS type,
       json_extract(metadata, '$.idempotencyKey') AS key FROM financial_transactions WHERE status = 'successful'`,
  );
  const expected: Record<string, number> = Object.fromEntries([TREASURY_USER_ID, ...users.map(({ id }) => id)].map((id) => [id, 0]));
  const move = (id: string, kobo: number) => {
    // An id outside the expected wallets gives NaN, which makes the comparison fail instead of
    // hiding the entry.
    expected[id] = (expected[id] ?? Number.NaN) + kobo;
  };
  // For a tip of 1000 with a fee of 50, the sender loses 1000, the recipient gains 950 and the
  // treasury 50. Rows without a sender only add money.
  for (const { sender, recipient, gross, fee } of rows) {
    if (sender) move(sender, -gross);
    move(recipient, gross - fee);
    move(TREASURY_USER_ID, fee);
  }
  const wallets = await db.list<{ user_id: string; balance_kobo: number }>('SELECT user_id, balance_kobo FROM wallets');
  expect(Object.fromEntries(wallets.map((wallet) => [wallet.user_id, wallet.balance_kobo]))).toEqual(expected);
  expect(wallets.every((wallet) => wallet.balance_kobo >= 0)).toBe(true);
  for (const user of users) {
    const tips = rows.filter(({ type, recipient }) => type === 'tip' && recipient === user.id);
    const kobo = tips.reduce((sum, { gross, fee }) => sum + gross - fee, 0);
    expect((await api('GET /api/wallet', user)).data.tipsReceivedKobo).toBe(kobo);
  }

  const tipKeys = rows.filter((row) => row.type === 'tip').map((row) => row.key);
  // The set holds each key once, so this fails for a tip stored twice, one stored but never
  // confirmed to the sender, or one confirmed but not stored.
  expect(tipKeys.sort()).toEqual([...acknowledged].sort());
  const deposits = await db.list<{ reference: string; status: string }>(
    "SELECT reference, status FROM financial_transactions WHERE transaction_type = 'deposit'",
  );
  // A deposit without a fate has no checkout.
  expect(deposits.filter(({ reference, status }) => !(fates.get(reference) ?? ['pending', 'failed']).includes(status))).toEqual([]);
  // Guards against a run in which nearly everything failed and the checks above had little to
  // compare.
  expect(Math.min(acknowledged.size, fates.size)).toBeGreaterThan(20);
  vi.restoreAllMocks();
});

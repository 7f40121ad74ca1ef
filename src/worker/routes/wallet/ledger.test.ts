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
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}

test.each([1, 2, 3])('balances match the ledger under parallel requests and failures (seed %i)', async (seed) => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const random = randomNumbers(seed);
  const pick = <T>(list: T[]): T => list[Math.floor(random() * list.length)] as T;
  const app = createTestApp(provider.settings);
  const { api, db, database, env } = app;
  const users = await Promise.all(['ada', 'ben', 'cleo', 'dan', 'emma'].map((name) => walletPerson(app, name)));

  let failures = true;
  const failing: DatabaseBinding = {
    prepare: (sql) => database.prepare(sql),
    exec: (sql) => database.exec(sql),
    // Simulates a remote database: requests interleave, and a failure may come before or after the commit.
    batch: async (statements) => {
      await setImmediate();
      if (failures && random() < 0.05) throw new Error('The database is unavailable.');
      const results = await database.batch<never>(statements);
      if (failures && random() < 0.05) throw new Error('The response was lost.');
      return results;
    },
  };
  env.DB = failing;
  provider.reply = (path) =>
    failures && random() < 0.1 ? null : path.includes('verify') && failures && random() < 0.1 ? { body: '' } : undefined;

  const events: (() => Promise<unknown>)[] = [];
  const paid: string[] = [];
  async function deposit() {
    const user = pick(users);
    const kind = pick(['paystack', 'flutterwave'] as const);
    const amountNaira = 50 + Math.floor(random() * 500);
    const { data } = await api('POST /api/wallet/fund/initialize', { ...user, body: { amountNaira, provider: kind } });
    if (!data) return;
    const { reference } = data;
    const wrong = random() < 0.1;
    if (!wrong) paid.push(reference);
    if (kind === 'flutterwave') {
      const id = String(provider.payments.size + 1);
      provider.payments.set(id, { id, tx_ref: reference, status: wrong ? 'failed' : 'successful', currency: 'NGN', amount: amountNaira });
      events.push(() => api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id)));
    } else {
      const metadata = { product: FUNDING_PRODUCT, userId: user.id, internalReference: reference };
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
    () => api('GET /api/wallet', pick(users)),
  ];
  for (let round = 0; round < 20; round++) await Promise.all(Array.from({ length: 25 }, () => pick(actions)()));
  // Providers redeliver events until they are acknowledged.
  failures = false;
  await Promise.all([...events, ...events].map((event) => event()));

  const rows = await db.list<{
    sender: string | null;
    recipient: string;
    gross: number;
    fee: number;
    type: string;
    reference: string;
    key: string;
  }>(
    `SELECT sender_user_id AS sender, recipient_user_id AS recipient, amount_kobo AS gross, fee_kobo AS fee, transaction_type AS type, reference,
       json_extract(metadata, '$.idempotencyKey') AS key FROM financial_transactions WHERE status = 'successful'`,
  );
  const expected: Record<string, number> = Object.fromEntries([TREASURY_USER_ID, ...users.map(({ id }) => id)].map((id) => [id, 0]));
  const move = (id: string, kobo: number) => {
    expected[id] = (expected[id] ?? Number.NaN) + kobo;
  };
  for (const { sender, recipient, gross, fee } of rows) {
    if (sender) move(sender, -gross);
    move(recipient, gross - fee);
    move(TREASURY_USER_ID, fee);
  }
  const wallets = await db.list<{ user_id: string; balance_kobo: number }>('SELECT user_id, balance_kobo FROM wallets');
  expect(Object.fromEntries(wallets.map((wallet) => [wallet.user_id, wallet.balance_kobo]))).toEqual(expected);
  expect(wallets.every((wallet) => wallet.balance_kobo >= 0)).toBe(true);

  const moved = (type: string, field: 'reference' | 'key') => rows.filter((row) => row.type === type).map((row) => row[field]);
  expect(moved('tip', 'key').sort()).toEqual([...acknowledged].sort());
  expect(moved('deposit', 'reference').sort()).toEqual(paid.sort());
  expect(Math.min(acknowledged.size, paid.length)).toBeGreaterThan(20);
  vi.restoreAllMocks();
});

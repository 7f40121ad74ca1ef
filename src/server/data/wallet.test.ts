/*
 * Checks that transfers, ledger history and the tip upgrade keep wallets and ledger in agreement.
 * Each test opens its own database, normally through `openWallets`, and sends requests built by
 * `transfer` to `transferInternal`. Expected balances follow from the default split of 105 kobo:
 * 94 to the recipient and 11 to the treasury. The last test works on a file, because a second
 * process must write to it and be killed before the balances are read again.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterAll, expect, test } from 'vitest';
import { KelumiDatabase } from '../db.ts';
import { LocalD1Database } from '../localD1.ts';
import { applyMigrations } from '../migrations.ts';
import { TREASURY_USER_ID, type TransferRequest } from './wallet.ts';

const folder = mkdtempSync(join(tmpdir(), 'kelumi-wallet-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/** Creates the users "ada", with a balance, and "ben". */
async function openWallets(path?: string, balanceKobo = 1000): Promise<KelumiDatabase> {
  // The migrations must run before `createUser`, which inserts into their tables. It opens wallets
  // at zero, so ada's balance is then set directly and has no ledger row behind it.
  const database = new LocalD1Database(path);
  applyMigrations(database);
  const db = new KelumiDatabase(database);
  for (const id of ['ada', 'ben']) await db.createUser({ id, username: id, display_name: id });
  await db.change('UPDATE wallets SET balance_kobo = ? WHERE user_id = ?', balanceKobo, 'ada');
  return db;
}

/**
 * Each call gets a fresh reference and key, so two calls are separate transfers. To test a replay,
 * reuse one request object.
 */
const transfer = (change: Partial<TransferRequest> = {}): TransferRequest => ({
  sourceUserId: 'ada',
  destinationUserId: 'ben',
  amountKobo: 105,
  platformFeeKobo: 11,
  type: 'tip',
  reference: crypto.randomUUID(),
  idempotencyKey: crypto.randomUUID(),
  ...change,
});

const balances = async (db: KelumiDatabase) =>
  Object.fromEntries((await db.list('SELECT user_id, balance_kobo FROM wallets')).map((row) => [row.user_id, row.balance_kobo]));

test('a transfer either moves all amounts or returns the reason it moved none', async () => {
  const db = await openWallets();
  const rejected: [Partial<TransferRequest>, string][] = [
    [{ amountKobo: 0 }, 'Transfer amount must be a positive whole number of kobo.'],
    [{ amountKobo: 1.5 }, 'Transfer amount must be a positive whole number of kobo.'],
    [{ platformFeeKobo: 106 }, 'Invalid platform fee deduction.'],
    [{ destinationUserId: 'ada' }, 'A valid, different recipient is required.'],
    [{ idempotencyKey: '' }, 'Transaction reference and idempotency key are required.'],
    [{ amountKobo: 1001 }, 'Insufficient authoritative wallet balance.'],
    [{ destinationUserId: 'nobody' }, 'Recipient wallet does not exist.'],
  ];
  // The first five are refused before the database is read. The last two reach the batch, where
  // the insert adds no row and `failureReason` then finds the cause. `toEqual` ignores the
  // undefined `reference` in the results.
  for (const [change, error] of rejected) expect(await db.transferInternal(transfer(change))).toEqual({ success: false, error });

  const request = transfer({ idempotencyKey: 'lone surrogate: \ud83c' });
  expect(await db.transferInternal(request)).toEqual({ success: true, reference: request.reference });
  // The retry finds the stored key and returns the first reference, not `another`. No money moves
  // again, so ada has 1000 - 105 = 895.
  expect(await db.transferInternal({ ...request, reference: 'another' })).toEqual({ success: true, reference: request.reference });
  expect(await balances(db)).toEqual({ ada: 895, ben: 94, [TREASURY_USER_ID]: 11 });
  // The fee takes the whole amount, so ben's update adds 0. It still counts as a changed row,
  // which the treasury update after it depends on; the treasury ends at 11 + 895 = 906.
  expect((await db.transferInternal(transfer({ amountKobo: 895, platformFeeKobo: 895 }))).success).toBe(true);
  expect(await balances(db)).toEqual({ ada: 0, ben: 94, [TREASURY_USER_ID]: 906 });

  await db.change('DELETE FROM wallets WHERE user_id = ?', TREASURY_USER_ID);
  const back = transfer({ sourceUserId: 'ben', destinationUserId: 'ada', amountKobo: 50 });
  expect((await db.transferInternal(back)).error).toBe('Platform treasury wallet is not configured.');
  // The same key works here because the refused attempt stored no ledger row. Without a fee, no
  // treasury wallet is needed.
  expect((await db.transferInternal({ ...back, platformFeeKobo: 0 })).success).toBe(true);
});

test('the history includes legacy rows, newest first', async () => {
  const db = await openWallets();
  // All three rows share `created_at` 7, so only insertion order can sort them.
  for (const [index, status] of ['completed', 'reversed', 'odd'].entries())
    await db.change(
      `INSERT INTO financial_transactions (id, recipient_user_id, amount_kobo, fee_kobo, transaction_type, status, reference, created_at)
       VALUES (?1, 'ada', 500, NULL, 'deposit', ?2, ?1, 7)`,
      `old_${index}`,
      status,
    );
  await db.transferInternal(transfer());
  const rows = await db.getTransactionHistory('ada', 3);
  // The limit of 3 cuts off the oldest row, `completed`. The unknown status `odd` is reported as
  // `pending`.
  expect(rows.map((row) => row.status)).toEqual(['successful', 'pending', 'reversed']);
  expect(rows[1]).toMatchObject({ gross_amount_kobo: 500, platform_fee_kobo: 0, net_amount_kobo: 500, source_wallet_id: null });
});

test('an upgrade adds up the tips of an existing ledger, and closes deposits that were refunded before they were paid', async () => {
  const db = await openWallets();
  for (let index = 0; index < 3; index++) await db.transferInternal(transfer());
  await db.transferInternal(transfer({ type: 'gift' }));
  // The wrong tip totals of 1 show that the upgrade recalculates instead of adding. Deleting its
  // `schema_migrations` entry makes `applyMigrations` run it again.
  await db.db.exec(`INSERT INTO financial_transactions (id, sender_user_id, recipient_user_id, amount_kobo, fee_kobo, transaction_type, status, reference, created_at)
      VALUES ('old', 'ada', 'ben', 500, NULL, 'tip', 'completed', 'old', 7), ('void', 'ada', 'ben', 500, 50, 'tip', 'reversed', 'void', 7),
        ('paid', NULL, 'ben', 500, 0, 'deposit', 'pending', 'paid', 7), ('open', NULL, 'ben', 500, 0, 'deposit', 'pending', 'open', 7);
    INSERT INTO payment_incidents VALUES ('i', 'paystack', 'refund', 'paid', 'ben', '', '', 500, 'NGN', 7);
    UPDATE wallets SET lifetime_tips_kobo = 1; DELETE FROM schema_migrations WHERE name LIKE '0036%'`);
  applyMigrations(db.db as LocalD1Database);
  // Ben's total is 3 × 94 + 500 = 782: the old tip without a fee counts in full, while the gift
  // and the reversed tip do not count.
  expect([(await db.getWallet('ada'))?.lifetime_tips_kobo, (await db.getWallet('ben'))?.lifetime_tips_kobo]).toEqual([0, 3 * 94 + 500]);
  expect(await db.list("SELECT id FROM financial_transactions WHERE status = 'pending'")).toEqual([{ id: 'open' }]);
});

test('the history also reads a ledger schema with wallet id columns', async () => {
  // No migrations run here, so the table below is the only ledger and its column names select the
  // other query.
  const db = new KelumiDatabase(new LocalD1Database());
  await db.db.exec(`CREATE TABLE financial_transactions (id, source_wallet_id, destination_wallet_id, gross_amount_kobo, created_at);
    INSERT INTO financial_transactions VALUES ('in', 'ben', 'ada', 5, 1), ('out', 'ada', 'ben', 6, 2), ('else', 'ben', 'zik', 7, 3)`);
  const expected = { id: 'out', source_wallet_id: 'ada', destination_wallet_id: 'ben', gross_amount_kobo: 6, created_at: 2 };
  // The exact match also proves that the `position` column, added for sorting, is stripped from
  // the rows.
  expect(await db.getTransactionHistory('ada')).toEqual([expected, expect.objectContaining({ id: 'in' })]);
});

test('balances match the ledger after the process is killed during transfers', async () => {
  const path = join(folder, 'killed.db');
  // Enough for over 952,000 tips of 105 kobo, so ada does not run out before the kill.
  const start = 100_000_000;
  ((await openWallets(path, start)).db as LocalD1Database).close();
  const server = new URL('..', import.meta.url).href;
  // A separate process is needed because SIGKILL gives it no chance to finish or clean up. It
  // prints a reference only after `transferInternal` reports success, and keeps 100 transfers in
  // flight so that the kill lands among them.
  const host = spawn(
    process.execPath,
    [
      '--input-type=module',
      '--eval',
      `
    const { LocalD1Database } = await import('${server}localD1.ts');
    const { KelumiDatabase } = await import('${server}db.ts');
    const db = new KelumiDatabase(new LocalD1Database(${JSON.stringify(path)}));
    const tip = async (id) => {
      const request = { sourceUserId: 'ada', destinationUserId: 'ben', amountKobo: 105, platformFeeKobo: 11, type: 'tip' };
      const { success, reference } = await db.transferInternal({ ...request, reference: id, idempotencyKey: id });
      if (success) process.stdout.write(reference + '\\n');
    };
    for (;;) await Promise.all(Array.from({ length: 100 }, () => tip(crypto.randomUUID())));
  `,
    ],
    { stdio: ['ignore', 'pipe', 'inherit'] },
  );
  // Listens before the output is read, or the exit could pass unnoticed and the wait would never
  // end.
  const ended = new Promise((resolve) => host.on('exit', (_code, signal) => resolve(signal)));
  const acknowledged: string[] = [];
  for await (const reference of createInterface({ input: host.stdout })) {
    acknowledged.push(reference);
    // Lines already in the pipe are still read after the kill, so the list may grow past 150. The
    // strict comparison sends the signal once.
    if (acknowledged.length === 150) host.kill('SIGKILL');
  }
  // A child that crashed by itself would end the loop too, but without this signal.
  expect(await ended).toBe('SIGKILL');

  const db = new KelumiDatabase(new LocalD1Database(path));
  const stored = (await db.list<{ reference: string }>('SELECT reference FROM financial_transactions')).map((row) => row.reference);
  // Every acknowledged tip is stored. An unacknowledged one may be too.
  expect(acknowledged.filter((reference) => !stored.includes(reference))).toEqual([]);
  // Counts stored rows, not acknowledged ones. With 200 rows, ada must have lost 21,000, ben
  // gained 18,800 and the treasury 2,200; a half-applied transfer would break one of these sums.
  expect(await balances(db)).toEqual({ ada: start - 105 * stored.length, ben: 94 * stored.length, [TREASURY_USER_ID]: 11 * stored.length });
  (db.db as LocalD1Database).close();
});

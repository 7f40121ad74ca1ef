/*
 * Sends tips through the API of one shared test app and checks the answers, the balances and the
 * rows left in the database. The tests cover the fee, the order of checks, wallet tokens, repeated
 * references, failing side effects, comment tips and blocks. Each test creates its own people, so
 * balances can be checked as exact kobo amounts. Where a test mocks a function or renames a table,
 * it restores that itself, since later reads depend on it.
 */
import { expect, test, vi } from 'vitest';
import { KelumiDatabase } from '../../../server/db.ts';
import { LOGO_URL } from '../../../shared/logo.ts';
import { tipFeeKobo } from '../../../shared/tipFee.ts';
import type { WalletSummary } from '../../../shared/wire/wallet.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { PIN, walletPerson } from '../../testing/wallet.ts';

const app = createTestApp();
const { api, person, db } = app;

/**
 * Sends the right PIN by default. Because `body` is spread after it, a test can replace the PIN or
 * switch it off with `pin: undefined`.
 */
const tip = (from: TestPerson, body: Record<string, unknown>, headers?: Record<string, string>) =>
  api('POST /api/wallet/tip', { ...from, body: { pin: PIN, ...body }, headers });
const balance = async (userId: string) => (await db.getWallet(userId))?.balance_kobo;
const summary = async (user: TestPerson): Promise<WalletSummary> => (await api('GET /api/wallet', user)).data;

test('the fee is 10%, rounded half up to whole kobo', () => {
  // 105 kobo is the half case: 10.5 becomes 11, while 1.4 for 14 kobo falls to 1. Object keys are
  // strings, hence the `Number` below.
  const fees = { 1: 0, 14: 1, 105: 11, 3333: 333, 50000: 5000, 500000: 50_000 };
  for (const [gross, fee] of Object.entries(fees)) expect(tipFeeKobo(Number(gross))).toBe(fee);
});

test('a tip moves gross, net and fee, notifies the creator, and appears in both histories', async () => {
  const ada = await walletPerson(app, 'ada', 200_000);
  const zik = await person('zik');
  // Read beforehand, so that the check below depends only on what this tip adds to the treasury.
  const treasury = (await balance('kelumi_treasury')) ?? 0;
  // 1500.5 naira are 150,050 kobo: 15,005 go to the treasury, 135,045 to the creator, and 49,950
  // of the sender's 200,000 remain. The note loses its leading blanks before it is cut to 280
  // emoji, so the blanks use up none of the length.
  const sent = await tip(ada, { creatorId: zik.id, amountNaira: '1500.5', narration: `  ${'🎉'.repeat(300)}` });
  expect(sent.data).toMatchObject({
    transferred: true,
    reference: expect.stringMatching(/^tip_\d+_[0-9a-z]{6}$/),
    grossAmountNaira: 1500.5,
    netCreatorNaira: 1350.45,
    platformCommissionNaira: 150.05,
    commissionRatePercent: 10,
    newAvailableNaira: 499.5,
    walletAuthToken: expect.any(String),
  });
  expect(await Promise.all([balance(ada.id), balance(zik.id), balance('kelumi_treasury')])).toEqual([49_950, 135_045, treasury + 15_005]);

  const row = { type: 'tip', amount: 1500.5, netAmount: 1350.45, platformFee: 150.05, status: 'successful', narration: '🎉'.repeat(280) };
  // Neither person has set an avatar, so the summary falls back to the logo.
  const personOf = ({ id }: TestPerson, name: string) => ({ id, username: name, name, avatar: LOGO_URL });
  expect((await summary(ada)).recentTransactions).toMatchObject([{ ...row, direction: 'out', person: personOf(zik, 'zik') }]);
  expect(await summary(zik)).toMatchObject({
    availableKobo: 135_045,
    availableNaira: 1350.45,
    tipsReceivedKobo: 135_045,
    recentTransactions: [{ ...row, direction: 'in', person: personOf(ada, 'ada') }],
  });
  // This reads the whole table, so it also proves that the sender gets no notification of their
  // own tip.
  expect(await db.list('SELECT recipient_id, actor_id, type, text, target_type, target_id FROM notifications')).toEqual([
    {
      recipient_id: zik.id,
      actor_id: ada.id,
      type: 'tip',
      text: 'ada sent you a ₦1,500.5 tip.',
      target_type: 'profile',
      target_id: zik.id,
    },
  ]);
  // 150,050 kobo divided by 10,000 would be 15.005, but the event value is capped at 10.
  expect(await db.list('SELECT user_id, event_type, creator_id, value FROM behavior_events')).toEqual([
    { user_id: ada.id, event_type: 'tip', creator_id: zik.id, value: 10 },
  ]);
});

test('a tip checks PIN setup, lock, authorization, amount and creator in that order', async () => {
  const ben = await walletPerson(app, 'ben', 5000);
  const zoe = await person('zoe');
  const noPin = await person('nopin');
  const good = { creatorId: zoe.id, amountNaira: 1 };
  expect(await tip(noPin, good)).toMatchObject({ status: 403, error: { code: 'PIN_SETUP_REQUIRED' } });
  // Each entry is merged into a valid tip. An empty PIN gives 401 if a token was sent and 400 if
  // not. 0.004 naira rounds to 0 kobo, and 50.01 naira is one kobo more than the wallet holds.
  const rejected: [Record<string, unknown>, number, string][] = [
    [{ pin: undefined }, 400, 'PIN_REQUIRED'],
    [{ pin: '', walletAuthToken: 'old' }, 401, 'PIN_REQUIRED'],
    [{ pin: '918273' }, 401, 'INVALID_PIN'],
    [{ amountNaira: 'abc' }, 400, 'INVALID_AMOUNT'],
    [{ amountNaira: 0.004 }, 400, 'INVALID_AMOUNT'],
    [{ creatorId: '' }, 400, 'MISSING_CREATOR'],
    [{ clientReference: 'r'.repeat(256) }, 400, 'INVALID_REFERENCE'],
    [{ creatorId: ben.id }, 400, 'TRANSFER_FAILED'],
    [{ creatorId: 'usr_nobody' }, 400, 'TRANSFER_FAILED'],
    [{ amountNaira: 50.01 }, 400, 'TRANSFER_FAILED'],
  ];
  for (const [change, status, code] of rejected) expect(await tip(ben, { ...good, ...change })).toMatchObject({ status, error: { code } });
  // The full balance shows that none of the rejected tips moved money.
  expect(await balance(ben.id)).toBe(5000);

  const byToken = { ...good, pin: undefined, walletAuthToken: ben.walletAuthToken };
  // A valid token is handed back unchanged, so no new one is issued for each tip.
  expect((await tip(ben, byToken)).data.walletAuthToken).toBe(ben.walletAuthToken);
  // An unusable token does not stop the tip when the right PIN comes with it. The answer then
  // carries a new token, which the next line sends as a header with an empty PIN.
  const renewed = (await tip(ben, { ...good, walletAuthToken: 'old.token' })).data.walletAuthToken;
  expect((await tip(ben, { ...good, pin: '' }, { 'X-Wallet-Auth': renewed })).status).toBe(200);
  // The lock lies a minute ahead and also stops the token that worked above, because it is checked
  // before the token.
  await db.change('UPDATE wallet_pins SET locked_until = ? WHERE user_id = ?', Date.now() + 60_000, ben.id);
  expect(await tip(ben, byToken)).toMatchObject({ status: 423, error: { code: 'PIN_LOCKED' } });
});

test('a wallet token works only for its own wallet, until it is revoked or the PIN changes', async () => {
  const [fay, thief] = [await walletPerson(app, 'fay', 5000), await walletPerson(app, 'thief')];
  const tipWith = async (walletAuthToken: string) =>
    (await tip(fay, { creatorId: thief.id, amountNaira: 1, pin: undefined, walletAuthToken })).status;
  // The array is evaluated in order. The first token is valid, but for another wallet, so only the
  // second one moves money.
  expect([await tipWith(thief.walletAuthToken), await tipWith(fay.walletAuthToken)]).toEqual([401, 200]);

  // Revoking ends the old token but keeps the PIN, so the same PIN can authorize a new token.
  expect((await api('POST /api/wallet/pin/deauthorize', fay)).data.deauthorized).toBe(true);
  const renewed = (await api('POST /api/wallet/pin/authorize', { ...fay, body: { pin: PIN } })).data.walletAuthToken;
  expect([await tipWith(fay.walletAuthToken), await tipWith(renewed)]).toEqual([401, 200]);

  // A PIN change ends the tokens issued before it, and its response already contains a working
  // replacement.
  const changed = await api('POST /api/wallet/pin/setup', { ...fay, body: { pin: '918273', confirmPin: '918273', currentPin: PIN } });
  expect([await tipWith(renewed), await tipWith(changed.data.walletAuthToken)]).toEqual([401, 200]);
  // Three of the six attempts succeeded at 100 kobo each, which takes 5000 down to 4700.
  expect(await balance(fay.id)).toBe(4700);
});

test('tips with the same reference move money once, and tips without one each count', async () => {
  const cleo = await walletPerson(app, 'cleo', 100_000);
  const zed = await person('zed');
  const body = { creatorId: zed.id, amountNaira: 100, clientReference: 'tip_once' };
  // The third request has another reference in its body, but the header takes precedence, so all
  // three share one key. Sending them together also covers requests that overlap.
  const responses = await Promise.all([
    tip(cleo, body),
    tip(cleo, body),
    tip(cleo, { ...body, clientReference: 'x' }, { 'Idempotency-Key': 'tip_once' }),
  ]);
  expect(new Set(responses.map((response) => response.data.reference)).size).toBe(1);
  expect(await balance(cleo.id)).toBe(90_000);
  expect(await db.first('SELECT COUNT(*) AS n FROM notifications WHERE recipient_id = ?', zed.id)).toEqual({ n: 1 });
  // A key is tied to its transfer: reusing it with another amount is an error, not a replay.
  expect((await tip(cleo, { ...body, amountNaira: 99 })).error?.message).toBe('Idempotency key was already used for a different transfer.');

  // With the clock frozen, both tips get the same time in their generated keys, and only the
  // random part keeps them apart. Both must count, so 20,000 kobo leave the wallet.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  const sameMoment = await Promise.all([1, 2].map(() => tip(cleo, { creatorId: zed.id, amountNaira: 100 })));
  vi.restoreAllMocks();
  expect(sameMoment.map((response) => response.status)).toEqual([200, 200]);
  expect(await balance(cleo.id)).toBe(70_000);
});

test('a failing side effect does not turn a committed tip into an error', async () => {
  const dan = await walletPerson(app, 'dan', 10_000);
  const zara = await person('zara');
  // The missing tables make the notification and the event fail, and the mock below does the same
  // to the balance read. That accounts for the three warnings.
  await db.db.exec('ALTER TABLE notifications RENAME TO n2; ALTER TABLE behavior_events RENAME TO b2');
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(KelumiDatabase.prototype, 'getWallet').mockRejectedValue(new Error('The database is unavailable.'));
  const sent = await tip(dan, { creatorId: zara.id, amountNaira: 10 });
  expect(warnings).toHaveBeenCalledTimes(3);
  // Mocks and table names must be back before `balance` runs, since it calls `getWallet` itself.
  vi.restoreAllMocks();
  await db.db.exec('ALTER TABLE n2 RENAME TO notifications; ALTER TABLE b2 RENAME TO behavior_events');
  expect(sent).toMatchObject({ status: 200, data: { transferred: true } });
  // The field is absent, not zero, so a client cannot mistake a failed read for an empty wallet.
  expect(sent.data).not.toHaveProperty('newAvailableNaira');
  expect(await balance(dan.id)).toBe(9000);
});

test('a comment tip needs a published comment, its author as recipient, and an active paid plan', async () => {
  const emma = await walletPerson(app, 'emma', 500_000);
  const writer = await person('writer');
  await db.change(`INSERT INTO posts (id, author_id, created_at, updated_at) VALUES ('post_1', ?, 1, 1)`, emma.id);
  const comment = (id: string, status: string) =>
    db.change(
      `INSERT INTO post_comments (id, post_id, author_id, body, status, created_at) VALUES (?, 'post_1', ?, 'hi', ?, 1)`,
      id,
      writer.id,
      status,
    );
  await comment('cmt_1', 'published');
  await comment('cmt_2', 'deleted');
  // No status is given here. The tip to this comment succeeds below, so the test also relies on
  // the column's default being `published`.
  await db.change(`INSERT INTO blog_comments (id, author_id, created_at) VALUES ('blogc_1', ?, 1)`, writer.id);
  const tipComment = (commentId: string, creatorId = writer.id) => tip(emma, { creatorId, amountNaira: 1500, commentId });

  // In turn: a deleted comment, a published one whose author is not the recipient, and an id that
  // exists in neither table.
  for (const [commentId, creatorId] of [['cmt_2'], ['cmt_1', emma.id], ['blogc_nowhere']] as [string, string?][])
    expect((await tipComment(commentId, creatorId)).error?.code).toBe('COMMENT_TIP_TARGET_INVALID');
  expect(await tipComment('cmt_1')).toMatchObject({ status: 403, error: { code: 'COMMENT_TIP_NOT_ELIGIBLE' } });
  // A test subscription does not count as a paid plan, so the tip stays refused until `is_test` is
  // cleared below.
  await db.change(
    `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, expires_at, updated_at, is_test)
     VALUES (?, 'comment_creator', 'comment_creator_pro', ?, 1, 1)`,
    writer.id,
    Date.now() + 60_000,
  );
  expect((await tipComment('cmt_1')).status).toBe(403);
  await db.change('UPDATE kelumi_product_subscriptions SET is_test = 0');
  // The blanks around the id are trimmed, and the stored notification has the trimmed id as its
  // target.
  expect((await tipComment(' blogc_1 ')).status).toBe(200);
  expect(await db.first('SELECT text, target_type, target_id FROM notifications WHERE recipient_id = ?', writer.id)).toEqual({
    text: 'emma sent you a ₦1,500 tip on your comment.',
    target_type: 'comment',
    target_id: 'blogc_1',
  });
});

test('a payment to the platform names no person', async () => {
  const buyer = await walletPerson(app, 'buyer', 100);
  // The treasury is a real account in the ledger, but the summary must not present it as a person.
  const payment = { sourceUserId: buyer.id, destinationUserId: 'kelumi_treasury', amountKobo: 100, platformFeeKobo: 0 };
  await db.transferInternal({ ...payment, type: 'store_purchase', reference: 'buy_1', idempotencyKey: 'buy_1', narration: 'Presets' });
  expect((await summary(buyer)).recentTransactions).toMatchObject([{ direction: 'out', person: null, narration: 'Presets' }]);
});

test("a tip without a note names the sender's current handle in both wallets", async () => {
  const [gina, creator] = [await walletPerson(app, 'gina', 100), await person('thanked')];
  // The rename comes before the tip. A blank note counts as none, so the narration is built from
  // the username at the time of sending.
  await db.updateUserProfile(gina.id, { username: 'gina_new' });
  await tip(gina, { creatorId: creator.id, amountNaira: 1, narration: ' ' });
  for (const user of [gina, creator]) expect((await summary(user)).recentTransactions[0]?.narration).toBe('Tip from @gina_new');
});

test.each(['sender', 'creator'])('a block by the %s rejects new tips, but an earlier one still replays', async (blocker) => {
  const [sender, creator] = [await walletPerson(app, `from_${blocker}`, 1000), await person(`to_${blocker}`)];
  const commentId = `blogc_${blocker}`;
  // The comment and the plan are valid, so the comment tip passes its own checks and it is the
  // block that refuses it.
  await db.change('INSERT INTO blog_comments (id, author_id, created_at) VALUES (?, ?, 1)', commentId, creator.id);
  await db.change(
    `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, expires_at, updated_at)
     VALUES (?, 'comment_creator', 'comment_creator_pro', ?, 1)`,
    creator.id,
    Date.now() + 60_000,
  );
  const body = { creatorId: creator.id, amountNaira: 1 };
  const earlier = await tip(sender, { ...body, clientReference: blocker });
  await (blocker === 'sender' ? db.blockUser(sender.id, creator.id) : db.blockUser(creator.id, sender.id));
  // With the first notification cleared, one created by the replay below would show up in the last
  // check.
  await db.change('DELETE FROM notifications WHERE recipient_id = ?', creator.id);

  for (const target of [{}, { commentId }])
    expect((await tip(sender, { ...body, ...target })).error).toEqual({
      code: 'TRANSFER_FAILED',
      message: 'You cannot send money to this account.',
    });
  // The same reference returns the earlier transfer despite the block and moves nothing: only the
  // first 100 of 1000 kobo are gone.
  expect((await tip(sender, { ...body, clientReference: blocker })).data.reference).toBe(earlier.data.reference);
  expect(await balance(sender.id)).toBe(900);
  expect(await db.list('SELECT id FROM notifications WHERE recipient_id = ?', creator.id)).toEqual([]);
});

/*
 * Sends a tip from a member to a creator, optionally for a comment, and answers with the amounts
 * and a wallet token that can replace the PIN next time. `sendTip` authorizes first, then
 * validates the fields, and then makes a single ledger transfer that carries the fee. The
 * notification, the behaviour event and the balance read come after the transfer and can only log
 * a failure. Amounts are whole kobo until the response, and the idempotency key decides whether a
 * repeated request moves money again.
 */
import { afterCommit } from '../../../server/afterCommit.ts';
import { hasPlan } from '../../../server/data/plans.ts';
import type { UserRow } from '../../../server/data/users.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { timedId } from '../../../server/ids.ts';
import { recordBehaviorEvent } from '../../../server/intelligence.ts';
import { notify } from '../../../server/notify.ts';
import { asText } from '../../../server/values.ts';
import { createWalletAuthToken, verifyWalletAuthToken } from '../../../server/walletPin.ts';
import { TIP_FEE_PERCENT, tipFeeKobo } from '../../../shared/tipFee.ts';
import { TIPS_LOCKED } from '../../../shared/transferErrors.ts';
import type { TipResult } from '../../../shared/wire/wallet.ts';
import { readFields } from '../../fieldLimits.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { tokenSecret } from './access.ts';
import { isLocked, pinLocked, requirePin } from './pinCheck.ts';

const NARRATION_LENGTH = 280;
const NAME_LENGTH = 80;
const REFERENCE_LENGTH = 255;
const nairaFormat = new Intl.NumberFormat('en-NG');

/** Truncates by code point, so that an emoji is not cut in half. */
const firstCharacters = (text: string, count: number): string => Array.from(text).slice(0, count).join('');

/** Authorizes the tip by wallet token or PIN, and returns the token to use for the next one. */
async function authorizeTip(call: Call, userId: string, token: unknown, pin: unknown): Promise<string> {
  const messages = { locked: TIPS_LOCKED, incorrect: 'Incorrect Wallet PIN.' };
  const secret = tokenSecret(call);
  const record = await call.db.getWalletPin(userId);
  if (!record) throw new HttpError(403, 'PIN_SETUP_REQUIRED', 'No wallet PIN configured. Please set up a PIN before tipping.');
  // This comes before the token check, so a valid token does not get past a locked PIN.
  if (isLocked(record)) throw pinLocked(record.locked_until, messages.locked);

  // The check includes the stored `auth_version`, so a token from an earlier version fails. That
  // is no error yet: a PIN in the same request can still authorize the tip.
  if (token && (await verifyWalletAuthToken(token, userId, record.auth_version, secret)).valid) {
    await call.db.touchWalletPinAuthorization(userId);
    return asText(token);
  }
  // A rejected token gives 401, so the client can ask for the PIN again. A request with neither
  // token nor PIN gives 400 below.
  if (!pin && token) throw new HttpError(401, 'PIN_REQUIRED', 'Session authorization expired or invalid. Please re-enter your Wallet PIN.');
  if (!pin) throw new HttpError(400, 'PIN_REQUIRED', 'Wallet PIN is required to authorize tip transfer.');
  // A wrong PIN throws here. The returned version goes into the new token, which ties it to the
  // current PIN state.
  const authVersion = await requirePin(call.db, userId, pin, messages);
  await call.db.touchWalletPinAuthorization(userId);
  return (await createWalletAuthToken(userId, authVersion, secret)).token;
}

/** The comment must be published and written by the recipient, who needs an active, paid Comment Creator plan. */
async function requireTippableComment(db: KelumiDatabase, commentId: string, creatorId: string): Promise<void> {
  // The table name becomes part of the SQL text, so its type admits just these two literals. The
  // id stays a bound parameter.
  const find = (table: 'post_comments' | 'blog_comments') =>
    db.first<{ author_id: string }>(`SELECT author_id FROM ${table} WHERE id = ? AND status = 'published'`, commentId);
  const comment = (await find('post_comments')) ?? (commentId.startsWith('blogc_') ? await find('blog_comments') : null);
  // A comment that was not found has no author, so it fails this comparison too.
  if (comment?.author_id !== creatorId)
    throw new HttpError(400, 'COMMENT_TIP_TARGET_INVALID', 'This comment is no longer available for tipping.');

  if (!(await hasPlan(db, creatorId, 'commentTips')))
    throw new HttpError(403, 'COMMENT_TIP_NOT_ELIGIBLE', 'This commenter does not currently have an active Comment Creator subscription.');
}

/** Reads a client-chosen reference. It is stored in the ledger permanently, so its length is limited. */
function readReference(value: unknown): string | undefined {
  const reference = asText(value);
  if (reference.length > REFERENCE_LENGTH) throw new HttpError(400, 'INVALID_REFERENCE', 'Invalid tip reference.');
  // An empty reference becomes undefined, so that `??` in `sendTip` moves on to the next source.
  // 255 characters are accepted, 256 are not.
  return reference || undefined;
}

type Sender = Pick<UserRow, 'username' | 'display_name'>;

async function notifyCreator(
  db: KelumiDatabase,
  sender: Sender | null,
  tip: { from: string; to: string; kobo: number; reference: string; commentId: string },
) {
  // Replaying a tip from before a block must not bring back a notification that the creator has cleared.
  if (await db.isBlockedEitherDirection(tip.from, tip.to)) return;
  const name = firstCharacters(sender?.display_name || sender?.username || 'Someone', NAME_LENGTH);
  // A replay returns the reference of the first transfer and therefore builds the same
  // notification id again, not a second one.
  await notify(db.db, {
    id: `notif_tip_${tip.reference}`,
    recipientId: tip.to,
    actorId: tip.from,
    type: 'tip',
    text: `${name} sent you a ₦${nairaFormat.format(tip.kobo / 100)} tip${tip.commentId ? ' on your comment' : ''}.`,
    targetType: tip.commentId ? 'comment' : 'profile',
    targetId: tip.commentId || tip.to,
  });
}

export async function sendTip(call: MemberCall): Promise<Response> {
  const { db, request } = call;
  const viewer = call.userId;
  const body = await readFields(request, { strict: true });
  // Authorization precedes the field checks, so mistakes in the amount or creator are reported
  // only to an authorized caller. The header takes precedence over the body.
  const walletAuthToken = await authorizeTip(call, viewer, request.headers.get('X-Wallet-Auth') || body.walletAuthToken, body.pin);

  // 1500.5 naira become 150,050 kobo, and 0.004 becomes 0. Text such as `abc` becomes NaN, which
  // the negated comparison below rejects along with zero and negative amounts.
  const amountKobo = Math.round(Number(asText(body.amountNaira)) * 100);
  if (!(amountKobo > 0)) throw new HttpError(400, 'INVALID_AMOUNT', 'Tip amount must be greater than zero.');
  const creatorId = asText(body.creatorId);
  if (!creatorId) throw new HttpError(400, 'MISSING_CREATOR', 'Target creatorId is required.');
  const commentId = asText(body.commentId).trim();
  if (commentId) await requireTippableComment(db, commentId, creatorId);

  const clientReference = readReference(body.clientReference);
  // The header wins over the body's reference, but both must pass the length check.
  const ownKey = readReference(request.headers.get('Idempotency-Key')) ?? clientReference;
  const platformFeeKobo = tipFeeKobo(amountKobo);
  // The net amount is a difference and is not rounded separately, so net and fee add up to the
  // gross: 135,045 and 15,005 make 150,050.
  const netAmountKobo = amountKobo - platformFeeKobo;
  const sender = await db.first<Sender>('SELECT username, display_name FROM users WHERE id = ?', viewer);
  const note = typeof body.narration === 'string' ? firstCharacters(body.narration.trim(), NARRATION_LENGTH) : '';
  // The reference is new for every request, so repeats are recognized by the key alone. Without a
  // key from the client, the random one makes every request a tip of its own, including a retry.
  const transfer = await db.transferInternal({
    sourceUserId: viewer,
    destinationUserId: creatorId,
    amountKobo,
    platformFeeKobo,
    type: 'tip',
    reference: timedId('tip', 6),
    idempotencyKey: ownKey ?? `tip_${viewer}_${Date.now()}_${crypto.randomUUID()}`,
    narration: note || (sender ? `Tip from @${sender.username}` : 'Tip'),
    metadata: { clientReference, commissionRate: TIP_FEE_PERCENT / 100, platformFeeKobo, netAmountKobo },
  });
  // On a replay this is the reference of the earlier transfer, not the one generated above.
  const { reference } = transfer;
  if (!transfer.success || !reference) throw new HttpError(400, 'TRANSFER_FAILED', transfer.error || 'Failed to process tip transfer.');

  // The transfer is committed: nothing below may fail the response.
  let newAvailableNaira: number | undefined;
  // Each task handles its own failure, so one cannot reject the others. The event value is one per
  // 100 naira, kept between 0.1 and 10: 50 naira give 0.5.
  await Promise.all([
    afterCommit('Behaviour event of a tip', () =>
      recordBehaviorEvent(db.db, {
        userId: viewer,
        eventType: 'tip',
        creatorId,
        entityId: creatorId,
        value: Math.min(10, Math.max(0.1, amountKobo / 10_000)),
        metadata: { source: 'wallet_tip' },
      }),
    ),
    notifyCreator(db, sender, { from: viewer, to: creatorId, kobo: amountKobo, reference, commentId }).catch((error) =>
      console.warn('Could not create tip notification:', error),
    ),
    afterCommit('Balance read of a tip', async () => {
      // If this read fails, the variable stays undefined and the field is missing from the JSON
      // response.
      newAvailableNaira = ((await db.getWallet(viewer))?.balance_kobo ?? 0) / 100;
    }),
  ]);
  return successResponse({
    transferred: true,
    reference,
    grossAmountNaira: amountKobo / 100,
    netCreatorNaira: netAmountKobo / 100,
    platformCommissionNaira: platformFeeKobo / 100,
    commissionRatePercent: TIP_FEE_PERCENT,
    amountNaira: amountKobo / 100,
    newAvailableNaira,
    walletAuthToken,
  } satisfies TipResult);
}

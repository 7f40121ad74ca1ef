/*
 * Lets members follow and unfollow others, and reads follower lists and counts. Actions resolve
 * their target through findOther, which rejects the caller's own account, while the reads also
 * work without an identifier and then describe the caller. A new follow has two side effects, a
 * referral update and a notification, and neither can make the request fail once the follow is
 * stored.
 */
import { campaignOpenSql } from '../../../server/campaignWindow.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { wholeNumber } from '../../../server/values.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { findOther, findTarget } from './target.ts';

/** A referred user's first follow qualifies their pending referral. */
async function qualifyReferrals(db: KelumiDatabase, userId: string): Promise<void> {
  // Only pending rows match, so later follows leave a qualified referral alone. The follow must
  // already be stored when this runs, because the statement looks for it in the follows table.
  await db.change(
    `UPDATE growth_attributions SET status = 'qualified' WHERE referred_user_id = ?1 AND status = 'pending'
       AND EXISTS (SELECT 1 FROM follows WHERE follower_id = ?1 AND following_id <> ?1)
       AND EXISTS (SELECT 1 FROM growth_participants p
         WHERE p.id = growth_attributions.participant_id AND p.participant_type IN ('supporter', 'growth_partner'))
       AND EXISTS (SELECT 1 FROM growth_campaigns c WHERE c.id = growth_attributions.campaign_id AND ${campaignOpenSql('c', '?2')})`,
    userId,
    Date.now(),
  );
}

export async function follow(call: MemberCall): Promise<Response> {
  const { db, userId } = call;
  const targetId = await findOther(call, 'You cannot follow yourself.');
  const { created } = await db.followUser(userId, targetId);
  // created is false both for an existing follow and for a refused one; the block check tells them
  // apart. Repeating a follow thus succeeds with created set to false.
  if (!created && (await db.isBlockedEitherDirection(userId, targetId)))
    throw new HttpError(403, 'RELATIONSHIP_RESTRICTED', 'You cannot follow this account.');
  // Deployments without the referral programme do not have its tables.
  if (created) await qualifyReferrals(db, userId).catch(() => {});
  await db.createFollowNotification(targetId, userId).catch((error) => console.error('[SOCIAL] Follow notification failed:', error));
  return successResponse({ following: true, created });
}

export async function unfollow(call: MemberCall): Promise<Response> {
  await call.db.unfollowUser(call.userId, await findOther(call, 'Invalid follow target.'));
  return successResponse({ following: false });
}

/** Builds the handler for a follower or following list: of the user in the URL, or else of the caller. */
export function listFollows(kind: 'getFollowers' | 'getFollowing', defaultLimit: number) {
  return async (call: MemberCall): Promise<Response> => {
    const { url, db, userId, params, origin } = call;
    const id = params.identifier === undefined ? userId : (await findTarget(call)).id;
    const limit = wholeNumber(url.searchParams.get('limit'), defaultLimit, 1, 100);
    const offset = wholeNumber(url.searchParams.get('offset'), 0, 0);
    // kind is the name of the database method, so one handler body serves both lists.
    const rows = await db[kind](id, limit, offset);
    return successResponse(rows.map((row) => ({ ...row, avatar_url: getFeedAvatarUrl(row.avatar_url, row.id, origin) || null })));
  };
}

export async function countFollows(call: MemberCall): Promise<Response> {
  const id = call.params.identifier === undefined ? call.userId : (await findTarget(call)).id;
  return successResponse(await call.db.getRelationshipCounts(id));
}

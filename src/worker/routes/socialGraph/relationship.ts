/*
 * Shows how the caller and another user relate, and sets or clears blocks and mutes. Setting one
 * looks the target up by handle or id and refuses the caller's own account. Clearing one passes
 * the userId from the URL straight to the database, with no lookup.
 */
import type { RelationshipStatus } from '../../../shared/wire/social.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { successResponse } from '../../utils.ts';
import { findOther, findTarget } from './target.ts';

export async function showRelationship(call: MemberCall): Promise<Response> {
  const { db, userId } = call;
  const { id } = await findTarget(call);
  // Following is read in both directions, but blocked and muted cover only what the caller has
  // done; a block by the other user does not show here.
  const [following, followsYou, blocked, muted] = await Promise.all([
    db.isFollowing(userId, id),
    db.isFollowing(id, userId),
    db.isBlocked(userId, id),
    db.isMuted(userId, id),
  ]);
  return successResponse({ following, followsYou, blocked, muted } satisfies RelationshipStatus);
}

export async function block(call: MemberCall): Promise<Response> {
  await call.db.blockUser(call.userId, await findOther(call, 'You cannot block yourself.'));
  return successResponse({ blocked: true });
}

export async function unblock({ db, userId, params }: MemberCall): Promise<Response> {
  await db.unblockUser(userId, params.userId ?? '');
  return successResponse({ blocked: false });
}

export async function mute(call: MemberCall): Promise<Response> {
  await call.db.muteUser(call.userId, await findOther(call, 'You cannot mute yourself.'));
  return successResponse({ muted: true });
}

export async function unmute({ db, userId, params }: MemberCall): Promise<Response> {
  await db.unmuteUser(userId, params.userId ?? '');
  return successResponse({ muted: false });
}

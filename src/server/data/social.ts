import type { FollowListEntry, RelationshipCounts } from '../../shared/wire/social.ts';
import { timedId } from '../ids.ts';
import { notify } from '../notify.ts';
import { avatarSql } from './avatar.ts';
import { badgeSql } from './badge.ts';
import { Connection } from './connection.ts';

/** Ties between two people: who has them, to whom. */
const TIES = {
  follows: ['follower_id', 'following_id'],
  user_blocks: ['blocker_id', 'blocked_id'],
  user_mutes: ['muter_id', 'muted_id'],
  recommendation_dismissals: ['user_id', 'target_user_id'],
} as const;
type Tie = keyof typeof TIES;

/** Follows, blocks, mutes and dismissed suggestions. */
export class SocialData extends Connection {
  isFollowing(followerId: string, followingId: string): Promise<boolean> {
    return this.isTied('follows', followerId, followingId);
  }

  /** Whether the one blocked the other, not the other way round. */
  isBlocked(blockerId: string, blockedId: string): Promise<boolean> {
    return this.isTied('user_blocks', blockerId, blockedId);
  }

  async isBlockedEitherDirection(userA: string, userB: string): Promise<boolean> {
    if (!userA || !userB) return false;
    const sql = 'SELECT 1 FROM user_blocks WHERE (blocker_id = ?1 AND blocked_id = ?2) OR (blocker_id = ?2 AND blocked_id = ?1)';
    return (await this.first(sql, userA, userB)) !== null;
  }

  isMuted(muterId: string, mutedId: string): Promise<boolean> {
    return this.isTied('user_mutes', muterId, mutedId);
  }

  /** Adds the follow unless it is there or one of the two has blocked the other. */
  async followUser(followerId: string, followingId: string): Promise<{ created: boolean }> {
    if (followerId === followingId) throw new Error('Cannot follow yourself.');
    const created = await this.changeOne(
      `INSERT INTO follows (follower_id, following_id, created_at) SELECT ?1, ?2, ?3
       WHERE NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ?1 AND blocked_id = ?2)
         AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ?2 AND blocked_id = ?1)
       ON CONFLICT DO NOTHING`,
      followerId,
      followingId,
      Date.now(),
    );
    return { created };
  }

  unfollowUser(followerId: string, followingId: string): Promise<void> {
    return this.untie('follows', followerId, followingId);
  }

  /** Blocks, and ends the follows between the two. */
  async blockUser(blockerId: string, blockedId: string): Promise<void> {
    if (blockerId === blockedId) throw new Error('Cannot block yourself.');
    await this.db.batch([
      this.db
        .prepare('INSERT INTO user_blocks (blocker_id, blocked_id, created_at) VALUES (?, ?, ?) ON CONFLICT DO NOTHING')
        .bind(blockerId, blockedId, Date.now()),
      this.db
        .prepare('DELETE FROM follows WHERE (follower_id = ?1 AND following_id = ?2) OR (follower_id = ?2 AND following_id = ?1)')
        .bind(blockerId, blockedId),
    ]);
  }

  unblockUser(blockerId: string, blockedId: string): Promise<void> {
    return this.untie('user_blocks', blockerId, blockedId);
  }

  async muteUser(muterId: string, mutedId: string): Promise<void> {
    if (muterId === mutedId) throw new Error('Cannot mute yourself.');
    await this.tie('user_mutes', muterId, mutedId);
  }

  unmuteUser(muterId: string, mutedId: string): Promise<void> {
    return this.untie('user_mutes', muterId, mutedId);
  }

  /** Keeps a person out of the suggestions for good. */
  async dismissRecommendation(userId: string, targetUserId: string): Promise<void> {
    if (userId !== targetUserId) await this.tie('recommendation_dismissals', userId, targetUserId);
  }

  /** Those who follow the user, latest first. */
  getFollowers(userId: string, limit = 50, offset = 0): Promise<FollowListEntry[]> {
    return this.listFollows('following_id', 'follower_id', userId, limit, offset);
  }

  /** Those whom the user follows, latest first. */
  getFollowing(userId: string, limit = 50, offset = 0): Promise<FollowListEntry[]> {
    return this.listFollows('follower_id', 'following_id', userId, limit, offset);
  }

  async getRelationshipCounts(userId: string): Promise<RelationshipCounts> {
    const count = async (column: string) =>
      Number((await this.first(`SELECT COUNT(*) AS n FROM follows WHERE ${column} = ?`, userId))?.n ?? 0);
    const [followers, following] = await Promise.all([count('following_id'), count('follower_id')]);
    return { followers, following };
  }

  /** Tells a person of a new follower, once for each follow: whoever comes back after leaving is told of again. */
  async createFollowNotification(recipientId: string, actorId: string): Promise<void> {
    if (recipientId === actorId) return;
    await notify(
      this.db,
      {
        id: timedId('notif_follow', 7),
        recipientId,
        actorId,
        type: 'follow',
        text: 'started following you',
        targetType: 'profile',
        targetId: actorId,
      },
      {
        onlyIf: `EXISTS (SELECT 1 FROM follows f WHERE f.follower_id = ? AND f.following_id = ? AND NOT EXISTS (
          SELECT 1 FROM notifications n WHERE n.recipient_id = f.following_id AND n.created_at >= f.created_at
            AND n.actor_id = f.follower_id AND n.type = 'follow'))`,
        values: [actorId, recipientId],
      },
    );
  }

  private async isTied(tie: Tie, from: string, to: string): Promise<boolean> {
    if (!from || !to) return false;
    const [owner, target] = TIES[tie];
    return (await this.first(`SELECT 1 FROM ${tie} WHERE ${owner} = ? AND ${target} = ?`, from, to)) !== null;
  }

  private async tie(tie: Tie, from: string, to: string): Promise<void> {
    const sql = `INSERT INTO ${tie} (${TIES[tie].join(', ')}, created_at) VALUES (?, ?, ?) ON CONFLICT DO NOTHING`;
    await this.change(sql, from, to, Date.now());
  }

  private async untie(tie: Tie, from: string, to: string): Promise<void> {
    const [owner, target] = TIES[tie];
    await this.change(`DELETE FROM ${tie} WHERE ${owner} = ? AND ${target} = ?`, from, to);
  }

  private listFollows(
    own: 'follower_id' | 'following_id',
    other: 'follower_id' | 'following_id',
    userId: string,
    limit: number,
    offset: number,
  ): Promise<FollowListEntry[]> {
    return this.list(
      `SELECT u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.bio, ${badgeSql('u')} AS is_verified, f.created_at
       FROM (SELECT ${other} AS id, created_at FROM follows WHERE ${own} = ? ORDER BY created_at DESC, ${other} LIMIT ? OFFSET ?) f
       CROSS JOIN users u ON u.id = f.id ORDER BY f.created_at DESC, f.id`,
      userId,
      limit,
      offset,
    );
  }
}

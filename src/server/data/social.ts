/*
 * Reads and writes the directed relations between two users: follows, blocks, mutes and dismissed
 * suggestions. RELATIONS names the owner and target column of each table, from which the private
 * helpers build the plain statements. Follows and blocks depend on each other: followUser inserts
 * nothing while a block exists in either direction, and blockUser deletes the follows of the pair,
 * so both rules must stay to keep blocked users from following each other. Follower counts are not
 * counted here but read from user_stats. createFollowNotification has to run after followUser,
 * since it looks for the stored follow.
 */
import { plainHandle } from '../../shared/handle.ts';
import type { FollowListEntry, RelationshipCounts } from '../../shared/wire/social.ts';
import { timedId } from '../ids.ts';
import { notify } from '../notify.ts';
import { avatarSql } from './avatar.ts';
import { badgeSql } from './badge.ts';
import { notBlockedSql } from './blocks.ts';
import { Connection } from './connection.ts';
import type { UserRow } from './users.ts';

/** The relationship tables, with their owner and target columns. */
const RELATIONS = {
  follows: ['follower_id', 'following_id'],
  user_blocks: ['blocker_id', 'blocked_id'],
  user_mutes: ['muter_id', 'muted_id'],
  recommendation_dismissals: ['user_id', 'target_user_id'],
} as const;
/**
 * Table and column names are put into the SQL as text, so they must come from this fixed set and
 * never from a request.
 */
type Relation = keyof typeof RELATIONS;

/** Follows, blocks, mutes and dismissed suggestions. */
export class SocialData extends Connection {
  /** Resolves a user named in a URL. Never by e-mail address or phone number: that would reveal whose they are. */
  async findUserByHandleOrId(identifier: string): Promise<UserRow | null> {
    const text = identifier.trim();
    // A username match wins over an id match, so an id that equals someone's username resolves to
    // the user with that username. The id is compared as typed, apart from outer spaces.
    return (
      (await this.first<UserRow>('SELECT * FROM users WHERE LOWER(username) = ?', plainHandle(text))) ??
      this.first<UserRow>('SELECT * FROM users WHERE id = ?', text)
    );
  }

  isFollowing(followerId: string, followingId: string): Promise<boolean> {
    return this.hasRelation('follows', followerId, followingId);
  }

  /** Checks one direction only. */
  isBlocked(blockerId: string, blockedId: string): Promise<boolean> {
    return this.hasRelation('user_blocks', blockerId, blockedId);
  }

  /**
   * The numbered parameters let one query test both directions with two bound values. An empty id,
   * such as that of a visitor who is not signed in, counts as not blocked.
   */
  async isBlockedEitherDirection(userA: string, userB: string): Promise<boolean> {
    if (!userA || !userB) return false;
    const sql = 'SELECT 1 FROM user_blocks WHERE (blocker_id = ?1 AND blocked_id = ?2) OR (blocker_id = ?2 AND blocked_id = ?1)';
    return (await this.first(sql, userA, userB)) !== null;
  }

  isMuted(muterId: string, mutedId: string): Promise<boolean> {
    return this.hasRelation('user_mutes', muterId, mutedId);
  }

  /** Inserts the follow unless it exists or either user has blocked the other. */
  async followUser(followerId: string, followingId: string): Promise<{ created: boolean }> {
    if (followerId === followingId) throw new Error('Cannot follow yourself.');
    // RETURNING, because `meta.changes` also counts the rows that the triggers on `follows` write.
    const inserted = await this.first(
      `INSERT INTO follows (follower_id, following_id, created_at) SELECT ?1, ?2, ?3
       WHERE ${notBlockedSql('?1', '?2')}
       ON CONFLICT DO NOTHING RETURNING 1`,
      followerId,
      followingId,
      Date.now(),
    );
    // False covers both an existing follow and a block, so the caller cannot tell them apart from
    // this result.
    return { created: inserted !== null };
  }

  unfollowUser(followerId: string, followingId: string): Promise<void> {
    return this.removeRelation('follows', followerId, followingId);
  }

  /** Also removes the follows between the two users, in the same transaction. */
  async blockUser(blockerId: string, blockedId: string): Promise<void> {
    if (blockerId === blockedId) throw new Error('Cannot block yourself.');
    // The follows are deleted even if the block already existed, so calling this again is
    // harmless. With two separate writes, a failure between them could leave a block with the
    // follows still in place.
    await this.db.batch([
      this.db
        .prepare('INSERT INTO user_blocks (blocker_id, blocked_id, created_at) VALUES (?, ?, ?) ON CONFLICT DO NOTHING')
        .bind(blockerId, blockedId, Date.now()),
      this.db
        .prepare('DELETE FROM follows WHERE (follower_id = ?1 AND following_id = ?2) OR (follower_id = ?2 AND following_id = ?1)')
        .bind(blockerId, blockedId),
    ]);
  }

  /**
   * The follows that blockUser removed do not come back.
   */
  unblockUser(blockerId: string, blockedId: string): Promise<void> {
    return this.removeRelation('user_blocks', blockerId, blockedId);
  }

  /**
   * Leaves any follow between the two users in place.
   */
  async muteUser(muterId: string, mutedId: string): Promise<void> {
    if (muterId === mutedId) throw new Error('Cannot mute yourself.');
    await this.addRelation('user_mutes', muterId, mutedId);
  }

  unmuteUser(muterId: string, mutedId: string): Promise<void> {
    return this.removeRelation('user_mutes', muterId, mutedId);
  }

  /** Permanently hides the target from the user's suggestions. */
  async dismissRecommendation(userId: string, targetUserId: string): Promise<void> {
    // Dismissing oneself is silently ignored, whereas following, blocking or muting oneself
    // throws.
    if (userId !== targetUserId) await this.addRelation('recommendation_dismissals', userId, targetUserId);
  }

  /** Newest follow first. */
  getFollowers(userId: string, limit = 50, offset = 0): Promise<FollowListEntry[]> {
    // The user is the followed side here, so the other column holds the followers. getFollowing
    // swaps the two columns.
    return this.listFollows('following_id', 'follower_id', userId, limit, offset);
  }

  /** Newest follow first. */
  getFollowing(userId: string, limit = 50, offset = 0): Promise<FollowListEntry[]> {
    return this.listFollows('follower_id', 'following_id', userId, limit, offset);
  }

  async getRelationshipCounts(userId: string): Promise<RelationshipCounts> {
    const sql = 'SELECT follower_count AS followers, following_count AS following FROM user_stats WHERE user_id = ?';
    // The zeros remain when the user has no stats row, because spreading null adds nothing.
    return { followers: 0, following: 0, ...(await this.first<RelationshipCounts>(sql, userId)) };
  }

  /** Notifies once per follow. Unfollowing and following again counts as a new follow. */
  async createFollowNotification(recipientId: string, actorId: string): Promise<void> {
    if (recipientId === actorId) return;
    // The condition requires that the follow still exists and that no follow notification from
    // this actor is as new as it. For a follow at time 100 with a notification at 105, a second
    // call adds none. After an unfollow and a new follow at 200, the one at 105 is older than the
    // follow, so another is due.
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

  /**
   * Answers false for an empty id without a query.
   */
  private async hasRelation(table: Relation, from: string, to: string): Promise<boolean> {
    if (!from || !to) return false;
    const [owner, target] = RELATIONS[table];
    return (await this.first(`SELECT 1 FROM ${table} WHERE ${owner} = ? AND ${target} = ?`, from, to)) !== null;
  }

  private async addRelation(table: Relation, from: string, to: string): Promise<void> {
    // An existing row keeps its original created_at, so repeating the action changes nothing.
    const sql = `INSERT INTO ${table} (${RELATIONS[table].join(', ')}, created_at) VALUES (?, ?, ?) ON CONFLICT DO NOTHING`;
    await this.change(sql, from, to, Date.now());
  }

  /**
   * Removing a relation that does not exist is not an error.
   */
  private async removeRelation(table: Relation, from: string, to: string): Promise<void> {
    const [owner, target] = RELATIONS[table];
    await this.change(`DELETE FROM ${table} WHERE ${owner} = ? AND ${target} = ?`, from, to);
  }

  private listFollows(
    own: 'follower_id' | 'following_id',
    other: 'follower_id' | 'following_id',
    userId: string,
    limit: number,
    offset: number,
  ): Promise<FollowListEntry[]> {
    // The inner query cuts out the page before the join, so avatars and badges are worked out for
    // its rows only: limit 50 with offset 50 reads the 51st to 100th follow. Ties in created_at
    // are broken by id, which keeps the order stable between pages. The outer ORDER BY is needed
    // because SQL does not promise to keep a subquery's order through a join.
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

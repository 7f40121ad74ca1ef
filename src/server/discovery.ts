import type { DatabaseBinding } from './bindings.ts';
import { avatarSql } from './data/avatar.ts';
import { badgeSql } from './data/badge.ts';
import { asText } from './values.ts';

export interface DiscoveryCandidate {
  id: string;
  username: string;
  display_name: string;
  avatar_url: string | null;
  profile_updated_at: number;
  bio: string | null;
  location: string | null;
  /** 1 with the active creator badge, else 0. */
  is_verified: number;
  banner_url: string | null;
  video_avatar_url: string | null;
  header_video_url: string | null;
  audio_intro_url: string | null;
  audio_intro_duration: number | null;
  theme_preset: string | null;
  button_style: string | null;
  category: string | null;
  subscription_tier: string | null;
  website: string | null;
  interests: string | null;
  future_direction: string | null;
  creator_interests: string | null;
  /** Followers of the candidate whom the viewer follows. */
  mutual_count: number;
  follower_count: number;
  interest_match_count: number;
  discovery_score: number;
}

type PoolRow = Omit<DiscoveryCandidate, 'interest_match_count' | 'discovery_score'>;

const INTEREST_COLUMNS = ['interests', 'future_direction', 'creator_interests'] as const;

const POOL_SIZE = 500;

/** Whom the viewer `?1` has had to do with: read once, since each of many candidates is looked up in it. */
const KNOWN = `SELECT ?1 UNION ALL SELECT following_id FROM follows WHERE follower_id = ?1
  UNION ALL SELECT blocked_id FROM user_blocks WHERE blocker_id = ?1 UNION ALL SELECT blocker_id FROM user_blocks WHERE blocked_id = ?1
  UNION ALL SELECT muted_id FROM user_mutes WHERE muter_id = ?1 UNION ALL SELECT muter_id FROM user_mutes WHERE muted_id = ?1
  UNION ALL SELECT target_user_id FROM recommendation_dismissals WHERE user_id = ?1`;

/** The candidates whom the condition leaves, ordered; badge and common friends are read for the pool alone. */
const poolSql = (
  followerCount: string,
  condition: string,
  order: string,
) => `SELECT u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url,
    u.updated_at AS profile_updated_at, u.bio, u.location, ${badgeSql('u')} AS is_verified, u.banner_url, u.video_avatar_url,
    u.header_video_url, u.audio_intro_url, u.audio_intro_duration, u.theme_preset, u.button_style, u.category, u.subscription_tier,
    u.website, u.interests, u.future_direction, u.creator_interests,
    (SELECT COUNT(*) FROM follows f CROSS JOIN follows mine ON mine.follower_id = ?1 AND mine.following_id = f.follower_id
      WHERE f.following_id = u.id) AS mutual_count, pool.follower_count
  FROM (SELECT c.id, c.created_at, ${followerCount} AS follower_count FROM users c
    WHERE c.status = 'active' AND c.is_discoverable = 1 AND c.id NOT IN (${KNOWN}) AND ${condition}
    ORDER BY ${order} c.created_at DESC, c.id LIMIT ${POOL_SIZE}) pool
  CROSS JOIN users u ON u.id = pool.id
  ORDER BY pool.follower_count, pool.created_at DESC, pool.id`;

const UNFOLLOWED = poolSql('0', 'NOT EXISTS (SELECT 1 FROM follows WHERE following_id = c.id)', '');
const EVERYBODY = poolSql('(SELECT COUNT(*) FROM follows WHERE following_id = c.id)', 'TRUE', 'follower_count,');

/**
 * The least followed people come first, so that new ones are found at all. Counting everybody's followers takes long, and
 * is not needed where those without any fill the pool.
 */
async function readPool(db: DatabaseBinding, userId: string): Promise<PoolRow[]> {
  const unfollowed = await db.prepare(UNFOLLOWED).bind(userId).all<PoolRow>();
  if (unfollowed.results.length === POOL_SIZE) return unfollowed.results;
  return (await db.prepare(EVERYBODY).bind(userId).all<PoolRow>()).results;
}

/** The names in a stored interest value: a JSON list, or plain names between commas. */
export function parseInterestValues(value: unknown): string[] {
  let names = value;
  if (typeof value === 'string') {
    try {
      names = JSON.parse(value);
    } catch {
      names = value.split(',');
    }
  }
  return Array.isArray(names) ? names.map((name) => asText(name).trim().toLowerCase()).filter(Boolean) : [];
}

/** How many of the viewer's interests a candidate's stored value holds, at most 5. */
export function buildInterestScore(viewerInterests: string[], value: unknown): number {
  const names = new Set(parseInterestValues(value));
  return Math.min(viewerInterests.filter((name) => names.has(name)).length, 5);
}

/** People whom the viewer may want to follow, best first. */
export async function getPeopleYouMayLove(db: DatabaseBinding, userId: string, limit = 12): Promise<DiscoveryCandidate[]> {
  const [viewer, pool] = await Promise.all([
    db
      .prepare(`SELECT ${INTEREST_COLUMNS.join(', ')} FROM users WHERE id = ?`)
      .bind(userId)
      .first(),
    readPool(db, userId),
  ]);
  const viewerInterests = INTEREST_COLUMNS.flatMap((column) => parseInterestValues(viewer?.[column]));
  return pool
    .map((row) => {
      const matches = INTEREST_COLUMNS.reduce((sum, column) => sum + buildInterestScore(viewerInterests, row[column]), 0);
      const score = 30 * matches + 12 * Math.min(row.mutual_count, 5) + 2 * row.is_verified + 1.5 * Math.log2(row.follower_count + 1);
      return { ...row, interest_match_count: matches, discovery_score: score };
    })
    .sort((a, b) => b.discovery_score - a.discovery_score || a.display_name.localeCompare(b.display_name))
    .slice(0, Math.min(Math.max(limit, 1), 30));
}

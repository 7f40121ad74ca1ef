import type { DatabaseBinding } from './bindings.ts';
import { avatarSql } from './data/avatar.ts';
import { badgeSql } from './data/badge.ts';
import { notBlockedSql } from './data/blocks.ts';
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

const INTEREST_COLUMNS = ['interests', 'future_direction', 'creator_interests'] as const;

type PoolRow = Pick<
  DiscoveryCandidate,
  'id' | 'display_name' | 'is_verified' | 'mutual_count' | 'follower_count' | (typeof INTEREST_COLUMNS)[number]
>;
type ProfileRow = Omit<DiscoveryCandidate, 'mutual_count' | 'follower_count' | 'interest_match_count' | 'discovery_score'>;

const POOL_SIZE = 500;

/** Users whom the viewer `?1` follows and who follow the candidate, counted from the shorter of the two lists. */
const MUTUAL_COUNT = `CASE WHEN s.follower_count <= (SELECT following_count FROM user_stats WHERE user_id = ?1)
  THEN (SELECT COUNT(*) FROM follows theirs CROSS JOIN follows mine ON mine.follower_id = ?1 AND mine.following_id = theirs.follower_id
    WHERE theirs.following_id = u.id)
  ELSE (SELECT COUNT(*) FROM follows mine CROSS JOIN follows theirs ON theirs.follower_id = mine.following_id AND theirs.following_id = u.id
    WHERE mine.follower_id = ?1) END`;

/** The least followed users come first, so that newcomers get discovered. Reads only the columns that scoring needs. */
const POOL_SQL = `SELECT u.id, u.display_name, ${INTEREST_COLUMNS.join(', ')}, ${badgeSql('u')} AS is_verified,
    ${MUTUAL_COUNT} AS mutual_count, s.follower_count
  FROM user_stats s CROSS JOIN users u ON u.id = s.user_id
  WHERE s.is_suggestible = 1 AND s.user_id <> ?1
    AND NOT EXISTS (SELECT 1 FROM follows WHERE follower_id = ?1 AND following_id = s.user_id)
    AND ${notBlockedSql('?1', 's.user_id')}
    AND NOT EXISTS (SELECT 1 FROM user_mutes WHERE muter_id = ?1 AND muted_id = s.user_id)
    AND NOT EXISTS (SELECT 1 FROM user_mutes WHERE muter_id = s.user_id AND muted_id = ?1)
    AND NOT EXISTS (SELECT 1 FROM recommendation_dismissals WHERE user_id = ?1 AND target_user_id = s.user_id)
  ORDER BY s.follower_count, s.joined_at DESC, s.user_id LIMIT ${POOL_SIZE}`;

/** Profile media can be megabytes per user, so it is read only for the users who are returned. */
const PROFILES_SQL = `SELECT u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url,
    u.updated_at AS profile_updated_at, u.bio, u.location, ${badgeSql('u')} AS is_verified, u.banner_url, u.video_avatar_url,
    u.header_video_url, u.audio_intro_url, u.audio_intro_duration, u.theme_preset, u.button_style, u.category, u.subscription_tier,
    u.website, u.interests, u.future_direction, u.creator_interests
  FROM json_each(?) j CROSS JOIN users u ON u.id = j.value`;

/** Parses stored interests, which are a JSON array or comma-separated names, into lower-case names. */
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

/** How many of the viewer's interests appear in a candidate's stored interests, at most 5. */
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
    db.prepare(POOL_SQL).bind(userId).all<PoolRow>(),
  ]);
  const viewerInterests = INTEREST_COLUMNS.flatMap((column) => parseInterestValues(viewer?.[column]));
  const best = pool.results
    .map((row) => {
      const matches = INTEREST_COLUMNS.reduce((sum, column) => sum + buildInterestScore(viewerInterests, row[column]), 0);
      const score = 30 * matches + 12 * Math.min(row.mutual_count, 5) + 2 * row.is_verified + 1.5 * Math.log2(row.follower_count + 1);
      return { row, matches, score };
    })
    .sort((a, b) => b.score - a.score || a.row.display_name.localeCompare(b.row.display_name))
    .slice(0, Math.min(Math.max(limit, 1), 30));

  const ids = JSON.stringify(best.map(({ row }) => row.id));
  const { results: profiles } = await db.prepare(PROFILES_SQL).bind(ids).all<ProfileRow>();
  return best.flatMap(({ row: { id, mutual_count, follower_count }, matches, score }) => {
    const profile = profiles.find((candidate) => candidate.id === id);
    return profile ? { ...profile, mutual_count, follower_count, interest_match_count: matches, discovery_score: score } : [];
  });
}

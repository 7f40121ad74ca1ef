import type { Connection } from './connection.ts';

const BADGE_ROW = `product_type = 'creator_tools' AND status = 'active' AND COALESCE(is_test, 0) = 0
  AND plan_id IN ('creator_badge', 'creator_pro', 'creator_elite')`;

/** A SQL expression that is 1 if the aliased user has an active creator badge, else 0. */
export function badgeSql(userAlias: string): string {
  return `CASE WHEN EXISTS (SELECT 1 FROM kelumi_product_subscriptions WHERE user_id = ${userAlias}.id AND ${BADGE_ROW}
    AND COALESCE(starts_at, 0) <= unixepoch() * 1000 AND expires_at > unixepoch() * 1000) THEN 1 ELSE 0 END`;
}

export async function hasActiveCreatorBadge(db: Connection, userId: string): Promise<boolean> {
  const now = Date.now();
  const sql = `SELECT 1 FROM kelumi_product_subscriptions WHERE user_id = ? AND ${BADGE_ROW} AND COALESCE(starts_at, 0) <= ? AND expires_at > ? LIMIT 1`;
  return (await db.first(sql, userId, now, now)) !== null;
}

/** No block in either direction between two users, given as SQL expressions. */
export const notBlockedSql = (userA: string, userB: string): string =>
  `NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ${userA} AND blocked_id = ${userB})
  AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ${userB} AND blocked_id = ${userA})`;

/**
 * SQL condition: the growth campaign under this alias takes part now. An absent or zero bound is open, set bounds
 * belong to the window. `now` is the placeholder of the current time in epoch milliseconds ("?2").
 */
export function campaignOpenSql(alias: string, now: string): string {
  return `(${alias}.status = 'active' AND COALESCE(${alias}.starts_at, 0) <= ${now}
    AND (COALESCE(${alias}.ends_at, 0) = 0 OR ${alias}.ends_at >= ${now}))`;
}

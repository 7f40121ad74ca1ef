/**
 * SQL condition: the growth campaign with this alias is running. A null or zero bound is open; other bounds
 * are inclusive. `now` is the placeholder of the current time in epoch milliseconds ("?2").
 */
export function campaignOpenSql(alias: string, now: string): string {
  return `(${alias}.status = 'active' AND COALESCE(${alias}.starts_at, 0) <= ${now}
    AND (COALESCE(${alias}.ends_at, 0) = 0 OR ${alias}.ends_at >= ${now}))`;
}

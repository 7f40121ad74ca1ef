/** Anything longer is an inline image (a `data:` URL) stored in the user's row. */
export const LONGEST_AVATAR_URL = 2048;

/**
 * SQL for a user's avatar in lists. For an inline image it selects only the size and `updated_at`, from which
 * `getFeedAvatarUrl` builds a short URL: reading the images themselves would dominate the query.
 */
export function avatarSql(userAlias: string): string {
  const size = `octet_length(${userAlias}.avatar_url)`;
  return `iif(${size} > ${LONGEST_AVATAR_URL}, 'inline:' || ${size} || '-' || ${userAlias}.updated_at, ${userAlias}.avatar_url)`;
}

/** Anything longer is an inline image (a `data:` URL) stored in the user's row. */
export const MAX_AVATAR_URL_LENGTH = 2048;

/**
 * SQL for a user's avatar in lists. For an inline image it selects only the size and `updated_at`, from which
 * `getFeedAvatarUrl` builds a short URL: reading the images themselves would dominate the query.
 */
export function avatarSql(userAlias: string): string {
  const size = `octet_length(${userAlias}.avatar_url)`;
  return `iif(${size} > ${MAX_AVATAR_URL_LENGTH}, 'inline:' || ${size} || '-' || ${userAlias}.updated_at, ${userAlias}.avatar_url)`;
}

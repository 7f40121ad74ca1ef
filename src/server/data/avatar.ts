/** A longer avatar is a picture stored inside the row. */
export const LONGEST_AVATAR_URL = 2048;

/**
 * The avatar of the user row under this alias, for lists. Of a picture inside the row only the size and the row's last
 * change are read, which make its short address: a page of whole pictures takes longer than all else that it shows.
 */
export function avatarSql(userAlias: string): string {
  const size = `octet_length(${userAlias}.avatar_url)`;
  return `iif(${size} > ${LONGEST_AVATAR_URL}, 'inline:' || ${size} || '-' || ${userAlias}.updated_at, ${userAlias}.avatar_url)`;
}

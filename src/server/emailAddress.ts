/** Not allowed before the "@": spaces, control characters, and what mailers use to separate or wrap addresses. */
const LOCAL_PART = /^(?!\.)[^\s\p{C}<>()[\]\\,;:"]+$/u;
const DOMAIN = /^[\p{L}\p{M}\p{N}.-]+$/u;
/** At least two labels that neither start nor end with a hyphen. The last one is not a number, as in an IP address. */
const HOST_NAME = /^(\b[a-z\d-]{1,63}\b\.)+(?!\d+$)\b[a-z\d-]{1,63}\b$/;

/** The domain as mailers send to it: an international one in its ASCII form, which some browsers also put into e-mail fields. */
const hostName = (domain: string): string => (URL.canParse(`http://${domain}`) ? new URL(`http://${domain}`).hostname : '');

/**
 * The one form in which an address is stored, compared and sent to: lower-case, without invisible characters and without the
 * dot that ends a sentence. Returns null for an address that no mail system accepts.
 */
export function normalizeEmail(typed: string): string | null {
  if (typed.length > 254) return null;
  const email = typed
    .normalize('NFKC')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .trim()
    .toLowerCase()
    .replace(/\.$/, '');
  const [local = '', domain = '', ...more] = email.split('@');
  const host = DOMAIN.test(domain) ? hostName(domain) : '';
  return more.length === 0 && LOCAL_PART.test(local) && HOST_NAME.test(host) ? `${local}@${host}` : null;
}

/**
 * The mailbox that limits count an address under. Many providers ignore a "+tag" and some the dots, hyphens or underscores:
 * "Ada.Obi+news@gmail.com" and "adaobi@gmail.com" are the same mailbox.
 */
export function mailboxOf(address: string): string {
  const [local = '', domain = ''] = (normalizeEmail(address) ?? address.toLowerCase()).split('@');
  const name = local.replace(/(.)\+.*/, '$1').replace(/[._-]/g, '');
  return `${name}@${domain.replace(/^googlemail\.com$/, 'gmail.com')}`;
}

/**
 * Equal for two addresses only if they certainly have the same owner, who may then sign in to the same account with both. Only
 * Gmail is known to ignore dots.
 */
export function ownerKey(email: string): string {
  const address = email.toLowerCase();
  return address.endsWith('@gmail.com') ? address.replaceAll('.', '') : address;
}

/** The owner key of a user's address, exactly as in its index. */
export const OWNER_KEY_SQL = "CASE WHEN email LIKE '%@gmail.com' THEN REPLACE(LOWER(email), '.', '') ELSE LOWER(email) END";

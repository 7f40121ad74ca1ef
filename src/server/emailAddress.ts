/** Not allowed before the "@": spaces, control characters, and what mailers use to separate or wrap addresses. */
const LOCAL_PART = /^(?!\.)[^\s\p{C}<>()[\]\\,;:"]+$/u;
const DOMAIN = /^[\p{L}\p{M}\p{N}.-]+$/u;
/** At least two labels that neither start nor end with a hyphen. The last one is not a number, as in an IP address. */
const HOST_NAME = /^(\b[a-z\d-]{1,63}\b\.)+(?!\d+$)\b[a-z\d-]{1,63}\b$/;

/** The domain as mailers send to it: an international one in its ASCII form. */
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
  return more.length === 0 && LOCAL_PART.test(local) && DOMAIN.test(domain) && HOST_NAME.test(hostName(domain)) ? email : null;
}

/**
 * The mailbox that limits count an address under. Many providers ignore a "+tag" and some the dots, hyphens or underscores:
 * "Ada.Obi+news@gmail.com" and "adaobi@gmail.com" are the same mailbox.
 */
export function mailboxOf(address: string): string {
  const [local = '', domain = ''] = (normalizeEmail(address) ?? address.toLowerCase()).split('@');
  const name = local.replace(/(.)\+.*/, '$1').replace(/[._-]/g, '');
  return `${name}@${hostName(domain).replace(/^googlemail\.com$/, 'gmail.com')}`;
}

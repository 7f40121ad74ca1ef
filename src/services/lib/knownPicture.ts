import { parseUrl } from './parseUrl.ts';

const OWN_HOSTS = [
  import.meta.env.VITE_API_BASE_URL,
  import.meta.env.VITE_APP_ORIGIN,
  import.meta.env.VITE_SITE_ORIGIN,
  ...(import.meta.env.VITE_PRESET_AVATARS ?? '').split(','),
].map((url) => parseUrl(url ?? '')?.hostname);
const GOOGLE_PICTURES = /^lh\d\.googleusercontent\.com$/;
const INLINE_SVG = /^data:\s*image\/svg/i;

/**
 * Returns the URL of a person's picture or video if it is inline, on one of our hosts or on a sign-in provider's. Any other server
 * would learn who scrolls past it. An SVG of a thousand characters can hold millions of shapes and freeze the page.
 */
export function knownPicture(url: string | null | undefined): string | undefined {
  const page = globalThis.location;
  const { hostname: host, href = '' } = parseUrl(url ?? '', page?.href) ?? {};
  if (INLINE_SVG.test(href)) return undefined;
  const isKnown = !host || host === page?.hostname || OWN_HOSTS.includes(host) || GOOGLE_PICTURES.test(host);
  return (isKnown && url) || undefined;
}

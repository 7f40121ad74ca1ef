import { parseUrl } from './parseUrl.ts';

const OWN_HOSTS = [
  import.meta.env.VITE_API_BASE_URL,
  import.meta.env.VITE_APP_ORIGIN,
  import.meta.env.VITE_SITE_ORIGIN,
  ...(import.meta.env.VITE_PRESET_AVATARS ?? '').split(','),
].map((url) => parseUrl(url ?? '')?.hostname);
const GOOGLE_PICTURES = /^lh\d\.googleusercontent\.com$/;

/**
 * Returns the URL of a person's picture or video if it is inline, on one of our hosts or on a sign-in provider's. Any other server
 * would learn who scrolls past it.
 */
export function knownPicture(url: string | null | undefined): string | undefined {
  const page = globalThis.location;
  const host = parseUrl(url ?? '', page?.href)?.hostname;
  const isKnown = !host || host === page?.hostname || OWN_HOSTS.includes(host) || GOOGLE_PICTURES.test(host);
  return (isKnown && url) || undefined;
}

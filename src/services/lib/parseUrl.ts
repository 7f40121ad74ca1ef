/** Returns null for an invalid URL. Many phones do not support `URL.parse` or `URL.canParse` yet. */
export function parseUrl(url: string, base?: string): URL | null {
  try {
    return new URL(url, base);
  } catch {
    return null;
  }
}

/** Returns the normalised URL if it is an absolute http or https URL. Check untrusted URLs with it before linking to them. */
export function httpUrl(url: string | null | undefined): string | undefined {
  const parsed = parseUrl(url ?? '');
  return parsed?.protocol === 'https:' || parsed?.protocol === 'http:' ? parsed.href : undefined;
}

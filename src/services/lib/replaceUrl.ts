let latest: string | undefined;

/** Changes the page's URL without a reload or a new history entry. */
export function replaceUrl(url: string): void {
  latest = url;
  window.history.replaceState(window.history.state, '', url);
}

/** Call after going back: the entry may still have a URL that `replaceUrl` has replaced since. */
export function keepUrl(): void {
  if (latest !== undefined) replaceUrl(latest);
}

/** Removes query keys from the page's URL, and changes its path if one is given. */
export function removeQueryKeys(keys: readonly string[], path = window.location.pathname): void {
  const url = new URL(window.location.href);
  for (const key of keys) url.searchParams.delete(key);
  replaceUrl(path + url.search + url.hash);
}

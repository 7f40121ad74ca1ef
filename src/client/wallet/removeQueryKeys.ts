/** Removes keys from the page's URL without a reload or a new history entry. */
export function removeQueryKeys(keys: readonly string[]): void {
  const url = new URL(window.location.href);
  for (const key of keys) url.searchParams.delete(key);
  window.history.replaceState(window.history.state, '', url.pathname + url.search + url.hash);
}

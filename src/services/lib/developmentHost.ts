/** Part of the host names under which previews of the app run. */
const previewHostSuffix: string = import.meta.env.VITE_PREVIEW_HOST_SUFFIX ?? '';

/** There the code changes all the time and the server comes and goes. The phone app's pages come from "localhost" too. */
export function isDevelopmentHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  return hostname === 'localhost' || (previewHostSuffix !== '' && hostname.includes(previewHostSuffix));
}

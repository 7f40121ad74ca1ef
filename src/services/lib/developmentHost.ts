/** Identifies the host names of preview deployments. */
const previewHostSuffix: string = import.meta.env.VITE_PREVIEW_HOST_SUFFIX ?? '';

/** True on localhost and preview hosts, where builds change often and the server restarts. The native app also runs on "localhost". */
export function isDevelopmentHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  return hostname === 'localhost' || (previewHostSuffix !== '' && hostname.includes(previewHostSuffix));
}

const env = import.meta.env;
/** The part of the host name that marks a private developer preview. `PUBLIC_MARKER` replaces it in the public URL. */
const DEV_MARKER: string = (env.VITE_DEV_PREVIEW_MARKER ?? '').trim();
export const PUBLIC_MARKER: string = (env.VITE_PUBLIC_PREVIEW_MARKER ?? '').trim();

export interface AppLink {
  shareLink: string;
  /** The current origin, if only developers can open it. */
  privateLink?: string;
}

/** Builds the link from the origin alone, because the page URL may contain a sign-in code. */
export function appLink(origin: string, devMarker = DEV_MARKER, publicMarker = PUBLIC_MARKER): AppLink {
  // An empty marker would match every origin.
  if (!devMarker || !origin.includes(devMarker)) return { shareLink: origin };
  return { shareLink: origin.replace(devMarker, () => publicMarker), privateLink: origin };
}

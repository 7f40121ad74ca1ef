const env = import.meta.env;
/** Part of the host names under which only developers see the app, and what stands in its place for everybody else. */
const DEV_MARKER: string = (env.VITE_DEV_PREVIEW_MARKER ?? '').trim();
export const PUBLIC_MARKER: string = (env.VITE_PUBLIC_PREVIEW_MARKER ?? '').trim();

export interface AppLink {
  /** What can be handed on. */
  shareLink: string;
  /** This page's own address, where nobody else can open it. */
  hidden?: string;
}

/** The address of the app. Never that of the page: it may hold a sign-in code. */
export function appLink(origin: string, devMarker = DEV_MARKER, publicMarker = PUBLIC_MARKER): AppLink {
  // Everything contains an empty text.
  if (!devMarker || !origin.includes(devMarker)) return { shareLink: origin };
  return { shareLink: origin.replace(devMarker, () => publicMarker), hidden: origin };
}

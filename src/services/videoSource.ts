export interface VideoSourceDescriptor {
  /** "hls" for a streaming playlist. */
  type: 'hls' | 'mp4';
  url: string;
  /** Empty when there is none. */
  posterUrl: string;
  renditions?: unknown;
  qualityPreference: string;
}

type VideoSourceRecord = { [Name in keyof VideoSourceDescriptor]?: VideoSourceDescriptor[Name] | null };

/** The URL for a stored media path, or an empty string if there is no path. */
export function resolveMediaUrl(path?: string | null): string {
  const url = String(path ?? '').trim();
  if (!url || /^(https?:\/\/|blob:|data:)/.test(url)) return url;
  return `/${url.replace(/^\//, '')}`;
}

const HOSTED_MEDIA = /\/api\/posts\/media\//i;

/** The poster URL by convention: the same name with ".jpg". Empty for uploaded videos, whose poster is set on the post. */
export function defaultPosterUrl(videoUrl: string): string {
  return /\.mp4$/i.test(videoUrl) && !HOSTED_MEDIA.test(videoUrl) ? resolveMediaUrl(videoUrl.replace(/\.mp4$/i, '.jpg')) : '';
}

const PLAYLIST = /\.m3u8$/i;

/** Builds the source for the video players. Without a poster URL, it uses `defaultPosterUrl`. */
export function toVideoSource(
  source: string | VideoSourceRecord | null | undefined,
  posterUrl?: string | null,
): VideoSourceDescriptor | undefined {
  if (!source) return undefined;
  const record = typeof source === 'string' ? { url: source } : source;
  const url = resolveMediaUrl(record.url);
  return {
    type: record.type === 'hls' || PLAYLIST.test(url) ? 'hls' : 'mp4',
    url,
    posterUrl: resolveMediaUrl(record.posterUrl || posterUrl || defaultPosterUrl(url)),
    renditions: record.renditions,
    qualityPreference: record.qualityPreference || 'auto',
  };
}

/** What the data saver plays, by the full video's URL. */
const dataSaverUrls = new Map<string, string>();

/**
 * The URL to play with the data saver on: the 480p rendition if there is one. Until the page is reloaded the choice stays, because
 * a rendition that arrives later would make a video that is already loaded start over.
 */
export function dataSaverUrl(url: string, rendition = url): string {
  const chosen = dataSaverUrls.get(url) ?? rendition;
  dataSaverUrls.set(url, chosen);
  return chosen;
}

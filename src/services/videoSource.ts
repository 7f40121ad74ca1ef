import { parseUrl } from './lib/index.ts';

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

/** The address to load a stored media path from, or the empty text. */
export function resolveMediaUrl(path?: string | null): string {
  const address = String(path ?? '').trim();
  if (!address || /^(https?:\/\/|blob:|data:)/.test(address)) return address;
  return `/${address.replace(/^\//, '')}`;
}

const HOSTED_MEDIA = /\/api\/posts\/media\//i;

/** The still that is expected beside a clip. Uploaded clips never have one there: theirs is named in the post, or missing. */
export function stillBeside(clip: string): string {
  return /\.mp4$/i.test(clip) && !HOSTED_MEDIA.test(clip) ? resolveMediaUrl(clip.replace(/\.mp4$/i, '.jpg')) : '';
}

const PLAYLIST = /\.m3u8$/i;

/** Describes a video for the players. Its poster is expected beside it when none is named. */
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
    posterUrl: resolveMediaUrl(record.posterUrl || posterUrl || stillBeside(url)),
    renditions: record.renditions,
    qualityPreference: record.qualityPreference || 'auto',
  };
}

/** Asks for hosted media in another quality, "480" for data savers. Other addresses stay as they are. */
export function withMediaQuality(address: string, quality: string): string {
  const trimmed = String(address ?? '').trim();
  if (/^(blob:|data:)/.test(trimmed) || !HOSTED_MEDIA.test(trimmed)) return address;
  // A path stays a path, so this host never shows.
  const url = parseUrl(trimmed, 'http://localhost');
  if (!url) return address;
  url.searchParams.set('quality', quality);
  return /^https?:\/\//i.test(trimmed) ? url.href : url.pathname + url.search + url.hash;
}

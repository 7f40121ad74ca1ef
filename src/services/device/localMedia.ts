// What is known about the photos and videos that the user picked, in maps on the window that are keyed by each item's URL.
import { revokeSoon } from '../lib/index.ts';
import { isAndroidApp, KelumiMediaPicker } from './nativePlugins.ts';

export interface LocalMedia {
  /** The URL to display. */
  source?: string;
  type?: 'image' | 'video';
  /** Absent for the Android app's picks, which have a `filePath`. */
  file?: File;
  filePath?: string;
  posterPath?: string;
  fileName?: string;
  mimeType?: string;
}

const MAPS = {
  source: '__kelumiMediaCache',
  type: '__kelumiMediaCacheType',
  file: '__kelumiMediaCacheFile',
  filePath: '__kelumiMediaCacheFilePath',
  posterPath: '__kelumiMediaCachePosterPath',
  fileName: '__kelumiMediaCacheFileName',
  mimeType: '__kelumiMediaCacheMimeType',
} as const satisfies Record<keyof LocalMedia, string>;

const FIELDS = Object.keys(MAPS) as (keyof LocalMedia)[];

function mapOf(field: keyof LocalMedia): Record<string, unknown> {
  const maps = window as unknown as Record<string, Record<string, unknown> | undefined>;
  const map = maps[MAPS[field]] ?? {};
  maps[MAPS[field]] = map;
  return map;
}

export function rememberLocalMedia(url: string, media: Omit<LocalMedia, 'source'>): void {
  const known: LocalMedia = { ...media, source: url };
  for (const field of FIELDS) if (known[field] !== undefined) mapOf(field)[url] = known[field];
}

export const readLocalMedia = (url: string): LocalMedia => Object.fromEntries(FIELDS.map((field) => [field, mapOf(field)[url]]));

/** Forgets the items, revokes their object URLs and deletes the native picker's temporary copies that no other item uses. */
export function releaseLocalMedia(urls: string[]): void {
  const files = urls.map(readLocalMedia).flatMap(({ filePath, posterPath }) => [filePath ?? '', posterPath ?? '']);
  for (const url of urls) {
    if (url.startsWith('blob:')) revokeSoon(url);
    for (const field of FIELDS) delete mapOf(field)[url];
  }
  const used = ['', ...Object.values(mapOf('filePath')), ...Object.values(mapOf('posterPath'))];
  const filePaths = files.filter((path) => !used.includes(path));
  if (filePaths.length > 0 && isAndroidApp()) {
    KelumiMediaPicker.cleanupFiles({ filePaths }).catch((error) => console.warn('[KELUMI] Temporary gallery media cleanup failed.', error));
  }
}

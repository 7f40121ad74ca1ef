import { isDataSaverEnabled } from '../dataSaverPreference.ts';
import { prepareInline, releaseSource } from '../lib/index.ts';
import type { ReelItem } from '../records.ts';

/** Referenced here so that the detached elements are not garbage-collected while loading. */
let preloads: HTMLVideoElement[] = [];

export function releasePreloads(): void {
  preloads.forEach(releaseSource);
  preloads = [];
}

const shouldSaveData = (): boolean =>
  isDataSaverEnabled() || Boolean((navigator as Navigator & { connection?: { saveData?: boolean } }).connection?.saveData);

function preload(url: string): HTMLVideoElement {
  const video = document.createElement('video');
  video.hidden = true;
  video.preload = 'metadata';
  prepareInline(video, true);
  // Only the metadata is needed, so stop the download.
  video.addEventListener('loadedmetadata', () => releaseSource(video), { once: true });
  video.src = url;
  video.load();
  return video;
}

/** Preloads the videos' metadata so that the Reels tab starts quickly. Skipped with the data saver on. */
export function warmVideos(reels: ReelItem[]): void {
  releasePreloads();
  if (shouldSaveData()) return;
  preloads = reels.filter(({ videoUrl, mediaType }) => videoUrl && mediaType !== 'image').map(({ videoUrl }) => preload(videoUrl));
}

import { isDataSaverEnabled } from '../dataSaverPreference.ts';
import { prepareInline, releaseSource } from '../lib/index.ts';
import type { ReelItem } from '../records.ts';

/** Out of sight; held here so that the browser does not throw them away half-way. */
let preloads: HTMLVideoElement[] = [];

export function releasePreloads(): void {
  preloads.forEach(releaseSource);
  preloads = [];
}

const isDataScarce = (): boolean =>
  isDataSaverEnabled() || Boolean((navigator as Navigator & { connection?: { saveData?: boolean } }).connection?.saveData);

function preload(url: string): HTMLVideoElement {
  const video = document.createElement('video');
  video.hidden = true;
  video.preload = 'metadata';
  prepareInline(video, true);
  // The length and size are all that is wanted: this ends the download.
  video.addEventListener('loadedmetadata', () => releaseSource(video), { once: true });
  video.src = url;
  video.load();
  return video;
}

/** Fetches the beginnings of the videos, so that the Reels tab starts at once. */
export function warmVideos(reels: ReelItem[]): void {
  releasePreloads();
  if (isDataScarce()) return;
  preloads = reels.filter(({ videoUrl, mediaType }) => videoUrl && mediaType !== 'image').map(({ videoUrl }) => preload(videoUrl));
}

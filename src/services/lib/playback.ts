import { createStore } from './store.ts';
import { windowSignal } from './windowSignal.ts';

/** Asks every player on the page to pause. */
export const pauseRequested = windowSignal('kelumi:pause-all-media');

/** What feed media waits for, latest last. `cover` is the id of an overlay that fills the screen, or '' for anything else. */
export const playbackHolds = createStore<{ holds: { cover: string }[] }>({ holds: [] });

/** Pauses all feed media, such as for a microphone, or all but what is inside the overlay `cover`. Returns the function that ends this. */
export function holdPlayback(cover = ''): () => void {
  const hold = { cover };
  playbackHolds.set(({ holds }) => ({ holds: [...holds, hold] }));
  return () => playbackHolds.set(({ holds }) => ({ holds: holds.filter((other) => other !== hold) }));
}

/** Phones check these attributes before the first `play()`, and React does not reflect `muted` as an attribute. */
export function prepareInline(media: HTMLMediaElement, muted: boolean): void {
  media.muted = muted;
  media.defaultMuted = muted;
  media.setAttribute('playsinline', 'true');
  media.setAttribute('webkit-playsinline', 'true');
}

export type PlayOutcome = 'playing' | 'muted' | 'refused';

/** Starts playback. If the browser blocks autoplay with sound, retries muted. */
export async function startPlayback(media: HTMLMediaElement): Promise<PlayOutcome> {
  try {
    await media.play();
    return 'playing';
  } catch (error) {
    // A muted retry cannot help if it was muted already, if the media is broken, or if a pause or a new source interrupted `play()`.
    if (media.muted || !(error instanceof DOMException && error.name === 'NotAllowedError')) return 'refused';
  }
  prepareInline(media, true);
  return media.play().then(
    () => 'muted',
    () => 'refused',
  );
}

/** The length in seconds. A recorded WebM reports Infinity until it has played to its end. */
export function mediaDuration({ duration, seekable }: HTMLMediaElement, fallback = 0): number {
  const seekableEnd = seekable.length > 0 ? seekable.end(seekable.length - 1) : 0;
  return [duration, seekableEnd].find((seconds) => Number.isFinite(seconds) && seconds > 0) ?? fallback;
}

/** WebKit can start a video some 0.3 s before it knows the picture's size. */
const SIZE_DELAY_SECONDS = 0.8;

/**
 * Whether the browser plays only the sound of a video, because it cannot decode the picture. It reports no error. Until the metadata
 * has loaded, `played` can reach up to the position where playback will start.
 */
export const isSoundOnly = ({ readyState, videoWidth, played }: HTMLVideoElement): boolean =>
  readyState > 0 && videoWidth === 0 && played.length > 0 && played.end(0) - played.start(0) > SIZE_DELAY_SECONDS;

/** Unloads the media to free its memory. Ignore the error event that may follow. */
export function releaseSource(media: HTMLMediaElement): void {
  media.pause();
  if (!media.hasAttribute('src')) return;
  media.removeAttribute('src');
  media.load();
}

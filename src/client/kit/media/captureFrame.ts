import { prepareInline, releaseSource } from '#/services/lib/playback.ts';

interface FrameOptions {
  /** The second to take the picture at. */
  at?: number;
  /** Pixels of the longer side at most. */
  longest?: number;
  quality?: number;
  /** Milliseconds after which a clip that will not load is given up. */
  patience?: number;
}

function once(target: EventTarget, name: string, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    target.addEventListener(name, () => resolve(), { once: true, signal });
    signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  });
}

/** The moment that a clip shows, as a JPEG. Fails for clips of another host. */
export function drawFrame(video: HTMLVideoElement, longest: number, quality: number): Promise<Blob | null> {
  const scale = Math.min(1, longest / Math.max(video.videoWidth, video.videoHeight, 1));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(video.videoWidth * scale);
  canvas.height = Math.round(video.videoHeight * scale);
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
}

/** A JPEG of an early moment of a clip, or nothing when the browser cannot read it. */
export async function captureFrame(clip: Blob | string, options: FrameOptions = {}): Promise<Blob | undefined> {
  const { at = 0.1, longest = 1280, quality = 0.82, patience = 6000 } = options;
  const video = document.createElement('video');
  const address = typeof clip === 'string' ? clip : URL.createObjectURL(clip);
  const giveUp = new AbortController();
  const timer = setTimeout(() => giveUp.abort(), patience);
  video.addEventListener('error', () => giveUp.abort(), { once: true });
  try {
    prepareInline(video, true);
    video.crossOrigin = 'anonymous';
    video.preload = 'auto';
    const loaded = once(video, 'loadeddata', giveUp.signal);
    video.src = address;
    await loaded;
    const sought = once(video, 'seeked', giveUp.signal);
    video.currentTime = Number.isFinite(video.duration) ? Math.min(at, video.duration / 2) : at;
    await sought;
    return (await drawFrame(video, longest, quality)) ?? undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
    releaseSource(video);
    if (typeof clip !== 'string') URL.revokeObjectURL(address);
  }
}

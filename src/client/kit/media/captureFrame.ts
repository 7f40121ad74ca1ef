import { prepareInline, releaseSource } from '#/services/lib/playback.ts';

interface FrameOptions {
  /** The time of the frame, in seconds. */
  at?: number;
  /** Allows a time beyond the middle of the video. */
  exact?: boolean;
  /** The maximum length of the longer side, in pixels. */
  maxSide?: number;
  quality?: number;
  /** How long to wait for the video to load and seek. */
  timeoutMs?: number;
  /** Called before the seek, when the video's size and duration are known. */
  onLoaded?(video: HTMLVideoElement): void;
}

function once(target: EventTarget, name: string, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    target.addEventListener(name, () => resolve(), { once: true, signal });
    signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  });
}

const PICTURE_TIMEOUT_MS = 6000;
/** If seeking takes longer, the current frame is used. */
const SEEK_TIMEOUT_MS = 700;

const sleep = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Waits until the video can be drawn. WebKit reports a frame before its picture is there, and a canvas then stays transparent, which
 * a JPEG shows as black. `requestVideoFrameCallback` cannot tell: it stays silent for a paused video whose frame was presented before.
 */
export async function hasPicture(video: HTMLVideoElement): Promise<boolean> {
  const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d');
  const deadline = performance.now() + PICTURE_TIMEOUT_MS;
  while (context && performance.now() < deadline) {
    context.drawImage(video, 0, 0, 1, 1);
    if (context.getImageData(0, 0, 1, 1).data[3]) return true;
    await sleep(30);
  }
  return false;
}

/** Encodes the video's current frame as a JPEG. Rejects for a cross-origin video without CORS. */
export async function drawFrame(video: HTMLVideoElement, maxSide: number, quality: number): Promise<Blob | null> {
  if (!(await hasPicture(video))) return null;
  const scale = Math.min(1, maxSide / Math.max(video.videoWidth, video.videoHeight));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(video.videoWidth * scale);
  canvas.height = Math.round(video.videoHeight * scale);
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
}

/** A JPEG of an early frame of a video, or undefined if the browser cannot decode it. */
export async function captureFrame(clip: Blob | string, options: FrameOptions = {}): Promise<Blob | undefined> {
  const { at = 0.1, maxSide = 1280, quality = 0.82, timeoutMs = 6000 } = options;
  const video = document.createElement('video');
  const url = typeof clip === 'string' ? clip : URL.createObjectURL(clip);
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), timeoutMs);
  video.addEventListener('error', () => controller.abort(), { once: true });
  try {
    prepareInline(video, true);
    video.crossOrigin = 'anonymous';
    video.preload = 'auto';
    const loaded = once(video, 'loadeddata', controller.signal);
    video.src = url;
    await loaded;
    options.onLoaded?.(video);
    const seeked = once(video, 'seeked', controller.signal);
    video.currentTime = !options.exact && Number.isFinite(video.duration) ? Math.min(at, video.duration / 2) : at;
    await (options.exact ? seeked : Promise.race([seeked, sleep(SEEK_TIMEOUT_MS)]));
    return (await drawFrame(video, maxSide, quality)) ?? undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
    releaseSource(video);
    if (typeof clip !== 'string') URL.revokeObjectURL(url);
  }
}

import { captureFrame } from '#/client/kit/index.ts';
import { readAsDataUrl } from '#/services/device/profileMedia.ts';

export interface VideoPoster {
  poster: Blob | null;
  videoWidth?: number;
  videoHeight?: number;
  durationSeconds?: number;
}

/** The poster that is published with a video, and the video's measurements. Never rejects. */
export async function extractVideoPoster(source: File | string): Promise<VideoPoster> {
  let measured: Omit<VideoPoster, 'poster'> = {};
  const onLoaded = ({ videoWidth, videoHeight, duration }: HTMLVideoElement) => {
    // A WebM from a recorder has no duration in its header, and reports Infinity.
    const durationSeconds = Number.isFinite(duration) && duration > 0 ? duration : undefined;
    if (videoWidth > 0 && videoHeight > 0) measured = { videoWidth, videoHeight, durationSeconds };
  };
  const poster = await captureFrame(source, { at: 0.15, maxSide: 480, quality: 0.76, timeoutMs: 12_000, onLoaded });
  if (!poster) console.warn('[KELUMI] Could not generate video poster');
  return { poster: poster ?? null, ...measured };
}

/** A small preview frame as a data URL, or undefined if the browser cannot decode the video. */
export async function capturePosterFrame(source: File | string): Promise<string | undefined> {
  const frame = await captureFrame(source, { at: 0.2, maxSide: 360, quality: 0.72, timeoutMs: 6000 });
  return frame && readAsDataUrl(frame);
}

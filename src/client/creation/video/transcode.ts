import {
  canTranscodeVideo,
  isClearlySmaller,
  isLargeEnough,
  isWeakDevice,
  isWorthTranscoding,
  transcodeTimeoutMs,
  VIDEO_PROFILES,
  type VideoTarget,
} from '#/services/device/mediaPreparation.ts';
import { hasCommonCodec } from '#/services/device/videoCodec.ts';
import { releaseSource } from '#/services/lib/index.ts';
import { countFrames } from './countFrames.ts';
import { evenSide, loadVideo, MP4_FORMATS, recordVideo, supportedFormat } from './recordVideo.ts';

const METADATA_TIMEOUT_MS = 15_000;
/**
 * A busy device skips frames. Below this rate the result is a slide show, which must not replace the original. The 480p copy needs
 * more, because it is made while the user scrolls.
 */
const MIN_DRAWN_PER_SECOND: Record<VideoTarget, number> = { 720: 15, 480: 24 };
/** The encoder may leave out half of what was drawn. */
const MIN_RECORDED_PER_SECOND = 15;
const FRAMES_PER_SECOND = 24;
/** Until then, a slow start may be caught up. */
const TRIAL_SECONDS = 8;
/** Then a 480p copy, which nobody waits for, is not even tried. */
let wasTooSlow = false;

interface TranscodeOptions {
  targetHeight?: VideoTarget;
  requireMp4?: boolean;
  signal?: AbortSignal;
}

interface Transcoded {
  file: File;
  originalBytes: number;
  optimizedBytes: number;
  width: number;
  height: number;
}

/**
 * The results for uploads, also of failed attempts. A retry then neither transcodes again nor sends other bytes into a half-finished
 * multipart upload.
 */
const uploadCopies = new WeakMap<File, Transcoded | null>();

type OnProgress = (percent: number) => void;

/**
 * A smaller copy of a large video, or null if there is none. Takes as long as the video plays. Never rejects. A 720p copy of a video
 * that many browsers cannot play is made whatever its size, and waits while the page is hidden.
 */
export async function transcodeVideoInBrowser(source: File, onProgress?: OnProgress, options: TranscodeOptions = {}) {
  if (options.targetHeight === 480) return transcode(source, onProgress, options);
  const earlier = uploadCopies.get(source);
  if (earlier !== undefined) return earlier;
  const copy = await transcode(source, onProgress, options);
  if (!options.signal?.aborted) uploadCopies.set(source, copy);
  return copy;
}

async function transcode(
  source: File,
  onProgress: OnProgress | undefined,
  { targetHeight = 720, requireMp4, signal }: TranscodeOptions,
): Promise<Transcoded | null> {
  if (!canTranscodeVideo() || (targetHeight === 480 && (wasTooSlow || isWeakDevice()))) return null;
  const isOptional = targetHeight === 480 || (await hasCommonCodec(source));
  if (isOptional && (document.hidden || !isLargeEnough(source.size, targetHeight))) return null;
  const mimeType = supportedFormat(requireMp4 ? MP4_FORMATS : undefined);
  if (!mimeType || signal?.aborted) return null;

  const run = new AbortController();
  signal?.addEventListener('abort', () => run.abort(), { signal: run.signal });
  // A hidden page draws no frames. Waiting for the user to return would hold up the post.
  const onHidden = () => run.abort(new Error('The page was hidden.'));
  if (isOptional) document.addEventListener('visibilitychange', onHidden, { signal: run.signal });
  const url = URL.createObjectURL(source);
  let loaded: HTMLVideoElement | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const video = await loadVideo(url, METADATA_TIMEOUT_MS, run.signal);
    loaded = video;
    const { videoWidth, videoHeight, duration } = video;
    if (!videoWidth) return null;
    if (isOptional) {
      if (!isWorthTranscoding({ bytes: source.size, width: videoWidth, height: videoHeight, seconds: duration }, targetHeight)) return null;
      timer = setTimeout(() => run.abort(new Error('Video encoding playback timed out.')), transcodeTimeoutMs(duration));
    }

    const { longestSide, videoBitsPerSecond, audioBitsPerSecond } = VIDEO_PROFILES[targetHeight];
    const scale = Math.min(1, longestSide / Math.max(videoWidth, videoHeight));
    const [width, height] = [evenSide(videoWidth * scale), evenSide(videoHeight * scale)];
    let frames = 0;
    let drawnFrame = -1;
    const checkPace = (count: number, seconds: number, minPerSecond: number) => {
      wasTooSlow = count < minPerSecond * seconds;
      if (wasTooSlow) throw new Error(`Only ${count} frames in ${seconds} seconds.`);
    };
    const recording = await recordVideo(video, {
      width,
      height,
      mimeType,
      videoBitsPerSecond,
      audioBitsPerSecond,
      framesPerSecond: FRAMES_PER_SECOND,
      timeSliceMs: 1000,
      signal: run.signal,
      draw(context) {
        frames += 1;
        const frame = Math.floor(video.currentTime * FRAMES_PER_SECOND);
        if (frame !== drawnFrame) context.drawImage(video, 0, 0, width, height);
        drawnFrame = frame;
        if (video.currentTime > TRIAL_SECONDS) checkPace(frames, video.currentTime, MIN_DRAWN_PER_SECOND[targetHeight]);
        onProgress?.(Math.min(99, Math.round((100 * video.currentTime) / duration)));
        return !video.ended;
      },
    });
    checkPace(frames, duration, MIN_DRAWN_PER_SECOND[targetHeight]);
    // Frames cannot be counted in a WebM.
    checkPace(countFrames(await recording.arrayBuffer()) || frames, duration, MIN_RECORDED_PER_SECOND);
    if (isOptional && !isClearlySmaller(recording.size, source.size)) return null;

    onProgress?.(100);
    const name = `${source.name.replace(/\.[^.]*$/, '') || 'kelumi-video'}-optimized.${recording.type === 'video/mp4' ? 'mp4' : 'webm'}`;
    const file = new File([recording], name, { type: recording.type });
    return { file, originalBytes: source.size, optimizedBytes: file.size, width, height };
  } catch (error) {
    console.warn('[KELUMI] Browser video optimization unavailable; keeping original.', error);
    return null;
  } finally {
    clearTimeout(timer);
    run.abort();
    if (loaded) releaseSource(loaded);
    URL.revokeObjectURL(url);
  }
}

// Thresholds and settings for transcoding a video in the browser before upload.

const MIB = 1024 * 1024;

export type VideoTarget = 720 | 480;

export const VIDEO_PROFILES = {
  720: { longestSide: 1280, videoBitsPerSecond: 1_800_000, audioBitsPerSecond: 128_000, smallestFile: 12 * MIB },
  480: { longestSide: 854, videoBitsPerSecond: 650_000, audioBitsPerSecond: 96_000, smallestFile: 5 * MIB + 1 },
} as const satisfies Record<VideoTarget, object>;

const MAX_SECONDS = 180;

export interface MeasuredVideo {
  bytes: number;
  width: number;
  height: number;
  seconds: number;
}

/** Whether the browser has the canvas capture, Web Audio and MediaRecorder APIs that transcoding needs. */
export const canTranscodeVideo = (): boolean =>
  typeof HTMLCanvasElement !== 'undefined' &&
  'captureStream' in HTMLCanvasElement.prototype &&
  typeof MediaRecorder !== 'undefined' &&
  'isTypeSupported' in MediaRecorder &&
  typeof AudioContext !== 'undefined';

/** Phones on which transcoding would stutter for minutes. A value that the browser does not report counts as sufficient. */
export function isWeakDevice({
  deviceMemory,
  hardwareConcurrency,
}: {
  deviceMemory?: number;
  hardwareConcurrency?: number;
} = navigator): boolean {
  return (deviceMemory ?? 4) <= 2 || hardwareConcurrency === 1 || hardwareConcurrency === 2;
}

/** A cheap check to make before loading the video's metadata. */
export const isLargeEnough = (bytes: number, target: VideoTarget): boolean => bytes >= VIDEO_PROFILES[target].smallestFile;

export function isWorthTranscoding({ bytes, width, height, seconds }: MeasuredVideo, target: VideoTarget): boolean {
  const isMeasured = width > 0 && height > 0 && seconds > 0;
  const isSmallAlready = target === 720 && Math.max(width, height) <= 720 && bytes < 24 * MIB;
  return isMeasured && isLargeEnough(bytes, target) && seconds <= MAX_SECONDS && !isSmallAlready;
}

/** The transcoding timeout in milliseconds. Transcoding takes as long as the video plays. */
export function transcodeTimeoutMs(seconds: number): number {
  const needed = seconds > 0 ? seconds * 1000 + 20_000 : 0;
  return Math.min(240_000, Math.max(30_000, needed));
}

/** A saving of 8% or less is not worth the loss of quality. */
export const isClearlySmaller = (bytes: number, originalBytes: number): boolean => bytes > 0 && bytes < originalBytes * 0.92;

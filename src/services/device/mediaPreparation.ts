// When and how a video is made smaller in the browser before it is uploaded.

const MIB = 1024 * 1024;

export type VideoTarget = 720 | 480;

export const VIDEO_PROFILES = {
  720: { longestSide: 1280, videoBitsPerSecond: 1_800_000, audioBitsPerSecond: 128_000, smallestFile: 12 * MIB },
  480: { longestSide: 854, videoBitsPerSecond: 650_000, audioBitsPerSecond: 96_000, smallestFile: 5 * MIB + 1 },
} as const satisfies Record<VideoTarget, object>;

const LONGEST_SECONDS = 180;

export interface MeasuredVideo {
  bytes: number;
  width: number;
  height: number;
  seconds: number;
}

/** True when the browser can draw, hear and record a video anew. */
export const canRecordVideo = (): boolean =>
  typeof HTMLCanvasElement !== 'undefined' &&
  'captureStream' in HTMLCanvasElement.prototype &&
  typeof MediaRecorder !== 'undefined' &&
  'isTypeSupported' in MediaRecorder &&
  typeof AudioContext !== 'undefined';

/** Phones that would stutter for minutes. What a browser does not tell counts as enough. */
export function isWeakDevice({
  deviceMemory,
  hardwareConcurrency,
}: {
  deviceMemory?: number;
  hardwareConcurrency?: number;
} = navigator): boolean {
  return (deviceMemory ?? 4) <= 2 || hardwareConcurrency === 1 || hardwareConcurrency === 2;
}

/** Known before the video is opened. */
export const isLargeEnough = (bytes: number, target: VideoTarget): boolean => bytes >= VIDEO_PROFILES[target].smallestFile;

export function isWorthRecording({ bytes, width, height, seconds }: MeasuredVideo, target: VideoTarget): boolean {
  const isMeasured = width > 0 && height > 0 && seconds > 0;
  const isSmallAlready = target === 720 && Math.max(width, height) <= 720 && bytes < 24 * MIB;
  return isMeasured && isLargeEnough(bytes, target) && seconds <= LONGEST_SECONDS && !isSmallAlready;
}

/** Milliseconds after which the recording is given up. It runs in real time. */
export function recordingTimeLimit(seconds: number): number {
  const needed = seconds > 0 ? seconds * 1000 + 20_000 : 0;
  return Math.min(240_000, Math.max(30_000, needed));
}

/** Less than this is not worth the loss of quality. */
export const isClearlySmaller = (bytes: number, originalBytes: number): boolean => bytes > 0 && bytes < originalBytes * 0.92;

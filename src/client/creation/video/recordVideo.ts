// Re-records a video in real time: its picture through a canvas, its sound through an audio graph.
import { withDuration } from '#/services/device/mediaDuration.ts';
import { prepareInline, releaseSource } from '#/services/lib/index.ts';

/** H.264 comes first because it plays everywhere. Plain "video/mp4" may mean VP9. */
export const MP4_FORMATS = ['video/mp4;codecs=avc1.42E01E,mp4a.40.2', 'video/mp4;codecs=avc1.42E01E,opus', 'video/mp4'];
const ALL_FORMATS = [...MP4_FORMATS, 'video/webm;codecs=vp9,opus', 'video/webm'];

export const supportedFormat = (formats = ALL_FORMATS): string | undefined => formats.find((type) => MediaRecorder.isTypeSupported(type));

/** H.264 encoders need even sides. */
export const evenSide = (pixels: number): number => Math.max(2, Math.floor(pixels / 2) * 2);

const MAX_STALL_SECONDS = 30;

/** Settles like `work`, but rejects with the signal's reason as soon as it aborts. */
function unlessAborted<Result>(work: Promise<Result>, signal: AbortSignal): Promise<Result> {
  return new Promise((resolve, reject) => {
    const onAbort = () => reject(signal.reason);
    if (signal.aborted) onAbort();
    signal.addEventListener('abort', onAbort);
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', onAbort));
  });
}

/**
 * Loads a video's metadata; release the element with `releaseSource`. It stays out of the document, where the app would pause it,
 * and is not muted, which would silence the recording.
 */
export async function loadVideo(url: string, timeoutMs: number, signal: AbortSignal): Promise<HTMLVideoElement> {
  const video = document.createElement('video');
  let timer: ReturnType<typeof setTimeout> | undefined;
  const loaded = new Promise((resolve, reject) => {
    timer = setTimeout(() => reject(new Error('Video metadata timed out.')), timeoutMs);
    video.onloadedmetadata = resolve;
    video.onerror = () => reject(new Error('Video metadata could not be read.'));
  });
  prepareInline(video, false);
  video.crossOrigin = 'anonymous';
  video.preload = 'auto';
  video.src = url;
  try {
    await unlessAborted(loaded, signal);
    return video;
  } catch (error) {
    releaseSource(video);
    throw error;
  } finally {
    clearTimeout(timer);
  }
}

/** Pauses the recorder while the video buffers or the page is hidden: the picture would freeze while the recording ran on. */
function followPlayback(video: HTMLVideoElement, recorder: MediaRecorder, signal: AbortSignal): void {
  const syncRecorder = () => {
    const isMoving = video.ended || (!video.paused && video.readyState >= video.HAVE_FUTURE_DATA);
    const shouldRecord = isMoving && !document.hidden;
    if (shouldRecord && recorder.state === 'paused') recorder.resume();
    if (!shouldRecord && recorder.state === 'recording') recorder.pause();
  };
  const syncVideo = () => {
    if (document.hidden) video.pause();
    // A refusal leaves the video paused, which the stall check reports.
    else if (!video.ended) video.play().catch(() => {});
    syncRecorder();
  };
  for (const name of ['waiting', 'playing', 'pause', 'ended']) video.addEventListener(name, syncRecorder, { signal });
  document.addEventListener('visibilitychange', syncVideo, { signal });
  syncVideo();
}

/** Aborts `run` if the video stands still for too long on a visible page. */
function abortOnStall(video: HTMLVideoElement, run: AbortController): void {
  let [position, stalledSeconds] = [0, 0];
  const timer = setInterval(() => {
    stalledSeconds = document.hidden || video.currentTime !== position ? 0 : stalledSeconds + 1;
    position = video.currentTime;
    if (stalledSeconds >= MAX_STALL_SECONDS) run.abort(new Error('Video playback stopped during encoding.'));
  }, 1000);
  run.signal.addEventListener('abort', () => clearInterval(timer));
}

interface RecordOptions extends MediaRecorderOptions {
  width: number;
  height: number;
  framesPerSecond: number;
  timeSliceMs: number;
  signal: AbortSignal;
  /** Called on every animation frame. Returns false to end the recording. */
  draw(context: CanvasRenderingContext2D): boolean;
}

/** Plays the video once, inaudibly, and resolves to the recording, typed "video/mp4" or "video/webm". */
export async function recordVideo(video: HTMLVideoElement, options: RecordOptions): Promise<Blob> {
  const { width, height, framesPerSecond, timeSliceMs, signal, draw, ...encoding } = options;
  signal.throwIfAborted();
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d', { alpha: false });
  if (!context) throw new Error('Could not initialize canvas context');
  const stream = canvas.captureStream(framesPerSecond);
  const audio = new AudioContext();
  const run = new AbortController();
  const wait = <Result>(work: Promise<Result>) => unlessAborted(work, run.signal);
  let recorder: MediaRecorder | undefined;
  try {
    signal.addEventListener('abort', () => run.abort(signal.reason), { signal: run.signal });
    video.onerror = () => run.abort(new Error('Video playback stopped during encoding.'));
    abortOnStall(video, run);

    const sound = audio.createMediaStreamDestination();
    audio.createMediaElementSource(video).connect(sound);
    for (const track of sound.stream.getAudioTracks()) stream.addTrack(track);

    const chunks: Blob[] = [];
    recorder = new MediaRecorder(stream, encoding);
    recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data);
    recorder.onerror = () => run.abort(new Error('Video encoding failed.'));
    const stopped = new Promise((resolve) => recorder?.addEventListener('stop', resolve));

    await wait(audio.resume());
    await wait(video.play());
    recorder.start(timeSliceMs);
    followPlayback(video, recorder, run.signal);
    while (draw(context)) await wait(new Promise(requestAnimationFrame));
    const isMp4 = (recorder.mimeType || encoding.mimeType)?.includes('mp4');
    recorder.stop();
    await wait(stopped);
    if (chunks.length === 0) throw new Error('Video encoding failed.');
    return await withDuration(new Blob(chunks, { type: isMp4 ? 'video/mp4' : 'video/webm' }));
  } finally {
    run.abort();
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    for (const track of stream.getTracks()) track.stop();
    audio.close().catch(() => {});
  }
}

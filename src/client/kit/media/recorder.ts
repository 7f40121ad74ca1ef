import { type CaptureConstraints, type CaptureFailure, openStream } from './openStream.ts';

export interface Recording {
  /** Has the type that the browser really recorded. Can be empty if the recording was very short. */
  file: Blob;
  /** Whole seconds without the pauses, at least 1. */
  seconds: number;
}

export type RecorderState = 'idle' | 'requesting' | 'recording' | 'paused';

/** "recorder": there is no stream to record, or the browser cannot record it. */
export type RecorderFailure = CaptureFailure | 'recorder';

export interface RecorderOptions {
  /** Records the stream of a `useCapture` and leaves it open. If that stream closes, the recording ends as with `stop`. */
  capture?: { stream?: MediaStream };
  /** Without `capture`: the devices to open for the length of each recording. Defaults to the microphone. */
  constraints?: CaptureConstraints;
  /** Stops automatically at this length. */
  maxSeconds?: number;
  /** In order of preference. The browser's default is used if it supports none of them. Sound alone needs no list. */
  mimeTypes?: readonly string[];
  videoBitsPerSecond?: number;
  audioBitsPerSecond?: number;
  /** Collects data at this interval instead of only on pause and stop. */
  timeSliceMs?: number;
  onState?(state: RecorderState, stream: MediaStream | undefined): void;
  onSeconds?(seconds: number): void;
  /** Called when the recording has ended and the browser still prepares its data, for which a slow phone needs many seconds. */
  onStopping?(): void;
  /** Called for every finished recording, unless it was cancelled. */
  onDone?(recording: Recording): void;
  onFailure(reason: RecorderFailure, error: unknown): void;
}

/** How long `stop` waits for the browser's last data, which is the whole recording unless there is a `timeSliceMs`. Phones can be slow. */
const STOP_TIMEOUT_MS = 20_000;

/** Browsers that prefer WebM can often record this too, and iPhones cannot play WebM before iOS 18.4. */
const AUDIO_TYPES = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4'];

/** Calls `onSecond` after each full second of running time. */
function createStopwatch(onSecond: (seconds: number) => void) {
  let seconds = 0;
  let elapsedMs = 0;
  let resumedAt: number | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const pause = () => {
    clearTimeout(timer);
    if (resumedAt !== undefined) elapsedMs += performance.now() - resumedAt;
    resumedAt = undefined;
  };
  const run = () => {
    pause();
    resumedAt = performance.now();
    timer = setTimeout(tick, (seconds + 1) * 1000 - elapsedMs);
  };
  const tick = () => {
    seconds += 1;
    run();
    onSecond(seconds);
  };
  return { run, pause, seconds: () => seconds };
}

/** Records `stream` once. Aborting `controller` discards the recording; finishing it aborts `controller` too. */
function record(stream: MediaStream, controller: AbortController, options: () => RecorderOptions) {
  const { capture, maxSeconds = Number.POSITIVE_INFINITY, videoBitsPerSecond, audioBitsPerSecond, timeSliceMs } = options();
  const { mimeTypes = capture ? [] : AUDIO_TYPES } = options();
  const mimeType = mimeTypes.find((type) => MediaRecorder.isTypeSupported?.(type));
  const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond, audioBitsPerSecond });
  const chunks: Blob[] = [];
  let stopTimeout: ReturnType<typeof setTimeout> | undefined;
  let resolve: (recording?: Recording) => void;
  const finished = new Promise<Recording | undefined>((resolveFinished) => {
    resolve = resolveFinished;
  });

  const stopwatch = createStopwatch((seconds) => {
    options().onSeconds?.(seconds);
    if (seconds >= maxSeconds) stop();
  });
  // Browsers may clear `recorder.mimeType` on stop; the chunks keep their type.
  const recorded = () => new Blob(chunks, { type: recorder.mimeType || chunks[0]?.type || mimeType || 'audio/webm' });
  const finish = () => {
    if (controller.signal.aborted) return;
    const recording = { file: recorded(), seconds: Math.max(1, stopwatch.seconds()) };
    resolve(recording);
    controller.abort();
    options().onDone?.(recording);
  };
  const stop = () => {
    stopwatch.pause();
    options().onStopping?.();
    stopTimeout ??= setTimeout(finish, STOP_TIMEOUT_MS);
    if (recorder.state !== 'inactive') recorder.stop();
    return finished;
  };
  const run = () => {
    stopwatch.run();
    options().onState?.('recording', stream);
  };

  recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data);
  recorder.onstop = finish;
  recorder.start(timeSliceMs);
  controller.signal.addEventListener('abort', () => {
    stopwatch.pause();
    clearTimeout(stopTimeout);
    if (recorder.state !== 'inactive') recorder.stop();
    resolve();
  });
  run();

  return {
    stream,
    recorded,
    stop,
    pause() {
      if (recorder.state !== 'recording') return;
      recorder.pause();
      recorder.requestData();
      stopwatch.pause();
      options().onState?.('paused', stream);
    },
    resume() {
      if (recorder.state !== 'paused') return;
      recorder.resume();
      run();
    },
  };
}

/** The logic of `useRecorder`, without React. Tracks that it opens are stopped however the recording ends. */
export function createRecorder(options: () => RecorderOptions) {
  let controller: AbortController | undefined;
  let active: ReturnType<typeof record> | undefined;

  /** Discards the recording, or abandons a pending permission request. */
  const cancel = () => controller?.abort();

  /** Starts a new recording and discards any that is running. */
  const start = async () => {
    cancel();
    const current = new AbortController();
    controller = current;
    current.signal.addEventListener('abort', () => {
      active = undefined;
      options().onState?.('idle', undefined);
    });
    const onFailure = (reason: RecorderFailure, error: unknown) => {
      current.abort();
      options().onFailure(reason, error);
    };
    const onStream = (stream: MediaStream) => {
      try {
        active = record(stream, current, options);
      } catch (error) {
        onFailure('recorder', error);
      }
    };

    const { capture, constraints = { audio: true }, onState, onSeconds } = options();
    onSeconds?.(0);
    if (capture?.stream) return onStream(capture.stream);
    if (capture) return onFailure('recorder', new Error('There is no stream to record.'));
    onState?.('requesting', undefined);
    await openStream(constraints, current.signal, { onStream, onFailure });
  };

  return {
    start,
    cancel,
    /** Resolves to the recording, or to undefined if none was running or it gets cancelled. */
    async stop(): Promise<Recording | undefined> {
      if (active) return active.stop();
      cancel();
    },
    pause: () => active?.pause(),
    resume: () => active?.resume(),
    /** The data collected so far, for a preview while paused. */
    recorded: () => active?.recorded(),
    stream: () => active?.stream,
  };
}

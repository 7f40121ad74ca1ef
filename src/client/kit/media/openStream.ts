import { holdPlayback } from '#/services/lib/playback.ts';

/** "unsupported": the browser has no capture API, as on plain http. "denied": no permission, or no usable device. */
export type CaptureFailure = 'unsupported' | 'denied';

/** A list is tried in order until one entry succeeds. */
export type CaptureConstraints = MediaStreamConstraints | MediaStreamConstraints[];

interface StreamHandlers {
  onStream(stream: MediaStream): void;
  onFailure(reason: CaptureFailure, error: unknown): void;
}

/**
 * Opens the camera or microphone until `signal` aborts, which stops every track. If permission arrives after the abort,
 * the tracks are stopped at once and no handler is called.
 */
export async function openStream(constraints: CaptureConstraints, signal: AbortSignal, handlers: StreamHandlers): Promise<void> {
  if (!navigator.mediaDevices?.getUserMedia) return handlers.onFailure('unsupported', new Error('Media capture is not supported here.'));

  let stream: MediaStream | undefined;
  let lastError: unknown;
  for (const attempt of [constraints].flat()) {
    try {
      stream = await navigator.mediaDevices.getUserMedia(attempt);
      break;
    } catch (error) {
      if (signal.aborted) return;
      lastError = error;
    }
  }
  if (!stream) return handlers.onFailure('denied', lastError);

  const stopTracks = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  if (signal.aborted) return stopTracks();
  signal.addEventListener('abort', stopTracks, { once: true });
  // The microphone would record the sound of the feed.
  if (stream.getTracks().some(({ kind }) => kind === 'audio')) signal.addEventListener('abort', holdPlayback(), { once: true });
  handlers.onStream(stream);
}

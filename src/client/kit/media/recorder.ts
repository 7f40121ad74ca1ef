export interface Recording {
  file: Blob;
  /** Whole seconds, at least 1. */
  seconds: number;
}

export type RecorderState = 'idle' | 'asking' | 'recording';

export interface RecorderOptions {
  /** Which devices to ask for; the microphone alone when left out. */
  devices?: MediaStreamConstraints;
  /** Seconds after which it stops by itself. */
  limit?: number;
  /** Types in the order of preference; the browser's own when it knows none of them. */
  types?: string[];
  onState?(state: RecorderState): void;
  onSeconds?(seconds: number): void;
  onDone(recording: Recording): void;
  /** No permission, no device, or no way to record. */
  onFailure(error: unknown): void;
}

/** Records from microphone or camera. Whatever happens, no track outlives the recording. */
export function createRecorder(options: () => RecorderOptions) {
  let take = 0;
  let stream: MediaStream | undefined;
  let recorder: MediaRecorder | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;

  const release = () => {
    take += 1;
    clearInterval(timer);
    for (const track of stream?.getTracks() ?? []) track.stop();
    stream = undefined;
    recorder = undefined;
    options().onState?.('idle');
  };

  const record = (granted: MediaStream) => {
    const mine = take;
    const { limit = Number.POSITIVE_INFINITY, types = [] } = options();
    const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type));
    const pieces: Blob[] = [];
    let seconds = 0;
    const running = new MediaRecorder(granted, mimeType ? { mimeType } : undefined);
    running.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data);
    running.onstop = () => {
      if (mine !== take) return;
      release();
      const type = running.mimeType || pieces[0]?.type || 'audio/webm';
      options().onDone({ file: new Blob(pieces, { type }), seconds: Math.max(1, seconds) });
    };
    running.start();
    recorder = running;
    options().onSeconds?.(0);
    options().onState?.('recording');
    timer = setInterval(() => {
      seconds += 1;
      options().onSeconds?.(seconds);
      if (seconds >= limit) stop();
    }, 1000);
  };

  const start = async () => {
    release();
    const mine = take;
    options().onState?.('asking');
    try {
      const granted = await navigator.mediaDevices.getUserMedia(options().devices ?? { audio: true });
      if (mine !== take) {
        // The permission came after the wish had passed.
        for (const track of granted.getTracks()) track.stop();
        return;
      }
      stream = granted;
      record(granted);
    } catch (error) {
      if (mine !== take) return;
      release();
      options().onFailure(error);
    }
  };

  /** Ends the recording and hands it over; before there is one it only takes back the wish. */
  const stop = () => {
    clearInterval(timer);
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    else release();
  };

  return { start, stop, cancel: release, stream: () => stream };
}

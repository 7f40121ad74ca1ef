import { useEffect, useEffectEvent, useState } from 'react';
import { type CaptureFailure, openStream } from './openStream.ts';

export type Facing = 'user' | 'environment';

interface CaptureOptions {
  /** False releases the devices. Defaults to true. */
  enabled?: boolean;
  /** True, or constraints, to use the camera. Ask for one side only: some browsers squeeze the picture to fit both. */
  video?: boolean | MediaTrackConstraints;
  audio?: boolean | MediaTrackConstraints;
  /** The preferred camera. Defaults to the front one, "user". */
  facing?: Facing;
  onFailure?(reason: CaptureFailure, error: unknown): void;
}

export interface Capture {
  /** Undefined while disabled, waiting for permission or failed. */
  stream?: MediaStream;
  failure?: CaptureFailure;
  facing: Facing;
}

/**
 * Keeps the camera or microphone open while mounted, and reopens it when the options change. Show the result with
 * `CapturePreview` and record it with `useRecorder({ capture })`.
 */
export function useCapture({ enabled = true, video = false, audio = false, facing = 'user', onFailure }: CaptureOptions): Capture {
  const [result, setResult] = useState<Omit<Capture, 'facing'>>({});
  const reportFailure = useEffectEvent((reason: CaptureFailure, error: unknown) => onFailure?.(reason, error));
  // Serialised so that an inline constraints object does not reopen the camera on every render.
  const constraints = JSON.stringify({ audio, video: video && { ...(video === true ? {} : video), facingMode: facing } });

  useEffect(() => {
    if (!enabled) return;
    const controller = new AbortController();
    openStream(JSON.parse(constraints), controller.signal, {
      onStream: (stream) => setResult({ stream }),
      onFailure(failure, error) {
        setResult({ failure });
        reportFailure(failure, error);
      },
    });
    return () => {
      controller.abort();
      setResult({});
    };
  }, [enabled, constraints]);

  return { ...result, facing };
}

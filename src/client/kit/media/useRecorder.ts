import { useEffect, useRef, useState } from 'react';
import { createRecorder, type RecorderOptions, type RecorderState } from './recorder.ts';

/**
 * Records from the microphone, or from the stream of a `useCapture`. Unmounting discards a running recording. `stream` is
 * set while recording or paused, for a level meter. `isStopping` is set while the browser prepares the data of a stopped recording.
 */
export function useRecorder(options: Omit<RecorderOptions, 'onState' | 'onSeconds' | 'onStopping'>) {
  const [status, setStatus] = useState<{ state: RecorderState; stream?: MediaStream; isStopping?: boolean }>({ state: 'idle' });
  const [seconds, setSeconds] = useState(0);
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const [recorder] = useState(() =>
    createRecorder(() => ({
      ...latest.current,
      onState: (state, stream) => setStatus({ state, stream }),
      onSeconds: setSeconds,
      onStopping: () => setStatus((status) => ({ ...status, isStopping: true })),
    })),
  );
  useEffect(() => recorder.cancel, [recorder]);
  const { state, stream, isStopping = false } = status;
  return { ...recorder, state, stream, isStopping, seconds };
}

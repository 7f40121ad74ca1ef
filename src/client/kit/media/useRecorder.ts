import { useEffect, useRef, useState } from 'react';
import { createRecorder, type RecorderOptions, type RecorderState } from './recorder.ts';

/**
 * Records from the microphone, or from the stream of a `useCapture`. Unmounting discards a running recording. `stream` is
 * set while recording or paused, for a level meter.
 */
export function useRecorder(options: Omit<RecorderOptions, 'onState' | 'onSeconds'>) {
  const [status, setStatus] = useState<{ state: RecorderState; stream?: MediaStream }>({ state: 'idle' });
  const [seconds, setSeconds] = useState(0);
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const [recorder] = useState(() =>
    createRecorder(() => ({ ...latest.current, onState: (state, stream) => setStatus({ state, stream }), onSeconds: setSeconds })),
  );
  useEffect(() => recorder.cancel, [recorder]);
  return { ...recorder, state: status.state, stream: status.stream, seconds };
}

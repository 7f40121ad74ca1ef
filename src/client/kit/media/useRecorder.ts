import { useEffect, useRef, useState } from 'react';
import { createRecorder, type RecorderOptions, type RecorderState } from './recorder.ts';

/** A recorder that falls silent with its component. */
export function useRecorder(options: Omit<RecorderOptions, 'onState' | 'onSeconds'>) {
  const [state, setState] = useState<RecorderState>('idle');
  const [seconds, setSeconds] = useState(0);
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const [recorder] = useState(() => createRecorder(() => ({ ...latest.current, onState: setState, onSeconds: setSeconds })));
  useEffect(() => recorder.cancel, [recorder]);
  return { ...recorder, state, seconds };
}

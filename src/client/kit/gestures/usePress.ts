import { useEffect, useRef, useState } from 'react';
import { createPress, type PressOptions, recordScroll } from './press.ts';

let surfaces = 0;

/** Detects tap, double tap and long press, and ignores drags. Spread the result on the surface; controls inside it are unaffected. */
export function usePress(options: PressOptions) {
  const latest = useRef(options);
  const [press] = useState(() => createPress(() => latest.current));
  useEffect(() => {
    latest.current = options;
  });
  useEffect(() => {
    surfaces += 1;
    if (surfaces === 1) window.addEventListener('scroll', recordScroll, { passive: true });
    return () => {
      press.cancel();
      surfaces -= 1;
      if (surfaces === 0) window.removeEventListener('scroll', recordScroll);
    };
  }, [press]);
  return press.handlers;
}

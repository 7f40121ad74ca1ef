import { useEffect, useRef, useState } from 'react';
import { createPress, type PressOptions, stampScroll } from './press.ts';

let surfaces = 0;

/** Tells tap, double tap, long press and drag apart. Spread the result on the surface; controls inside keep their own presses. */
export function usePress(options: PressOptions) {
  const latest = useRef(options);
  const [press] = useState(() => createPress(() => latest.current));
  useEffect(() => {
    latest.current = options;
  });
  useEffect(() => {
    surfaces += 1;
    if (surfaces === 1) window.addEventListener('scroll', stampScroll, { passive: true });
    return () => {
      press.cancel();
      surfaces -= 1;
      if (surfaces === 0) window.removeEventListener('scroll', stampScroll);
    };
  }, [press]);
  return press.handlers;
}

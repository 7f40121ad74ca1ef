import { useEffect, useState } from 'react';
import { releaseSource } from '#/services/lib/index.ts';

const TIMEOUT_MS = 15_000;

/** The length of an audio or video file in seconds: undefined while loading, 0 if it cannot be read. */
export function useMediaDuration(url: string | undefined): number | undefined {
  const [seconds, setSeconds] = useState<number>();
  useEffect(() => {
    if (!url) return;
    const probe = document.createElement('video');
    const release = () => {
      clearTimeout(timer);
      probe.ondurationchange = null;
      probe.onerror = null;
      releaseSource(probe);
    };
    const finish = (length: number) => {
      release();
      setSeconds(length);
    };
    const timer = setTimeout(() => finish(0), TIMEOUT_MS);
    probe.preload = 'metadata';
    probe.onerror = () => finish(0);
    probe.ondurationchange = () => {
      if (Number.isFinite(probe.duration)) finish(probe.duration);
      // A browser's own WebM recordings have no length in their header; seeking past the end makes it measure one.
      else probe.currentTime = Number.MAX_SAFE_INTEGER;
    };
    probe.src = url;
    return release;
  }, [url]);
  return seconds;
}

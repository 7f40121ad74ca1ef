import { useEffect, useState } from 'react';
import { readDuration } from '#/services/device/mediaDuration.ts';

/** The length of an audio or video file in seconds: undefined while loading, 0 if it cannot be read. */
export function useMediaDuration(url: string | undefined): number | undefined {
  const [seconds, setSeconds] = useState<number>();
  useEffect(() => {
    if (!url) return;
    const reading = new AbortController();
    readDuration(url, reading.signal).then((length) => reading.signal.aborted || setSeconds(length));
    return () => reading.abort();
  }, [url]);
  return seconds;
}

import { type RefObject, useEffect, useState } from 'react';
import { isSoundOnly } from '#/services/lib/index.ts';
import { FailedMedia } from '../card/FailedMedia.tsx';

/** Covers a video that cannot be played, and stops one that has only sound. Render it after the `<video>`. */
export function VideoFailure({ video }: { video: RefObject<HTMLVideoElement | null> }) {
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    const check = () => {
      if (isSoundOnly(element)) element.pause();
      // Releasing the source can also fire an error.
      setHasFailed(isSoundOnly(element) || (element.error !== null && element.hasAttribute('src')));
    };
    const events = ['loadstart', 'playing', 'timeupdate', 'error'];
    for (const name of events) element.addEventListener(name, check);
    return () => {
      for (const name of events) element.removeEventListener(name, check);
    };
  }, [video]);
  return hasFailed && <FailedMedia kind="video" />;
}

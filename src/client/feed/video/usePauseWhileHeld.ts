import { type RefObject, useEffect } from 'react';
import { useIsHeld } from '#/client/kit/index.ts';
import { startPlayback } from '#/services/lib/index.ts';

/** Pauses media that the user started while it is covered or a microphone is open. Call it before the effect that starts the media. */
export function usePauseWhileHeld(media: RefObject<HTMLMediaElement | null>): void {
  const isHeld = useIsHeld();
  useEffect(() => {
    const element = media.current;
    if (!isHeld || !element || element.paused) return;
    element.pause();
    return () => {
      if (element.isConnected) startPlayback(element);
    };
  }, [media, isHeld]);
}

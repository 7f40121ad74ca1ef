import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { prepareInline, releaseSource, startPlayback } from '#/services/lib/playback.ts';

interface ManagedVideo {
  /** Attached while it is given. Take it away from a video off screen and the browser frees the memory. */
  src: string | undefined;
  playing: boolean;
  muted: boolean;
  /** The browser refused sound, so the clip runs without: show the speaker as off. */
  onMuted?(): void;
  /** Not even a muted start was allowed. */
  onRefused?(): void;
}

/** Looks after one `<video ref={...} />`, which needs neither `src`, `muted` nor `autoPlay` of its own. */
export function useManagedVideo({ src, playing, muted, onMuted, onRefused }: ManagedVideo): RefObject<HTMLVideoElement | null> {
  const ref = useRef<HTMLVideoElement>(null);
  const tell = useEffectEvent((outcome: string) => {
    if (outcome === 'muted') onMuted?.();
    if (outcome === 'refused') onRefused?.();
  });

  useEffect(() => {
    const video = ref.current;
    if (!video || !src) return;
    video.src = src;
    return () => releaseSource(video);
  }, [src]);

  useEffect(() => {
    const video = ref.current;
    if (!video) return;
    prepareInline(video, muted);
    if (!playing || !src) return video.pause();
    let current = true;
    startPlayback(video).then((outcome) => current && tell(outcome));
    return () => {
      current = false;
    };
  }, [src, playing, muted]);

  return ref;
}

import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { prepareInline, releaseSource, startPlayback } from '#/services/lib/playback.ts';

interface ManagedVideo {
  /** Pass undefined for an off-screen video, so that the browser frees its memory. */
  src: string | undefined;
  playing: boolean;
  muted: boolean;
  /** The browser blocked autoplay with sound, so the video plays muted. Update the mute button. */
  onMuted?(): void;
  /** The browser blocked even muted playback. */
  onBlocked?(): void;
}

/** Controls a `<video>` through the returned ref. Do not set `src`, `muted` or `autoPlay` on the element. */
export function useManagedVideo({ src, playing, muted, onMuted, onBlocked }: ManagedVideo): RefObject<HTMLVideoElement | null> {
  const ref = useRef<HTMLVideoElement>(null);
  const reportOutcome = useEffectEvent((outcome: string) => {
    if (outcome === 'muted') onMuted?.();
    if (outcome === 'refused') onBlocked?.();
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
    startPlayback(video).then((outcome) => current && reportOutcome(outcome));
    return () => {
      current = false;
    };
  }, [src, playing, muted]);

  return ref;
}

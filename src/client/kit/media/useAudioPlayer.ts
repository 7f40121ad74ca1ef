import { useEffect, useState } from 'react';
import { releaseSource } from '#/services/lib/playback.ts';

/** The one that is heard; a second one silences it. */
let heard: HTMLAudioElement | undefined;

export interface AudioPlayer {
  playing: boolean;
  /** Seconds. */
  time: number;
  /** Seconds; what the caller knows until the file has told. */
  duration: number;
  toggle(): void;
  seek(seconds: number): void;
}

/** Plays a voice note or a sound. Nothing is loaded before the first press. */
export function useAudioPlayer(src: string | undefined, knownDuration = 0): AudioPlayer {
  const [audio, setAudio] = useState<HTMLAudioElement>();
  const [state, setState] = useState({ playing: false, time: 0, duration: 0 });

  useEffect(() => {
    const element = new Audio();
    element.preload = 'none';
    if (src) element.src = src;
    const read = () => {
      const { paused, ended, currentTime, duration } = element;
      // Recordings of some browsers have no length until they were heard once.
      setState({ playing: !paused && !ended, time: ended ? 0 : currentTime, duration: Number.isFinite(duration) ? duration : 0 });
    };
    const events = ['play', 'pause', 'ended', 'timeupdate', 'loadedmetadata', 'durationchange', 'seeked'];
    for (const name of events) element.addEventListener(name, read);
    setAudio(element);
    return () => {
      for (const name of events) element.removeEventListener(name, read);
      if (heard === element) heard = undefined;
      releaseSource(element);
      setState({ playing: false, time: 0, duration: 0 });
    };
  }, [src]);

  return {
    ...state,
    duration: state.duration || knownDuration,
    toggle() {
      if (!audio) return;
      if (!audio.paused) return audio.pause();
      if (heard !== audio) heard?.pause();
      heard = audio;
      audio.play().catch(() => setState((now) => ({ ...now, playing: false })));
    },
    seek(seconds) {
      if (audio) audio.currentTime = seconds;
    },
  };
}

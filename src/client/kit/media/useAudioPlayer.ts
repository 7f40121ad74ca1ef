import { useEffect, useState } from 'react';
import { notify } from '#/services/lib/notify.ts';
import { releaseSource } from '#/services/lib/playback.ts';

/** The element that played last. Starting another one pauses it. */
let activeAudio: HTMLAudioElement | undefined;

export interface AudioPlayer {
  playing: boolean;
  /** Seconds. */
  time: number;
  /** Seconds. Equals `knownDuration` until the file's metadata has loaded. */
  duration: number;
  toggle(): void;
  seek(seconds: number): void;
}

/** Plays a voice note or a sound. Nothing is loaded until it is first played. */
export function useAudioPlayer(src: string | undefined, knownDuration = 0, rate = 1): AudioPlayer {
  const [audio, setAudio] = useState<HTMLAudioElement>();
  const [state, setState] = useState({ playing: false, time: 0, duration: 0 });

  useEffect(() => {
    const element = new Audio();
    element.preload = 'none';
    if (src) element.src = src;
    const read = () => {
      const { paused, ended, currentTime, duration } = element;
      // Some browsers' recordings report no duration until they have been played through.
      setState({ playing: !paused && !ended, time: ended ? 0 : currentTime, duration: Number.isFinite(duration) ? duration : 0 });
    };
    const events = ['play', 'pause', 'ended', 'timeupdate', 'loadedmetadata', 'durationchange', 'seeked'];
    for (const name of events) element.addEventListener(name, read);
    setAudio(element);
    return () => {
      for (const name of events) element.removeEventListener(name, read);
      if (activeAudio === element) activeAudio = undefined;
      releaseSource(element);
      setState({ playing: false, time: 0, duration: 0 });
    };
  }, [src]);

  useEffect(() => {
    // Loading the file resets the rate to the default one.
    if (audio) Object.assign(audio, { defaultPlaybackRate: rate, playbackRate: rate });
  }, [audio, rate]);

  return {
    ...state,
    duration: state.duration || knownDuration,
    toggle() {
      if (!audio) return;
      if (!audio.paused) return audio.pause();
      if (activeAudio !== audio) activeAudio?.pause();
      activeAudio = audio;
      audio.play().catch((error: Error) => {
        setState((now) => ({ ...now, playing: false }));
        if (error.name === 'NotSupportedError') notify('This recording could not be played.', 'error');
      });
    },
    seek(seconds) {
      if (audio) audio.currentTime = seconds;
    },
  };
}

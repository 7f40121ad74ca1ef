import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { isSoundOnly, prepareInline, startPlayback } from '#/services/lib/index.ts';

const STALL_RETRY_MS = 2500;
const RELOAD_DELAY_MS = 600;
/** Each further reload waits twice as long, because it downloads the start of the video again. */
const MAX_RELOAD_DELAY_MS = 20_000;
const RELOADS_BEFORE_NOTICE = 2;
/** Once it plays this far beyond the place where it failed, a video has recovered. */
const PAST_FAILURE_SECONDS = 1;

interface RecoveryOptions {
  playing: boolean;
  muted: boolean;
  /** While the comments are open, a video in them may pause this one. It resumes when they close. */
  isCovered: boolean;
  /** The browser refused to restart it with sound, so it plays muted. */
  onMuted(): void;
}

/**
 * Restarts a video after a stall, an error or a lost connection, as long as it should be playing. Reloads continue after it `hasFailed`,
 * unless the file itself is at fault.
 */
export function usePlaybackRecovery(ref: RefObject<HTMLVideoElement | null>, options: RecoveryOptions) {
  const { playing, muted, isCovered, onMuted } = options;
  const [isBuffering, setIsBuffering] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const play = useEffectEvent((video: HTMLVideoElement) => {
    prepareInline(video, muted);
    startPlayback(video).then((outcome) => outcome === 'muted' && onMuted());
  });

  useEffect(() => {
    const video = ref.current;
    if (!video || !playing) return;
    const controller = new AbortController();
    const on = (target: EventTarget, name: string, listener: () => void) =>
      target.addEventListener(name, listener, { signal: controller.signal });
    let lastAttemptAt = Number.NEGATIVE_INFINITY;
    let reloadTimer: ReturnType<typeof setTimeout> | undefined;
    let reloads = 0;
    let failedAt = 0;

    const retry = () => {
      lastAttemptAt = performance.now();
      if (video.error || video.readyState === video.HAVE_NOTHING) video.load();
      play(video);
    };
    const scheduleReload = () => {
      if (!video.error) return;
      const isNoticed = reloads >= RELOADS_BEFORE_NOTICE;
      // A damaged file plays up to the damage each time.
      const isDamaged = isNoticed && video.error.code === video.error.MEDIA_ERR_DECODE;
      setIsBuffering(!isDamaged);
      if (isNoticed) setHasFailed(true);
      if (isDamaged) return;
      failedAt = video.currentTime;
      clearTimeout(reloadTimer);
      reloadTimer = setTimeout(retry, Math.min(RELOAD_DELAY_MS * 2 ** reloads, MAX_RELOAD_DELAY_MS));
      reloads += 1;
    };
    const onLoaded = () => {
      if (isSoundOnly(video)) video.pause();
      setIsBuffering(false);
      setHasFailed(isSoundOnly(video));
    };
    on(video, 'waiting', () => setIsBuffering(true));
    for (const name of ['loadeddata', 'canplay', 'playing']) on(video, name, onLoaded);
    on(video, 'timeupdate', () => {
      if (isSoundOnly(video)) onLoaded();
      if (video.currentTime > failedAt + PAST_FAILURE_SECONDS) reloads = 0;
    });
    on(video, 'error', scheduleReload);
    on(video, 'stalled', () => {
      // The download can stall while the buffer still plays.
      if (video.readyState >= video.HAVE_FUTURE_DATA) return;
      setIsBuffering(true);
      if (performance.now() - lastAttemptAt < STALL_RETRY_MS) return;
      lastAttemptAt = performance.now();
      play(video);
    });
    on(window, 'online', retry);
    on(window, 'pagehide', () => video.pause());

    if (video.error) scheduleReload();
    else if (video.paused && !isCovered) play(video);
    return () => {
      controller.abort();
      clearTimeout(reloadTimer);
      setIsBuffering(false);
    };
  }, [ref, playing, isCovered]);

  return { isBuffering, hasFailed };
}

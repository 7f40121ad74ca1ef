import { type RefObject, type SyntheticEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useVisible } from '#/client/kit/index.ts';
import { isSoundOnly, prepareInline, releaseSource, startPlayback, useSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { feedMediaHandoffs, handoffFeedMedia, isFeedSoundEnabled, resumeFeedMedia, setFeedSoundEnabled } from '../card/handoff.ts';
import type { FeedVideoPlayerProps } from '../types.ts';
import { PLAY_THRESHOLD, useTurnToPlay } from './useTurnToPlay.ts';

const RETRIES_BEFORE_NOTICE = 3;
/** Doubles after each of the first failures. */
const RETRY_AFTER_MS = 500;

interface Playback extends FeedVideoPlayerProps {
  /** The URL to load: `src` or a lower-quality version of it. */
  playbackSource: string;
}

/** Loads, plays and mutes a feed video. */
export function useFeedPlayback(box: RefObject<HTMLElement | null>, video: RefObject<HTMLVideoElement | null>, options: Playback) {
  const { src, playbackSource, initialMuted = true, initialTime = 0 } = options;
  const source = resolveMediaUrl(src);
  const isInView = useVisible(box, { ratio: PLAY_THRESHOLD });
  const { isTurn, shouldPlay, take } = useTurnToPlay(box);
  const [isMuted, setIsMuted] = useState(initialMuted);
  /** The intended state. The element may still be loading, or autoplay may be blocked. */
  const [isPlaying, setIsPlaying] = useState(false);
  const [wasToPlay, setWasToPlay] = useState(false);
  const [isWaiting, setIsWaiting] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  /** How often it has failed to load. */
  const [failures, setFailures] = useState(0);
  /** Where playback starts after the next load, in seconds. */
  const startAt = useRef(initialTime);

  if (wasToPlay !== shouldPlay) {
    setWasToPlay(shouldPlay);
    setIsPlaying(shouldPlay);
    if (initialMuted) setIsMuted(!shouldPlay || !isFeedSoundEnabled());
  }

  const start = async (element: HTMLVideoElement) => {
    if (element.error) element.load();
    const outcome = await startPlayback(element);
    // A load error is retried in `onError`; blocked autoplay waits for a click.
    if (outcome === 'refused' && element.paused && !element.error) setIsPlaying(false);
  };
  const startNow = useEffectEvent(start);

  const attached = isInView ? playbackSource : '';
  useEffect(() => {
    const element = video.current;
    if (!element || !attached) return;
    element.src = attached;
    return () => {
      startAt.current = initialTime;
      releaseSource(element);
    };
  }, [video, attached, initialTime]);
  useEffect(() => {
    if (video.current) prepareInline(video.current, isMuted);
  }, [video, isMuted]);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    if (attached && isPlaying) startNow(element);
    else element.pause();
  }, [video, attached, isPlaying]);

  useSignal(handoffFeedMedia, ({ src: opened }) => {
    const element = video.current;
    if (!element?.hasAttribute('src') || resolveMediaUrl(opened) !== source) return;
    // The viewer and reposts show the same video again; the copy that is playing knows the position.
    if (isTurn || !feedMediaHandoffs.has(source)) feedMediaHandoffs.set(source, { currentTime: element.currentTime, muted: isMuted });
  });
  useSignal(resumeFeedMedia, ({ src: closed }) => {
    const handoff = feedMediaHandoffs.get(source);
    if (!handoff || resolveMediaUrl(closed) !== source) return;
    startAt.current = handoff.currentTime;
    if (video.current) video.current.currentTime = handoff.currentTime;
  });

  const recover = useEffectEvent(() => {
    const element = video.current;
    if (!element || !attached || !isPlaying) return;
    setIsWaiting(true);
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) element.load();
    start(element);
  });
  useEffect(() => {
    const retry = () => recover();
    // A weak network never reports being offline, and requests still fail just after the network has returned.
    const timer = failures > 0 ? setTimeout(retry, RETRY_AFTER_MS * 2 ** Math.min(failures - 1, 7)) : undefined;
    window.addEventListener('online', retry);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('online', retry);
    };
  }, [failures]);

  const stopWaiting = () => setIsWaiting(false);
  const startWaiting = () => setIsWaiting(true);
  type ClipEvent = SyntheticEvent<HTMLVideoElement>;
  const checkPicture = (element: HTMLVideoElement) => {
    if (isSoundOnly(element)) element.pause();
    setHasFailed(isSoundOnly(element));
    return !isSoundOnly(element);
  };
  const resumeIfWanted = ({ currentTarget: element }: ClipEvent) => {
    stopWaiting();
    if (checkPicture(element) && attached && isPlaying && element.paused) startPlayback(element);
  };
  const events = {
    onWaiting: startWaiting,
    onStalled: startWaiting,
    onTimeUpdate({ currentTarget: element }: ClipEvent) {
      stopWaiting();
      if (isSoundOnly(element)) checkPicture(element);
    },
    onLoadedData: resumeIfWanted,
    onCanPlay: resumeIfWanted,
    onResize({ currentTarget: { videoWidth, videoHeight } }: ClipEvent) {
      if (videoWidth > 0 && videoHeight > 0) options.onAspectRatio?.(videoWidth, videoHeight);
    },
    onLoadedMetadata({ currentTarget: element }: ClipEvent) {
      const from = startAt.current;
      if (from > 0 && Number.isFinite(from)) element.currentTime = Math.min(from, Math.max(0, (element.duration || from) - 0.1));
      stopWaiting();
    },
    onPlaying({ currentTarget: element }: ClipEvent) {
      stopWaiting();
      // On a busy phone, the event can arrive after another video has taken the turn and paused this one.
      if (element.paused || !checkPicture(element)) return;
      setIsPlaying(true);
      options.onPlaybackStart?.();
    },
    // Unplugged headphones, picture-in-picture or another video can pause this one too. A pause caused by a load error does not count.
    onPause: ({ currentTarget: element }: ClipEvent) => element.paused && !element.error && setIsPlaying(false),
    onVolumeChange: ({ currentTarget: element }: ClipEvent) => setIsMuted(element.muted),
    onError({ currentTarget: element }: ClipEvent) {
      // Releasing the source can also fire an error.
      if (!element.hasAttribute('src')) return;
      const isNoticed = !isPlaying || failures >= RETRIES_BEFORE_NOTICE;
      if (isNoticed) setHasFailed(true);
      startAt.current = element.currentTime || startAt.current;
      // A damaged file plays up to the damage each time.
      if (!isNoticed || element.error?.code !== MediaError.MEDIA_ERR_DECODE) setFailures(failures + 1);
    },
  };

  return {
    isMuted,
    isPlaying,
    /** The browser blocked it, or something else on the device paused it. */
    isStopped: isTurn && !isPlaying && !hasFailed,
    isWaiting: isWaiting && isPlaying && !hasFailed,
    hasFailed,
    events,
    toggle: () => setIsPlaying(!isPlaying),
    toggleSound() {
      const element = video.current;
      setFeedSoundEnabled(isMuted);
      setIsMuted(!isMuted);
      if (!isMuted || !element) return;
      prepareInline(element, false);
      if (!isInView) return;
      take();
      setIsPlaying(true);
    },
  };
}

import { type RefObject, type SyntheticEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { watchVisible } from '#/client/kit/index.ts';
import { prepareInline, releaseSource, startPlayback, useSignal, windowSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import {
  feedMediaHandoffs,
  handoffFeedMedia,
  isFeedSoundEnabled,
  pauseOtherFeedMedia,
  resumeFeedMedia,
  setFeedSoundEnabled,
  VIEWER_ID,
} from '../card/handoff.ts';
import type { FeedVideoPlayerProps } from '../types.ts';

/** So much of a clip has to be on screen before it plays. */
const ENOUGH = 0.65;
const THRESHOLDS = [0, ENOUGH, 0.85];

const RETRIES = 3;
const RETRY_AFTER_MS = 500;

const pauseAllMedia = windowSignal('kelumi:pause-all-media');

/** The clip of the feed that played last. */
let lastPlayed: HTMLVideoElement | undefined;

/** Whether this is the element to hand over. A repost shows the same clip twice, and the idle copy has nothing to tell. */
const isOnStage = (video: HTMLVideoElement): boolean =>
  video.hasAttribute('src') && (video === lastPlayed || video.src !== lastPlayed?.src);

/** Rotating a phone moves the feed behind an open viewer; its clips stay silent. */
const isBehindViewer = (): boolean => document.getElementById(VIEWER_ID) !== null;

interface Playback extends FeedVideoPlayerProps {
  /** What is loaded: `src` itself or a smaller copy of it. */
  playbackSource: string;
}

/** When one clip holds its source, plays and is heard. The clip and its box are found by reference. */
export function useFeedPlayback(box: RefObject<HTMLElement | null>, video: RefObject<HTMLVideoElement | null>, options: Playback) {
  const { src, playbackSource, initialMuted = true, initialTime = 0, pauseOnGlobalEvent = true, autoPlayWhenVisible = true } = options;
  const source = resolveMediaUrl(src);
  const [isMuted, setIsMuted] = useState(() => initialMuted && !isFeedSoundEnabled());
  const [isInView, setIsInView] = useState(false);
  /** The wish. The element may still be loading, or have been refused. */
  const [isPlaying, setIsPlaying] = useState(false);
  const [isWaiting, setIsWaiting] = useState(false);
  const retries = useRef(0);
  /** Where the next load begins, in seconds. */
  const startAt = useRef(initialTime);

  const start = async (element: HTMLVideoElement) => {
    if (pauseOnGlobalEvent) lastPlayed = element;
    // Two clips that came into view together have each silenced the other by now: the later one plays.
    setIsPlaying(true);
    pauseOtherFeedMedia.send(element);
    const outcome = await startPlayback(element);
    // A clip that could not be loaded is tried again, one that may not play waits for a press.
    if (outcome === 'refused' && element.paused && !element.error) setIsPlaying(false);
  };
  const startNow = useEffectEvent(start);

  const see = useEffectEvent(({ isIntersecting, intersectionRatio }: IntersectionObserverEntry, mayPlay: boolean) => {
    const isEnough = isIntersecting && intersectionRatio >= ENOUGH;
    setIsInView(isEnough);
    setIsPlaying(isEnough && mayPlay && !(pauseOnGlobalEvent && isBehindViewer()));
    if (initialMuted) setIsMuted(!isEnough || !isFeedSoundEnabled());
    if (!isEnough) startAt.current = initialTime;
  });
  useEffect(() => {
    if (box.current) return watchVisible(box.current, THRESHOLDS, (entry) => see(entry, autoPlayWhenVisible));
  }, [box, autoPlayWhenVisible]);

  const attached = isInView && (!options.deferSourceUntilPlayback || isPlaying) ? playbackSource : '';
  useEffect(() => {
    const element = video.current;
    if (!element || !attached) return;
    element.src = attached;
    return () => releaseSource(element);
  }, [video, attached]);
  useEffect(() => {
    if (video.current) prepareInline(video.current, isMuted);
  }, [video, isMuted]);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    if (attached && isPlaying) startNow(element);
    else element.pause();
  }, [video, attached, isPlaying]);

  const rest = () => {
    video.current?.pause();
    setIsPlaying(false);
  };
  useSignal(pauseAllMedia, () => pauseOnGlobalEvent && rest());
  useSignal(pauseOtherFeedMedia, (other) => pauseOnGlobalEvent && other !== video.current && rest());
  useSignal(handoffFeedMedia, (given) => {
    const element = video.current;
    if (!pauseOnGlobalEvent || !element) return;
    if (resolveMediaUrl(given?.src) !== source) return rest();
    if (isOnStage(element)) {
      feedMediaHandoffs.set(source, { currentTime: element.currentTime || 0, muted: isMuted, wasPlaying: !element.paused });
    }
    element.pause();
  });
  useSignal(resumeFeedMedia, (given) => {
    const element = video.current;
    if (!pauseOnGlobalEvent || !element || !isOnStage(element) || resolveMediaUrl(given?.src) !== source) return;
    const left = feedMediaHandoffs.get(source);
    // The viewer was turned to this clip after it had opened.
    if (!left) return setIsPlaying(isInView && autoPlayWhenVisible);
    feedMediaHandoffs.delete(source);
    prepareInline(element, left.muted);
    element.currentTime = left.currentTime;
    setIsMuted(left.muted);
    setIsPlaying(left.wasPlaying);
    if (left.wasPlaying) start(element);
  });

  const recover = useEffectEvent(() => {
    const element = video.current;
    if (!element || !attached || !isPlaying) return;
    setIsWaiting(true);
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) element.load();
    start(element);
  });
  useEffect(() => {
    const onOnline = () => recover();
    window.addEventListener('online', onOnline);
    return () => window.removeEventListener('online', onOnline);
  }, []);

  const settle = () => setIsWaiting(false);
  const wait = () => setIsWaiting(true);
  type ClipEvent = SyntheticEvent<HTMLVideoElement>;
  const goOn = ({ currentTarget: element }: ClipEvent) => {
    settle();
    if (attached && isPlaying && element.paused) startPlayback(element);
  };
  const events = {
    onWaiting: wait,
    onStalled: wait,
    onTimeUpdate: settle,
    onLoadedData: goOn,
    onCanPlay: goOn,
    onLoadedMetadata({ currentTarget: element }: ClipEvent) {
      const { videoWidth, videoHeight, duration } = element;
      if (videoWidth > 0 && videoHeight > 0) options.onAspectRatio?.(videoWidth, videoHeight);
      const from = startAt.current;
      if (from > 0 && Number.isFinite(from)) element.currentTime = Math.min(from, Math.max(0, (duration || from) - 0.1));
      settle();
    },
    onPlaying() {
      settle();
      setIsPlaying(true);
      options.onPlaybackStart?.();
    },
    // Headphones, a floating window or another clip with sound can stop this one as well. A failed load is no wish to stop.
    onPause: ({ currentTarget: element }: ClipEvent) => element.paused && !element.error && setIsPlaying(false),
    onVolumeChange: ({ currentTarget: element }: ClipEvent) => setIsMuted(element.muted),
    onError({ currentTarget: element }: ClipEvent) {
      // A released source can end in an error too.
      if (!element.hasAttribute('src')) return;
      if (!isPlaying || retries.current >= RETRIES) return settle();
      retries.current += 1;
      startAt.current = element.currentTime || startAt.current;
      setTimeout(() => {
        if (!element.hasAttribute('src')) return;
        prepareInline(element, true);
        element.load();
        startPlayback(element);
      }, RETRY_AFTER_MS);
    },
  };

  return {
    isMuted,
    isPlaying,
    isWaiting: isWaiting && isPlaying,
    events,
    toggle: () => setIsPlaying(!isPlaying),
    toggleSound() {
      const element = video.current;
      setFeedSoundEnabled(isMuted);
      setIsMuted(!isMuted);
      if (!isMuted || !element) return;
      prepareInline(element, false);
      if (isInView) start(element);
      else pauseOtherFeedMedia.send(element);
    },
  };
}

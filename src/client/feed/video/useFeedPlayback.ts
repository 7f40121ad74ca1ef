import { type RefObject, type SyntheticEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { watchVisible } from '#/client/kit/index.ts';
import { pauseRequested, prepareInline, releaseSource, startPlayback, useSignal } from '#/services/lib/index.ts';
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

/** The fraction of a video that must be visible for it to play. */
const PLAY_THRESHOLD = 0.65;
const THRESHOLDS = [0, PLAY_THRESHOLD, 0.85];

const RETRIES = 3;
const RETRY_AFTER_MS = 500;

/** The feed video that played last. */
let lastPlayed: HTMLVideoElement | undefined;

/** A repost shows the same video twice. Only the copy that played last takes part in the handoff. */
const isActiveCopy = (video: HTMLVideoElement): boolean =>
  video.hasAttribute('src') && (video === lastPlayed || video.src !== lastPlayed?.src);

/** Rotating the phone moves the feed behind an open viewer, which must not start its videos. */
const isBehindViewer = (): boolean => document.getElementById(VIEWER_ID) !== null;

interface Playback extends FeedVideoPlayerProps {
  /** The URL to load: `src` or a lower-quality version of it. */
  playbackSource: string;
}

/** Decides when a feed video loads its source, plays and is muted. */
export function useFeedPlayback(box: RefObject<HTMLElement | null>, video: RefObject<HTMLVideoElement | null>, options: Playback) {
  const { src, playbackSource, initialMuted = true, initialTime = 0, pauseOnGlobalEvent = true, autoPlayWhenVisible = true } = options;
  const source = resolveMediaUrl(src);
  const [isMuted, setIsMuted] = useState(() => initialMuted && !isFeedSoundEnabled());
  const [isInView, setIsInView] = useState(false);
  /** The intended state. The element may still be loading, or autoplay may be blocked. */
  const [isPlaying, setIsPlaying] = useState(false);
  const [isWaiting, setIsWaiting] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const retries = useRef(0);
  /** Where playback starts after the next load, in seconds. */
  const startAt = useRef(initialTime);

  const start = async (element: HTMLVideoElement) => {
    if (pauseOnGlobalEvent) lastPlayed = element;
    // Two videos that become visible together pause each other. Setting this again lets the later one play.
    setIsPlaying(true);
    pauseOtherFeedMedia.send(element);
    const outcome = await startPlayback(element);
    // A load error is retried in `onError`; blocked autoplay waits for a click.
    if (outcome === 'refused' && element.paused && !element.error) setIsPlaying(false);
  };
  const startNow = useEffectEvent(start);

  const onVisibilityChange = useEffectEvent(({ isIntersecting, intersectionRatio }: IntersectionObserverEntry, mayPlay: boolean) => {
    const isMostlyVisible = isIntersecting && intersectionRatio >= PLAY_THRESHOLD;
    setIsInView(isMostlyVisible);
    setIsPlaying(isMostlyVisible && mayPlay && !(pauseOnGlobalEvent && isBehindViewer()));
    if (initialMuted) setIsMuted(!isMostlyVisible || !isFeedSoundEnabled());
    if (!isMostlyVisible) startAt.current = initialTime;
  });
  useEffect(() => {
    if (box.current) return watchVisible(box.current, THRESHOLDS, (entry) => onVisibilityChange(entry, autoPlayWhenVisible));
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

  const pause = () => {
    video.current?.pause();
    setIsPlaying(false);
  };
  useSignal(pauseRequested, () => pauseOnGlobalEvent && pause());
  useSignal(pauseOtherFeedMedia, (other) => pauseOnGlobalEvent && other !== video.current && pause());
  useSignal(handoffFeedMedia, (detail) => {
    const element = video.current;
    if (!pauseOnGlobalEvent || !element) return;
    if (resolveMediaUrl(detail?.src) !== source) return pause();
    if (isActiveCopy(element)) {
      feedMediaHandoffs.set(source, { currentTime: element.currentTime || 0, muted: isMuted, wasPlaying: !element.paused });
    }
    element.pause();
  });
  useSignal(resumeFeedMedia, (detail) => {
    const element = video.current;
    if (!pauseOnGlobalEvent || !element || !isActiveCopy(element) || resolveMediaUrl(detail?.src) !== source) return;
    const handoff = feedMediaHandoffs.get(source);
    // No handoff exists if the user moved to this item inside the viewer.
    if (!handoff) return setIsPlaying(isInView && autoPlayWhenVisible);
    feedMediaHandoffs.delete(source);
    prepareInline(element, handoff.muted);
    element.currentTime = handoff.currentTime;
    setIsMuted(handoff.muted);
    setIsPlaying(handoff.wasPlaying);
    if (handoff.wasPlaying) start(element);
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

  const stopWaiting = () => setIsWaiting(false);
  const startWaiting = () => setIsWaiting(true);
  type ClipEvent = SyntheticEvent<HTMLVideoElement>;
  const resumeIfWanted = ({ currentTarget: element }: ClipEvent) => {
    stopWaiting();
    setHasFailed(false);
    if (attached && isPlaying && element.paused) startPlayback(element);
  };
  const events = {
    onWaiting: startWaiting,
    onStalled: startWaiting,
    onTimeUpdate: stopWaiting,
    onLoadedData: resumeIfWanted,
    onCanPlay: resumeIfWanted,
    onLoadedMetadata({ currentTarget: element }: ClipEvent) {
      const { videoWidth, videoHeight, duration } = element;
      if (videoWidth > 0 && videoHeight > 0) options.onAspectRatio?.(videoWidth, videoHeight);
      const from = startAt.current;
      if (from > 0 && Number.isFinite(from)) element.currentTime = Math.min(from, Math.max(0, (duration || from) - 0.1));
      stopWaiting();
    },
    onPlaying() {
      stopWaiting();
      setIsPlaying(true);
      options.onPlaybackStart?.();
    },
    // Unplugged headphones, picture-in-picture or another video can pause this one too. A pause caused by a load error does not count.
    onPause: ({ currentTarget: element }: ClipEvent) => element.paused && !element.error && setIsPlaying(false),
    onVolumeChange: ({ currentTarget: element }: ClipEvent) => setIsMuted(element.muted),
    onError({ currentTarget: element }: ClipEvent) {
      // Releasing the source can also fire an error.
      if (!element.hasAttribute('src')) return;
      if (!isPlaying || retries.current >= RETRIES) {
        setHasFailed(true);
        return stopWaiting();
      }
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
      if (isInView) start(element);
      else pauseOtherFeedMedia.send(element);
    },
  };
}

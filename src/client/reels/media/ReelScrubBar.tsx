/*
 * Puts a time label on the kit's `Scrubber` and seeks the reel's video while the viewer drags. The
 * label appears on hover or during a drag, and only then is the video's time copied into state.
 * `onPreview` drives a drag: it moves the video, stores the dragged time for the label and tells
 * the player whether to hold the video.
 */
import { type RefObject, useEffect, useState } from 'react';
import { Scrubber } from '#/client/kit/index.ts';
import { formatDuration, mediaDuration } from '#/services/lib/index.ts';

const ASSUMED_SECONDS = 15;
/** A looping video would jump back to its start if it were sought to its very end. */
const END_MARGIN_SECONDS = 0.05;

/**
 * With a duration of 15, a request for 15 becomes 14.95 and a negative one becomes 0.
 */
function seek(video: HTMLVideoElement, seconds: number, duration: number): void {
  video.currentTime = Math.max(0, Math.min(seconds, duration - END_MARGIN_SECONDS));
}

interface ReelScrubBarProps {
  video: RefObject<HTMLVideoElement | null>;
  /** The length to assume while the video reports none. */
  fallbackSeconds: number | undefined;
  /** The player holds the video during a drag. */
  onScrubbing(isScrubbing: boolean): void;
}

/** The progress line at the foot of the active reel. The picture follows a drag. */
export function ReelScrubBar({ video, fallbackSeconds = ASSUMED_SECONDS, onScrubbing }: ReelScrubBarProps) {
  const [{ seconds, duration }, setTime] = useState({ seconds: 0, duration: fallbackSeconds });
  const [dragSeconds, setDragSeconds] = useState<number>();
  const [isHovered, setIsHovered] = useState(false);
  const showsTime = isHovered || dragSeconds !== undefined;

  useEffect(() => {
    const element = video.current;
    // While the label is hidden nothing listens, so playback does not re-render the bar. The
    // immediate `update` replaces the time left over from the last showing.
    if (!element || !showsTime) return;
    const update = () => setTime({ seconds: element.currentTime, duration: mediaDuration(element, fallbackSeconds) });
    update();
    element.addEventListener('timeupdate', update);
    return () => element.removeEventListener('timeupdate', update);
  }, [video, showsTime, fallbackSeconds]);

  const onPreview = (target: number | undefined) => {
    const element = video.current;
    // When the drag ends the target is undefined and the video is sought to its own position, so
    // it stays where the drag left it.
    if (element) seek(element, target ?? element.currentTime, mediaDuration(element, fallbackSeconds));
    setDragSeconds(target);
    onScrubbing(target !== undefined);
  };

  // The dragged time wins, because `seconds` changes only on time updates and would trail the
  // finger. At 6 of 15 seconds the label sits at 40%, and the clamp keeps its centre 52 pixels
  // from either edge.
  const shown = dragSeconds ?? seconds;
  return (
    <div
      title="Drag to scrub video"
      onPointerEnter={() => setIsHovered(true)}
      onPointerLeave={() => setIsHovered(false)}
      className="absolute inset-x-0 bottom-[var(--bottom-stack,0px)] z-10"
    >
      <Scrubber media={video} variant="edge" fallbackSeconds={fallbackSeconds} onPreview={onPreview} />
      {showsTime && (
        <span
          aria-hidden
          style={{ left: `clamp(52px, ${(100 * shown) / duration}%, 100% - 52px)` }}
          className="glass pointer-events-none absolute bottom-6 -translate-x-1/2 rounded-full px-3 py-1.5 text-sm font-bold whitespace-nowrap tabular-nums"
        >
          {formatDuration(shown)} <span className="text-soft">/ {formatDuration(duration)}</span>
        </span>
      )}
    </div>
  );
}

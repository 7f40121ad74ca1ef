import { Play } from 'lucide-react';
import { useRef } from 'react';
import { useManagedVideo, type useZoom } from '#/client/kit/index.ts';
import { isVideoStory, type StatusStory } from './storyGroups.ts';

const DOUBLE_TAP_MS = 300;

interface StoryMediaProps {
  story: StatusStory;
  zoom: ReturnType<typeof useZoom>;
  /** False after a tap has paused the video. */
  isPlaying: boolean;
  isPaused: boolean;
  isMuted: boolean;
  onMuted(): void;
  onPlayingChange(isPlaying: boolean): void;
  onHold(isHolding: boolean): void;
}

/** A story's image or video. Holding pauses the story, a tap toggles a video, and a double tap or pinch zooms an image. */
export function StoryMedia(props: StoryMediaProps) {
  const { story, zoom, isPlaying, isPaused, isMuted, onMuted, onPlayingChange, onHold } = props;
  const isVideo = isVideoStory(story);
  const video = useManagedVideo({ src: isVideo ? story.mediaUrl : undefined, playing: !isPaused, muted: isMuted, onMuted });
  const pressedAt = useRef(0);
  const tappedAt = useRef(0);

  const tap = () => {
    const now = performance.now();
    const isDouble = now - tappedAt.current < DOUBLE_TAP_MS;
    tappedAt.current = now;
    if (isVideo && !isDouble) onPlayingChange(!isPlaying);
    if (!isVideo && isDouble) zoom.toggle();
  };
  const release = () => onHold(false);
  return (
    <button
      type="button"
      aria-label={isVideo ? (isPlaying ? 'Pause' : 'Play') : 'Zoom'}
      onPointerDown={() => {
        pressedAt.current = performance.now();
        onHold(true);
      }}
      onPointerUp={release}
      onPointerLeave={release}
      onPointerCancel={release}
      onClick={({ detail }) => {
        // Releasing a long press is not a tap. `detail` is 0 for keyboard clicks.
        if (detail === 0 || performance.now() - pressedAt.current < DOUBLE_TAP_MS) tap();
      }}
      className="absolute inset-0 grid touch-none place-items-center overflow-hidden outline-offset-[-4px]"
    >
      {isVideo ? (
        <video ref={video} loop playsInline className="size-full object-contain" />
      ) : (
        <span {...zoom.frame} className="size-full">
          <img
            src={story.mediaUrl}
            alt={story.caption ?? ''}
            draggable={false}
            referrerPolicy="no-referrer"
            style={zoom.style}
            className="size-full object-contain"
          />
        </span>
      )}
      {isVideo && !isPlaying && (
        <span className="glass absolute grid size-18 place-items-center rounded-full text-white">
          <Play aria-hidden size={32} fill="currentColor" />
        </span>
      )}
    </button>
  );
}

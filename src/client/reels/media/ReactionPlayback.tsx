/*
 * Draws a reaction over its reel and replays the layout and the pauses stored in its timeline.
 * `Recording` reports its playing time, `followTimeline` finds the event in force at that moment,
 * and the result splits in two: the frame size is kept here, while the reel's pause goes up
 * through `onReelPaused`. Where there is no camera picture, the avatar and name stand in for it.
 */
import { useState } from 'react';
import { Avatar, cx, Tag, useManagedVideo } from '#/client/kit/index.ts';
import { ReactionSticker } from '../reaction/ReactionSticker.tsx';
import type { ReactionOverlay } from '../reaction/reactionRecord.ts';

interface ReactionPlaybackProps {
  overlay: ReactionOverlay;
  isActive: boolean;
  isPlaying: boolean;
  muted: boolean;
  /** The browser refused to play with sound, so the recording plays muted. */
  onMuted(): void;
  /** Replays the pauses that the reactor made while recording. */
  onReelPaused(isPaused: boolean): void;
}

/** The reactor's recording on top of the reel: a small frame, or the whole screen where the timeline says so. */
export function ReactionPlayback({ overlay, isActive, isPlaying, muted, onMuted, onReelPaused }: ReactionPlaybackProps) {
  const { reactionVideoUrl, reactionMode, creatorAvatar, selectedSticker, timelineEvents } = overlay;
  // Only the starting value; once the recording reports its time, the timeline's events decide.
  const [isExpanded, setIsExpanded] = useState(overlay.isExpanded);
  const name = overlay.creatorName || overlay.creatorUsername;
  // False for voice recordings and for reels that are not active, which then show the avatar and
  // name.
  const hasPicture = isActive && reactionVideoUrl !== undefined && reactionMode === 'camera';

  const followTimeline = (seconds: number) => {
    // Takes the last event at or before the given time, so the events must be in ascending order
    // of `t`. With events at 0, 4 and 9, second 6 gives the one at 4. A time before the first
    // event uses the first. As each lookup starts afresh, a loop back to the beginning restores
    // the early layout too.
    const event = timelineEvents.findLast(({ t }) => t <= seconds) ?? timelineEvents[0];
    if (!event) return;
    // Time updates arrive several times a second, so the same values are set repeatedly, and
    // `onReelPaused` must tolerate that.
    setIsExpanded(event.isExpanded);
    onReelPaused(event.isReelPaused);
  };

  // Growing and shrinking change only the classes around `Recording`, which keeps its place in the
  // tree, so the video plays on without a restart.
  return (
    <div
      className={cx(
        'absolute grid place-content-center justify-items-center gap-2 overflow-hidden text-xs font-bold',
        isExpanded
          ? 'inset-0 bg-black'
          : 'top-[calc(env(safe-area-inset-top)+3.75rem)] right-17 h-44 w-32 rounded-media bg-card shadow-xl ring-2 ring-amber sm:h-48 sm:w-36',
      )}
    >
      {/* A voice recording has no picture, but still supplies the sound and drives the timeline. */}
      {isActive && reactionVideoUrl && (
        <Recording src={reactionVideoUrl} playing={isPlaying} muted={muted} onMuted={onMuted} onTime={followTimeline} />
      )}
      {!hasPicture && <Avatar src={creatorAvatar} name="Reaction Creator" size={isExpanded ? 112 : 56} />}
      {!hasPicture && (
        <span dir="auto" className="max-w-28 truncate">
          {name}
        </span>
      )}
      {isExpanded ? (
        <span className="glass absolute top-[calc(env(safe-area-inset-top)+4.125rem)] left-3 max-w-3/4 truncate rounded-full px-3 py-2">
          FULL SCREEN REACTION • {name}
        </span>
      ) : hasPicture ? (
        <span dir="auto" className="shade-up absolute inset-x-0 bottom-0 truncate px-3 pt-6 pb-2 text-center">
          {name}
        </span>
      ) : (
        <Tag variant="solid">REACTION</Tag>
      )}
      {selectedSticker && (
        <div className={cx('absolute', isExpanded ? 'top-[calc(env(safe-area-inset-top)+7.25rem)] left-4' : 'top-1.5 left-1.5')}>
          <ReactionSticker label={selectedSticker} large={isExpanded} />
        </div>
      )}
    </div>
  );
}

interface RecordingProps {
  src: string;
  playing: boolean;
  muted: boolean;
  onMuted(): void;
  onTime(seconds: number): void;
}

/**
 * Shows the picture mirrored, and loops, so the reported time can jump backwards.
 */
function Recording({ src, playing, muted, onMuted, onTime }: RecordingProps) {
  const video = useManagedVideo({ src, playing, muted, onMuted });
  return (
    <video
      ref={video}
      loop
      onTimeUpdate={({ currentTarget }) => onTime(currentTarget.currentTime)}
      className="absolute inset-0 size-full -scale-x-100 object-cover"
    />
  );
}

/*
 * Plays a video inside a circle that is itself the play button, with a ring for the progress. A
 * press only asks the element to play or pause; the icon and the ring follow the element's own
 * events, so they also stay right with autoplay.
 */
import { Pause, Play } from 'lucide-react';
import { type ComponentProps, useRef, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { VIDEO_NOTE_SECONDS } from '../settings.ts';
import { ProgressRing } from './ProgressRing.tsx';

type RoundVideoProps = Pick<ComponentProps<'video'>, 'src' | 'autoPlay' | 'loop' | 'className' | 'children'>;

/** A video note. It has its own controls, because the circle would clip the browser's. */
export function RoundVideo({ className, children, ...videoProps }: RoundVideoProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [isPlaying, setIsPlaying] = useState(false);
  const [progress, setProgress] = useState(0);
  const StateIcon = isPlaying ? Pause : Play;

  const toggle = () => {
    triggerHaptic();
    // Browsers may reject `play()`, for instance when a pause interrupts it. The icon changes only
    // on the play event, so the rejection can be ignored.
    if (isPlaying) video.current?.pause();
    else video.current?.play().catch(() => undefined);
  };
  // Recorded files can report an infinite duration, and then the note limit serves as the length.
  // With a known duration of 8 seconds, 2 seconds played give 0.25. At the end the progress
  // returns to 0, which hides the arc.
  return (
    <button
      type="button"
      aria-label={isPlaying ? 'Pause video note' : 'Play video note'}
      onClick={toggle}
      className={cx('group relative block rounded-full', className)}
    >
      <video
        ref={video}
        {...videoProps}
        playsInline
        preload="auto"
        onPlay={() => setIsPlaying(true)}
        onPause={() => setIsPlaying(false)}
        onTimeUpdate={({ currentTarget: { currentTime, duration, ended } }) =>
          setProgress(ended ? 0 : currentTime / (Number.isFinite(duration) ? duration : VIDEO_NOTE_SECONDS))
        }
        className="size-full rounded-full bg-card object-cover"
      />
      <span
        className={cx(
          'absolute inset-0 grid place-items-center rounded-full bg-black/35 transition-opacity',
          isPlaying && 'opacity-0 group-hover:opacity-100',
        )}
      >
        <StateIcon aria-hidden size={28} className="fill-white text-white" />
      </span>
      <ProgressRing share={progress} className="stroke-black/40" />
      {children}
    </button>
  );
}

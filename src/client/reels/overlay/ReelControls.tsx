import { Pause, Play, Volume2, VolumeX } from 'lucide-react';
import { useEffect, useState } from 'react';
import { cx, IconButton } from '#/client/kit/index.ts';
import { isVideoUrl, notify } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { ReelOptions } from './ReelOptions.tsx';

const CONTROLS_MS = 3500;

/** Shows the mute button for a few seconds after each tap. */
export function useControlsTimer(isActive: boolean) {
  const [taps, setTaps] = useState(0);
  if (!isActive && taps > 0) setTaps(0);
  useEffect(() => {
    if (taps === 0) return;
    const timer = setTimeout(() => setTaps(0), CONTROLS_MS);
    return () => clearTimeout(timer);
  }, [taps]);
  return { controlsVisible: taps > 0, showControls: () => setTaps((count) => count + 1) };
}

interface ReelControlsProps {
  reel: ReelItem;
  isOwn: boolean;
  isVideo: boolean;
  isPaused: boolean;
  isMuted: boolean;
  setMuted(muted: boolean): void;
  controlsVisible: boolean;
  showControls(): void;
  onTogglePause(): void;
}

/** Invisible, but still reachable by keyboard. */
const CONCEALED = 'opacity-0 focus-visible:opacity-100';

/** The active reel's options, mute and pause buttons. */
export function ReelControls(props: ReelControlsProps) {
  const { reel, isOwn, isVideo, isPaused, isMuted, setMuted, controlsVisible, showControls, onTogglePause } = props;
  const toggleSound = () => {
    showControls();
    setMuted(!isMuted);
    notify(isMuted ? 'Sound Unmuted' : 'Muted', 'success', { subject: 'reel-sound' });
  };
  const PauseIcon = isPaused ? Play : Pause;
  return (
    <>
      {/* Taps pass through to the reel, so that a double tap in the middle still likes it. */}
      <button
        type="button"
        aria-label={isPaused ? 'Play Reel' : 'Pause Reel'}
        onClick={onTogglePause}
        className={cx(
          'absolute inset-0 m-auto grid size-18 place-items-center rounded-full bg-black/45 transition duration-200 ease-spring',
          !(isPaused && isVideo) && `scale-75 ${CONCEALED}`,
        )}
      >
        <PauseIcon aria-hidden size={30} className="fill-white" />
      </button>
      {/* Moves down to make room for the category chips. */}
      <div
        className={cx(
          'absolute top-[calc(env(safe-area-inset-top)+0.75rem)] right-3 grid gap-2 transition-transform duration-200 ease-out',
          isPaused && 'translate-y-12',
        )}
      >
        <ReelOptions reel={reel} isOwn={isOwn} />
        {(isVideo || reel.mediaUrls.some(isVideoUrl)) && (
          <IconButton
            label={isMuted ? 'Unmute Sound' : 'Mute Sound'}
            icon={isMuted ? VolumeX : Volume2}
            iconSize={20}
            variant="glass"
            onClick={toggleSound}
            className={controlsVisible ? 'pointer-events-auto' : CONCEALED}
          />
        )}
      </div>
    </>
  );
}

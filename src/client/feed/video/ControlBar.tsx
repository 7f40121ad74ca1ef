import { Maximize, Pause, PictureInPicture2, Play, Volume2, VolumeX } from 'lucide-react';
import { type RefObject, useState } from 'react';
import { IconButton, Scrubber } from '#/client/kit/index.ts';
import { formatDuration } from '#/services/lib/index.ts';
import { useClipText } from './useClipText.ts';

const RATES = [1, 1.25, 1.5, 2];

interface ControlBarProps {
  clip: RefObject<HTMLVideoElement | null>;
  /** The element that goes fullscreen: the video together with its controls. */
  box: RefObject<HTMLElement | null>;
  isPlaying: boolean;
  onToggle(): void;
  isMuted: boolean;
  onToggleSound(): void;
}

/** The full controls along the bottom of a video. */
export default function ControlBar({ clip, box, isPlaying, onToggle, isMuted, onToggleSound }: ControlBarProps) {
  const remaining = useClipText(clip, (now, duration) => (duration ? `-${formatDuration(duration - now)}` : formatDuration(now)));
  const [rate, setRate] = useState(1);
  const changeRate = () => {
    const next = RATES[(RATES.indexOf(rate) + 1) % RATES.length] ?? 1;
    setRate(next);
    // `load()` resets the rate to `defaultPlaybackRate`, so set both.
    if (clip.current) Object.assign(clip.current, { defaultPlaybackRate: next, playbackRate: next });
  };
  return (
    <div className="absolute inset-x-0 bottom-0 z-10 px-3 pb-[calc(env(safe-area-inset-bottom)+4px)]">
      <Scrubber media={clip} className="-mb-2.5" />
      <div className="flex items-center gap-1">
        <IconButton label={isPlaying ? 'Pause' : 'Play'} icon={isPlaying ? Pause : Play} onClick={onToggle} />
        <span className="mr-auto text-sm font-bold text-white tabular-nums">{remaining}</span>
        <button
          type="button"
          title="Playback speed"
          aria-label={`Playback speed, ${rate}x`}
          onClick={changeRate}
          className="h-11 min-w-11 rounded-full px-2 text-sm font-bold text-white tabular-nums hover:bg-white/8"
        >
          {rate}x
        </button>
        <IconButton label={isMuted ? 'Unmute' : 'Mute'} icon={isMuted ? VolumeX : Volume2} onClick={onToggleSound} />
        {document.fullscreenEnabled && (
          <IconButton label="Toggle Fullscreen" icon={Maximize} iconSize={20} onClick={() => toggleFullScreen(box.current)} />
        )}
        {document.pictureInPictureEnabled && (
          <IconButton
            label="Picture-in-picture"
            icon={PictureInPicture2}
            iconSize={20}
            onClick={() => togglePictureInPicture(clip.current)}
          />
        )}
      </div>
    </div>
  );
}

function toggleFullScreen(box: HTMLElement | null): void {
  const request = document.fullscreenElement ? document.exitFullscreen() : box?.requestFullscreen();
  request?.catch(() => undefined);
}

async function togglePictureInPicture(clip: HTMLVideoElement | null): Promise<void> {
  try {
    if (document.pictureInPictureElement) await document.exitPictureInPicture();
    else await clip?.requestPictureInPicture();
  } catch (error) {
    console.error('PIP error:', error);
  }
}

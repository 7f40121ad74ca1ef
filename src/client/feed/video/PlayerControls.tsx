import { Maximize2, Volume2, VolumeX } from 'lucide-react';
import type { RefObject } from 'react';
import { IconButton } from '#/client/kit/index.ts';
import { formatDuration } from '#/services/lib/index.ts';
import { useClipText } from './useClipText.ts';

interface SoundButtonProps {
  isMuted: boolean;
  onToggle(): void;
  className?: string;
}

const SoundButton = ({ isMuted, onToggle, className }: SoundButtonProps) => (
  <IconButton
    label={isMuted ? 'Unmute' : 'Mute'}
    icon={isMuted ? VolumeX : Volume2}
    iconSize={18}
    variant="glass"
    onClick={onToggle}
    className={className}
  />
);

interface CompactControlsProps {
  clip: RefObject<HTMLVideoElement | null>;
  isMuted: boolean;
  onToggleSound(): void;
  onExpand?(): void;
}

/** The time label and buttons over a video in the feed. */
export function CompactControls({ clip, isMuted, onToggleSound, onExpand }: CompactControlsProps) {
  const time = useClipText(clip, (now, duration) => (duration ? `${formatDuration(now)} / ${formatDuration(duration)}` : ''));
  return (
    <>
      {time && (
        <p className="glass pointer-events-none absolute bottom-4.5 left-3 rounded-full px-2.5 py-1 text-xs font-bold text-white tabular-nums">
          {time}
        </p>
      )}
      <div className="absolute right-2 bottom-(--controls-bottom,8px) flex gap-2">
        <SoundButton isMuted={isMuted} onToggle={onToggleSound} />
        {onExpand && <IconButton label="Expand to Full View" icon={Maximize2} iconSize={18} variant="glass" onClick={onExpand} />}
      </div>
    </>
  );
}

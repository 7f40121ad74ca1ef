import { ChevronRight, Lock, Pause, Play, Volume2, VolumeX } from 'lucide-react';
import { type SyntheticEvent, useState } from 'react';
import { LevelMeter } from '#/client/common/LevelMeter.tsx';
import { Avatar, cx, IconButton, MediaThumb, Scrubber, useManagedVideo, VerifiedBadge } from '#/client/kit/index.ts';
import { formatDuration, knownPicture, notify } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import type { ReelSound } from './reelSound.ts';

/** Shown until the real duration is known. */
const DEFAULT_SECONDS = 15;
const METER = { delays: [0, 300, 150, 450], cycle: 1200 };

const announce = (text: string) => notify(text, 'success', { subject: 'sound playback' });

interface SoundPlayerProps {
  sound: ReelSound;
  videoCount: number;
  onOpenCreator(): void;
}

/** The sound's cover, title and creator, with a player that uses the reel's video file as its audio source. */
export function SoundPlayer({ sound, videoCount, onOpenCreator }: SoundPlayerProps) {
  const creator = sound.originalCreator;
  const [isPlaying, setPlaying] = useState(false);
  const [isMuted, setMuted] = useState(false);
  const [time, setTime] = useState({ position: 0, duration: 0 });
  const media = useManagedVideo({
    src: resolveMediaUrl(sound.audioUrl || sound.videoUrl),
    playing: isPlaying,
    muted: isMuted,
    onMuted: () => setMuted(true),
    onBlocked: () => setPlaying(false),
  });
  const readTime = ({ currentTarget: { currentTime, duration, ended } }: SyntheticEvent<HTMLVideoElement>) =>
    setTime({ position: ended ? 0 : currentTime, duration: Number.isFinite(duration) ? duration : 0 });
  const toggle = () => {
    if (isPlaying) announce('Audio paused');
    setPlaying(!isPlaying);
  };
  const PlayIcon = isPlaying ? Pause : Play;

  return (
    <>
      <video
        ref={media}
        hidden
        preload="auto"
        onPlay={({ currentTarget }) => currentTarget.error || announce('Playing original audio track')}
        onTimeUpdate={readTime}
        onLoadedMetadata={readTime}
        onEnded={() => setPlaying(false)}
      />
      <div className="flex items-center justify-between gap-3 text-xs font-bold">
        <p className="flex items-center gap-2 text-soft">
          <span className={cx('size-2 rounded-full bg-amber', isPlaying && 'motion-safe:animate-pulse')} />
          Original Audio Track
        </p>
        {sound.allowSoundReuse ? (
          <p className="text-green">Available for Reuse</p>
        ) : (
          <p className="flex items-center gap-1 text-muted">
            <Lock aria-hidden size={12} /> Reuse Off
          </p>
        )}
      </div>

      <div className="mt-4 flex items-center gap-4">
        <button
          type="button"
          aria-label={isPlaying ? 'Pause sound' : 'Play sound'}
          onClick={toggle}
          className="relative shrink-0 rounded-media"
        >
          <MediaThumb
            src={knownPicture(sound.artworkUrl || creator.avatar) ?? ''}
            kind="image"
            className="size-28 rounded-media ring-1 ring-hairline"
          />
          <span className="glass absolute inset-0 m-auto grid size-11 place-items-center rounded-full text-white">
            <PlayIcon aria-hidden size={18} className="fill-white" />
          </span>
          {isPlaying && <LevelMeter {...METER} className="absolute bottom-2.5 left-3" />}
        </button>
        <div className="min-w-0">
          <h3 dir="auto" className="line-clamp-2 text-xl font-extrabold text-white">
            {sound.title}
          </h3>
          <button
            type="button"
            onClick={onOpenCreator}
            className="flex min-h-11 max-w-full items-center gap-2 rounded-full font-bold text-soft"
          >
            <Avatar src={creator.avatar} size={24} />
            <span dir="auto" className="truncate">
              {creator.name}
            </span>
            {creator.isVerified && <VerifiedBadge size={15} />}
            <ChevronRight aria-hidden size={16} className="shrink-0 text-muted" />
          </button>
          <p className="text-xs text-muted">{videoCount > 1 ? `${videoCount} videos` : '1 video'} • Original Audio Track</p>
        </div>
      </div>

      <div className="mt-5 rounded-media bg-card px-3 pt-3 pb-1">
        <div className="flex items-center gap-3">
          <IconButton
            label={isPlaying ? 'Pause' : 'Play'}
            icon={PlayIcon}
            iconSize={20}
            variant="accent"
            onClick={toggle}
            className="[&_svg]:fill-ink"
          />
          <p className="flex-1 text-sm font-bold text-white tabular-nums">
            {formatDuration(time.position)} / {formatDuration(time.duration || DEFAULT_SECONDS)}
          </p>
          <LevelMeter {...METER} active={isPlaying} />
          <IconButton
            label={isMuted ? 'Unmute' : 'Mute'}
            icon={isMuted ? VolumeX : Volume2}
            variant="faint"
            onClick={() => setMuted(!isMuted)}
          />
        </div>
        <Scrubber media={media} className="mx-2" />
      </div>
    </>
  );
}

import { Play, Volume2, VolumeX } from 'lucide-react';
import { type RefObject, useState } from 'react';
import { cx, IconButton, useManagedVideo, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { isVideoUrl } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { resolveMediaUrl, stillBeside } from '#/services/videoSource.ts';
import { LoadingMedia } from '../card/LoadingMedia.tsx';

/** Stills that some card has already shown: they come back without a shimmer. */
const loadedPosterUrls = new Set<string>();

/** The still of a reel, else the one that is expected beside its clip. */
export function reelPoster({ posterUrl, videoUrl }: Pick<ReelItem, 'posterUrl' | 'videoUrl'>): string {
  if (posterUrl && !/^(blob:|data:video\/)|\.mp4$/i.test(posterUrl)) return resolveMediaUrl(posterUrl);
  return stillBeside(videoUrl);
}

export const isReelClip = (url: string): boolean => isVideoUrl(url) || url.includes('video');

interface ReelClipProps {
  reel: ReelItem;
  /** The card around it, which has to be on screen for the clip to play. */
  card: RefObject<HTMLElement | null>;
  onSeen(): void;
  onInView(isInView: boolean): void;
}

/** The clip of a suggested reel. With the data saver on it stays at its still. */
export function ReelClip({ reel, card, onSeen, onInView }: ReelClipProps) {
  const isSaving = useDataSaver();
  const [isMuted, setIsMuted] = useState(true);
  const [isLoaded, setIsLoaded] = useState(false);
  /** Another clip with sound has stopped this one. */
  const [isStopped, setIsStopped] = useState(false);
  const isInView = useVisible(card, {
    share: 0.65,
    thresholds: [0, 0.65, 0.85],
    onReport({ isIntersecting, intersectionRatio }) {
      const isEnough = isIntersecting && intersectionRatio >= 0.65;
      onInView(isEnough);
      if (!isEnough) return;
      setIsStopped(false);
      onSeen();
    },
  });
  const video = useManagedVideo({
    src: isInView && !isSaving ? resolveMediaUrl(reel.videoUrl) : undefined,
    playing: isInView && !isStopped,
    muted: isMuted,
    onMuted: () => setIsMuted(true),
  });

  const poster = reelPoster(reel);
  const [posterState, setPosterState] = useState(() => (loadedPosterUrls.has(poster) ? 'shown' : poster ? 'loading' : 'missing'));
  const showPoster = () => {
    loadedPosterUrls.add(poster);
    setPosterState('shown');
  };
  const isBlank = posterState === 'missing' && isSaving;
  return (
    <>
      {!isLoaded && posterState !== 'shown' && !isBlank && <LoadingMedia />}
      {posterState !== 'missing' && (
        <img
          ref={(picture) => {
            if (posterState === 'loading' && picture?.complete && picture.naturalWidth > 0) showPoster();
          }}
          src={poster}
          alt="Reel thumbnail"
          loading={isInView ? 'eager' : 'lazy'}
          decoding="async"
          referrerPolicy="no-referrer"
          draggable={false}
          onLoad={showPoster}
          onError={() => setPosterState('missing')}
          className="absolute inset-0 size-full object-cover"
        />
      )}
      <video
        ref={video}
        poster={(isInView && posterState === 'shown' && poster) || undefined}
        loop
        playsInline
        preload="none"
        draggable={false}
        onLoadedData={() => setIsLoaded(true)}
        onPause={({ currentTarget }) => currentTarget.paused && setIsStopped(true)}
        onVolumeChange={({ currentTarget }) => setIsMuted(currentTarget.muted)}
        className="absolute inset-0 size-full object-cover"
      />
      <span
        className={cx(
          'pointer-events-none absolute inset-0 grid place-items-center transition-opacity duration-200',
          !isBlank && 'opacity-0 group-hover:opacity-100',
        )}
      >
        <span className="glass pointer-coarse:backdrop-filter-none grid size-16 place-items-center rounded-full text-white">
          <Play aria-hidden size={28} className="translate-x-0.5 fill-current" />
        </span>
      </span>
      <IconButton
        label={isMuted ? 'Unmute' : 'Mute'}
        icon={isMuted ? VolumeX : Volume2}
        iconSize={18}
        variant="glass"
        onClick={() => {
          setIsMuted(!isMuted);
          setIsStopped(false);
        }}
        className="absolute top-3 right-3 z-10"
      />
    </>
  );
}

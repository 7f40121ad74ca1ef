import { Play, Volume2, VolumeX } from 'lucide-react';
import { type RefObject, useState } from 'react';
import { cx, IconButton, useManagedVideo, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import type { ReelItem } from '#/services/records.ts';
import { defaultPosterUrl, resolveMediaUrl } from '#/services/videoSource.ts';
import { LoadingMedia } from '../card/LoadingMedia.tsx';
import { PLAY_THRESHOLD, useTurnToPlay } from './useTurnToPlay.ts';
import { VideoFailure } from './VideoFailure.tsx';

/** Posters that have loaded on this page. They are shown again without a placeholder. */
const loadedPosterUrls = new Set<string>();

/** The reel's poster, or else the URL where a poster is expected next to its video. */
export function reelPoster({ posterUrl, videoUrl }: Pick<ReelItem, 'posterUrl' | 'videoUrl'>): string {
  if (posterUrl && !/^(blob:|data:video\/)|\.mp4$/i.test(posterUrl)) return resolveMediaUrl(posterUrl);
  return defaultPosterUrl(videoUrl);
}

interface ReelClipProps {
  reel: ReelItem;
  /** The video plays only while most of this element is visible. */
  card: RefObject<HTMLElement | null>;
  onSeen(): void;
  onInView(isInView: boolean): void;
}

/** The video of a suggested reel. With the data saver on, only the poster is shown. */
export function ReelClip({ reel, card, onSeen, onInView }: ReelClipProps) {
  const isDataSaverOn = useDataSaver();
  const [isMuted, setIsMuted] = useState(true);
  const [isLoaded, setIsLoaded] = useState(false);
  const [isPaused, setIsPaused] = useState(true);
  const isInView = useVisible(card, {
    ratio: PLAY_THRESHOLD,
    onIntersect({ isIntersecting, intersectionRatio }) {
      const isMostlyVisible = isIntersecting && intersectionRatio >= PLAY_THRESHOLD;
      onInView(isMostlyVisible);
      if (isMostlyVisible) onSeen();
    },
  });
  const { isTurn, shouldPlay, take } = useTurnToPlay(card, !isDataSaverOn);
  const video = useManagedVideo({
    src: isInView && !isDataSaverOn ? resolveMediaUrl(reel.videoUrl) : undefined,
    playing: shouldPlay,
    muted: isMuted,
    onMuted: () => setIsMuted(true),
  });

  const poster = reelPoster(reel);
  const [posterState, setPosterState] = useState(() => (loadedPosterUrls.has(poster) ? 'shown' : poster ? 'loading' : 'missing'));
  const showPoster = () => {
    loadedPosterUrls.add(poster);
    setPosterState('shown');
  };
  const isBlank = posterState === 'missing' && isDataSaverOn;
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
        onPlay={() => setIsPaused(false)}
        onPause={() => setIsPaused(true)}
        onVolumeChange={({ currentTarget }) => setIsMuted(currentTarget.muted)}
        className="absolute inset-0 size-full object-cover"
      />
      <span
        className={cx(
          'pointer-events-none absolute inset-0 grid place-items-center transition-opacity delay-150 duration-200',
          // A video that does not start by itself needs a tap.
          !isDataSaverOn && !(isTurn && isPaused) && 'opacity-0 group-hover:opacity-100',
        )}
      >
        <span className="glass pointer-coarse:backdrop-filter-none grid size-16 place-items-center rounded-full text-white">
          <Play aria-hidden size={28} className="translate-x-0.5 fill-current" />
        </span>
      </span>
      <VideoFailure video={video} />
      {!isDataSaverOn && (
        <IconButton
          label={isMuted ? 'Unmute' : 'Mute'}
          icon={isMuted ? VolumeX : Volume2}
          iconSize={18}
          variant="glass"
          onClick={() => {
            setIsMuted(!isMuted);
            take();
          }}
          className="absolute top-3 right-3 z-10"
        />
      )}
    </>
  );
}

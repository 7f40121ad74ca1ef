/*
 * Lays a reel's photos and videos side by side in a strip and slides it to the current one.
 * `useSlides` supplies the index and the drag offset that place the strip, and takes changes from
 * swipes, arrows and dots. For each position `renderSlide` chooses between a playing video, a
 * still picture and a placeholder icon. A playing slide goes through `FeedVideo`, with
 * `useManagedVideo` and `usePlaybackRecovery` both working on that one element.
 */
import { ChevronLeft, ChevronRight, Play } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { FailedMedia } from '#/client/feed/index.ts';
import { cx, IconButton, useManagedVideo } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { readLocalMedia } from '#/services/device/localMedia.ts';
import { isVideoUrl } from '#/services/lib/index.ts';
import { dataSaverUrl, resolveMediaUrl } from '#/services/videoSource.ts';
import { Ambient } from './Ambient.tsx';
import { FeedVideo } from './FeedVideo.tsx';
import type { ReelMediaProps } from './ReelVideoPlayer.tsx';
import { usePlaybackRecovery } from './usePlaybackRecovery.ts';
import { useSlides } from './useSlides.ts';

/**
 * Narrow screens do without the arrows and keep swiping and the dots.
 */
const ARROW = 'absolute top-1/3 max-sm:hidden';

/** The URL of a file that was just picked does not reveal its kind. */
function isVideoSlide(url: string): boolean {
  // The type recorded for a local file wins; the URL is judged only when there is none.
  const { type } = readLocalMedia(url);
  return type ? type === 'video' : isVideoUrl(url);
}

/** A reel of one photo or of several slides. Only the current slide of the active reel can have the video element. */
export function PhotoReelViewer(props: ReelMediaProps) {
  const { reel, isActive, isMinimized } = props;
  const { mediaUrls, posterUrl, videoUrl } = reel;
  // Without media URLs the poster becomes the only slide, or the video if there is no poster.
  // Entries that resolve to nothing are dropped, so the list can end up empty; `current` is then
  // undefined and only the blurred background remains.
  const slides = (mediaUrls.length > 0 ? mediaUrls : [posterUrl || videoUrl]).map(resolveMediaUrl).filter(Boolean);
  const isCarousel = slides.length > 1;
  // The second argument is false for a single slide and for a reel that is not active.
  const { index, offset, goTo, dragHandlers } = useSlides(slides.length, isActive && isCarousel);
  const current = slides[index];
  const fit = cx('pointer-events-none size-full', isMinimized ? 'object-cover' : 'object-contain');

  const renderSlide = (url: string, position: number) => {
    const isVideo = isVideoSlide(url);
    if (isVideo && isActive && position === index)
      return <VideoSlide {...props} url={url} rendition={reel.renditions?.[position]} className={fit} />;
    // The reel's poster is that of its first item.
    const picture = isVideo ? position === 0 && posterUrl : url;
    // Reached by a video that is not playing and has no still, such as any video after the first
    // position.
    if (!picture) return <Play aria-hidden size={40} className="m-auto fill-current text-white/40" />;
    // With slide 2 current, positions 0 to 3 load eagerly and the rest lazily, so the next picture
    // is requested before the viewer swipes to it.
    const loading = position <= index + 1 ? 'eager' : 'lazy';
    return <PictureSlide src={picture} alt={`Slide ${position + 1}`} loading={loading} className={fit} />;
  };

  // Each slide is as wide as the viewer, so index 2 with a drag of -40 pixels gives `-200% +
  // -40px`. The transition is off while an offset exists, because the strip would otherwise lag
  // behind the finger; once the offset is gone, the strip glides into place.
  return (
    <div {...dragHandlers} className="absolute inset-0 touch-pan-y overflow-clip">
      <Ambient src={current && !isVideoSlide(current) ? current : posterUrl} />
      <div
        className={cx('relative flex h-full', offset === undefined && 'transition-[translate] duration-300 ease-out')}
        style={{ translate: `calc(${-100 * index}% + ${offset ?? 0}px)` }}
      >
        {slides.map((url, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: slides never move, and a URL may appear twice
          <div key={position} aria-hidden={position !== index} className="relative flex w-full shrink-0">
            {renderSlide(url, position)}
          </div>
        ))}
      </div>
      {!isCarousel && <span className="sr-only">Single photo reel</span>}
      {isCarousel && !isMinimized && (
        <>
          <SlideDots count={slides.length} index={index} onSelect={goTo} />
          {index > 0 && (
            <IconButton
              label="Previous image"
              icon={ChevronLeft}
              variant="glass"
              onClick={() => goTo(index - 1)}
              className={cx(ARROW, 'left-3')}
            />
          )}
          {index < slides.length - 1 && (
            <IconButton
              label="Next image"
              icon={ChevronRight}
              variant="glass"
              onClick={() => goTo(index + 1)}
              className={cx(ARROW, 'right-3')}
            />
          )}
        </>
      )}
    </div>
  );
}

/**
 * A failed picture is replaced by the notice for as long as this component stays mounted, without
 * another attempt.
 */
function PictureSlide({ alt, ...rest }: ComponentProps<'img'>) {
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed) return <FailedMedia kind="picture" />;
  return <img {...rest} alt={alt} referrerPolicy="no-referrer" onError={() => setHasFailed(true)} />;
}

interface VideoSlideProps extends ReelMediaProps {
  url: string;
  /** The URL of the 480p rendition. */
  rendition?: string;
  className: string;
}

function VideoSlide(props: VideoSlideProps) {
  const { reel, isPaused, muted, isMinimized, onMuted, onBlocked, url, rendition, className } = props;
  // The hook runs on each render; only the choice of URL depends on its answer.
  const src = useDataSaver() ? dataSaverUrl(url, rendition) : url;
  const video = useManagedVideo({ src, playing: !isPaused, muted, onMuted, onBlocked });
  // Recovery gets the same playing and muted values as `useManagedVideo`, so the two do not pull
  // the element in different directions. Change them together.
  const { hasFailed } = usePlaybackRecovery(video, { playing: !isPaused, muted, isCovered: isMinimized, onMuted });
  return (
    <>
      <FeedVideo ref={video} reelId={reel.id} className={className} />
      {hasFailed && <FailedMedia kind="video" />}
    </>
  );
}

/**
 * Jumps straight to a position, whereas the arrows move by one and disappear at either end.
 */
function SlideDots({ count, index, onSelect }: { count: number; index: number; onSelect(index: number): void }) {
  return (
    <div data-own-press className="absolute bottom-[var(--bottom-stack,0px)] left-1/2 z-10 flex -translate-x-1/2">
      {Array.from({ length: count }, (_, position) => position).map((position) => (
        <button
          key={position}
          type="button"
          aria-label={`Go to slide ${position + 1}`}
          aria-current={position === index}
          onClick={() => onSelect(position)}
          className="grid size-6 place-items-center rounded-full -outline-offset-2"
        >
          <span className={cx('h-1.5 rounded-full', position === index ? 'w-5 bg-white' : 'w-1.5 bg-white/50')} />
        </button>
      ))}
    </div>
  );
}

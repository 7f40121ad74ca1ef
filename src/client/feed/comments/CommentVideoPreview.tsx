/*
 * Previews a comment's video in a box fitted to its shape. Visibility and the data saver setting
 * decide whether the managed video gets a source; once frames load, their size and length are read
 * and a still may be captured as the poster. A single tap or Enter opens the lightbox, and a
 * double tap likes.
 */
import { Play } from 'lucide-react';
import { useRef, useState } from 'react';
import { burstLike } from '#/client/common/creatorLike/animateLike.ts';
import { drawFrame, useManagedVideo, useObjectUrl, usePress, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { resolveMediaUrl, toVideoSource } from '#/services/videoSource.ts';

interface VideoMetadata {
  ratio: number;
  seconds: number;
}

/** The box size for a portrait, landscape or square aspect ratio. */
function sizeOf(ratio = 1): { width: string; maxHeight: string } {
  // Both limits belong to the square case. A 1080 by 1920 video has ratio 0.56 and is portrait,
  // 1920 by 1080 has 1.78 and is landscape, and exactly 0.85 or 1.25 is square. Before the
  // metadata is known, the default of 1 applies.
  if (ratio < 0.85) return { width: 'min(195px, 56vw)', maxHeight: 'min(320px, 42vh)' };
  if (ratio > 1.25) return { width: 'min(285px, 76vw)', maxHeight: '170px' };
  return { width: 'min(215px, 60vw)', maxHeight: '215px' };
}

/**
 * Used for the double-tap window and for the delay of a single tap alike. A shorter delay could
 * open the lightbox before the second tap of a like arrives.
 */
const DOUBLE_TAP_MS = 260;
const POSTER_SIZE = 480;

interface CommentVideoPreviewProps {
  src: string;
  poster?: string;
  onDoubleTap(x: number, y: number): void;
  onOpenLightbox(url: string): void;
}

/** Plays muted while visible, and releases its source when scrolled out of view. */
export function CommentVideoPreview({ src, poster, onDoubleTap, onOpenLightbox }: CommentVideoPreviewProps) {
  const box = useRef<HTMLDivElement>(null);
  const [metadata, setMetadata] = useState<VideoMetadata>();
  const [frame, setFrame] = useState<Blob>();
  // The captured frame outlives the video source, so the box still has a picture after scrolling
  // away.
  const frameUrl = useObjectUrl(frame);
  const isDataSaverOn = useDataSaver();
  const isVisible = useVisible(box, { ratio: 0.65, thresholds: [0, 0.65, 0.85] });
  const url = resolveMediaUrl(src);
  const isShown = isVisible && !isDataSaverOn;
  // Source and playing follow the same flag: with the data saver on, or too little of the box in
  // view, the source is undefined and nothing is loaded.
  const video = useManagedVideo({ src: isShown ? url : undefined, playing: isShown, muted: true });

  const press = usePress({
    doubleTapMs: DOUBLE_TAP_MS,
    tapDelayMs: DOUBLE_TAP_MS,
    onTap: () => onOpenLightbox(url),
    onDoubleTap(point) {
      if (box.current) burstLike(box.current, point);
      onDoubleTap(point.x, point.y);
    },
  });

  const readMetadata = (element: HTMLVideoElement) => {
    const { videoWidth, videoHeight, duration } = element;
    // Dimensions are zero until the browser knows them, and dividing them would give NaN or
    // Infinity as the ratio.
    if (!videoWidth || !videoHeight) return;
    // Duration can be NaN or Infinity, which becomes 0. The badge shows 12.9 seconds as '12s', and
    // anything that floors to 0 as 'HD'.
    setMetadata({ ratio: videoWidth / videoHeight, seconds: Number.isFinite(duration) ? Math.floor(duration) : 0 });
  };
  // Skips the capture when the comment brings its own poster or a frame is already held, as the
  // source is loaded again on each return into view.
  const capturePoster = (element: HTMLVideoElement) => {
    readMetadata(element);
    // Frames of cross-origin videos cannot be read, so those keep their default poster.
    if (!poster && !frame)
      drawFrame(element, POSTER_SIZE, 0.85).then(
        (blob) => blob && setFrame(blob),
        () => {},
      );
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a playing video does not belong inside a button element
    <div
      {...press}
      ref={box}
      role="button"
      tabIndex={0}
      title="Click to open full video"
      aria-label="Open full video"
      onKeyDown={(event) => event.key === 'Enter' && onOpenLightbox(url)}
      className="glow relative mt-1.5 cursor-pointer overflow-hidden rounded-media bg-raised"
      style={{ ...sizeOf(metadata?.ratio), aspectRatio: metadata?.ratio ?? 1 }}
    >
      {!isShown && (
        <span className="absolute inset-0 grid place-items-center">
          <span className="glass grid size-13 place-items-center rounded-full text-white">
            <Play aria-hidden size={22} className="translate-x-0.5 fill-current" />
          </span>
        </span>
      )}
      <video
        ref={video}
        loop
        preload="none"
        poster={frameUrl ?? toVideoSource(src, poster)?.posterUrl}
        onResize={(event) => readMetadata(event.currentTarget)}
        onLoadedData={(event) => capturePoster(event.currentTarget)}
        className="size-full object-cover"
      />
      <span className="glass absolute top-2 left-2 rounded-full px-2 py-0.5 text-2xs font-bold text-white tabular-nums">
        {metadata?.seconds ? `${metadata.seconds}s` : 'HD'}
      </span>
    </div>
  );
}

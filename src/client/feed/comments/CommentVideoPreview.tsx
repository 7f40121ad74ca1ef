import { Play } from 'lucide-react';
import { useRef, useState } from 'react';
import { burstLike } from '#/client/common/creatorLike/animateLike.ts';
import { drawFrame, useManagedVideo, useObjectUrl, usePress, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { resolveMediaUrl, toVideoSource } from '#/services/videoSource.ts';

interface Measures {
  ratio: number;
  seconds: number;
}

/** Room for a clip by its shape. */
function sizeOf(ratio = 1): { width: string; maxHeight: string } {
  if (ratio < 0.85) return { width: 'min(195px, 56vw)', maxHeight: 'min(320px, 42vh)' };
  if (ratio > 1.25) return { width: 'min(285px, 76vw)', maxHeight: '170px' };
  return { width: 'min(215px, 60vw)', maxHeight: '215px' };
}

const DOUBLE_TAP = 260;
const FRAME_SIDE = 480;

interface CommentVideoPreviewProps {
  src: string;
  poster?: string;
  onDoubleTap(x: number, y: number): void;
  onOpenLightbox(url: string): void;
}

/** A clip in a comment. It runs without sound while it is in view and is let go of outside. */
export function CommentVideoPreview({ src, poster, onDoubleTap, onOpenLightbox }: CommentVideoPreviewProps) {
  const box = useRef<HTMLDivElement>(null);
  const [measures, setMeasures] = useState<Measures>();
  const [frame, setFrame] = useState<Blob>();
  const still = useObjectUrl(frame);
  const isSaving = useDataSaver();
  const isVisible = useVisible(box, { share: 0.65, thresholds: [0, 0.65, 0.85] });
  const url = resolveMediaUrl(src);
  const isShown = isVisible && !isSaving;
  const video = useManagedVideo({ src: isShown ? url : undefined, playing: isShown, muted: true });

  const press = usePress({
    doubleTapMs: DOUBLE_TAP,
    tapDelayMs: DOUBLE_TAP,
    onTap: () => onOpenLightbox(url),
    onDoubleTap(point) {
      if (box.current) burstLike(box.current, point);
      onDoubleTap(point.x, point.y);
    },
  });

  const measure = (clip: HTMLVideoElement) => {
    const { videoWidth, videoHeight, duration } = clip;
    if (!videoWidth || !videoHeight) return;
    setMeasures({ ratio: videoWidth / videoHeight, seconds: Number.isFinite(duration) ? Math.floor(duration) : 0 });
  };
  const keepFrame = (clip: HTMLVideoElement) => {
    measure(clip);
    // Clips of another host cannot be read: those keep what they have.
    if (!poster && !frame)
      drawFrame(clip, FRAME_SIDE, 0.85).then(
        (drawn) => drawn && setFrame(drawn),
        () => {},
      );
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a button holds no clip that runs
    <div
      {...press}
      ref={box}
      role="button"
      tabIndex={0}
      title="Click to open full video"
      aria-label="Open full video"
      onKeyDown={(event) => event.key === 'Enter' && onOpenLightbox(url)}
      className="glow relative mt-1.5 cursor-pointer overflow-hidden rounded-media bg-raised"
      style={{ ...sizeOf(measures?.ratio), aspectRatio: measures?.ratio ?? 1 }}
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
        poster={still ?? toVideoSource(src, poster)?.posterUrl}
        onLoadedMetadata={(event) => measure(event.currentTarget)}
        onLoadedData={(event) => keepFrame(event.currentTarget)}
        className="size-full object-cover"
      />
      <span className="glass absolute top-2 left-2 rounded-full px-2 py-0.5 text-2xs font-bold text-white tabular-nums">
        {measures?.seconds ? `${measures.seconds}s` : 'HD'}
      </span>
    </div>
  );
}

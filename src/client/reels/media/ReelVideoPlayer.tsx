import { RectangleHorizontal } from 'lucide-react';
import { useState } from 'react';
import { FailedMedia } from '#/client/feed/index.ts';
import { cx, Spinner, useManagedVideo } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { mediaDuration } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { dataSaverUrl, toVideoSource } from '#/services/videoSource.ts';
import { normalizeMediaUrl } from '../reelFormat.ts';
import { Ambient } from './Ambient.tsx';
import { FeedVideo } from './FeedVideo.tsx';
import { ReelScrubBar } from './ReelScrubBar.tsx';
import { usePlaybackRecovery } from './usePlaybackRecovery.ts';

/** Nearly square videos count as landscape; 4:5 does not. */
export const isLandscape = (ratio: number): boolean => ratio >= 0.85;

/** Width divided by height according to the record, or 0 if it has neither. */
export const recordedRatio = ({ aspectRatio, videoWidth, videoHeight }: ReelItem): number =>
  aspectRatio ?? (videoWidth && videoHeight ? videoWidth / videoHeight : 0);

export interface ReelMediaProps {
  reel: ReelItem;
  isActive: boolean;
  /** Paused by the viewer, or held by something that covers the feed. */
  isPaused: boolean;
  muted: boolean;
  isMinimized: boolean;
  /** The browser refused to play with sound, so the video plays muted. */
  onMuted(): void;
  /** The browser refused to play without a tap. */
  onBlocked(): void;
}

interface ReelVideoPlayerProps extends ReelMediaProps {
  /** `duration` is 0 while it is unknown. */
  onProgress(seconds: number, duration: number): void;
  /** Without it, a landscape video has no "Full screen" button. */
  onTiltClick?(): void;
}

/** A video reel. Only the active one has the video element; the others show their poster. */
export function ReelVideoPlayer(props: ReelVideoPlayerProps) {
  const { reel, isActive, isMinimized, onTiltClick } = props;
  const [measuredRatio, setMeasuredRatio] = useState<number>();
  const ratio = measuredRatio ?? recordedRatio(reel);
  const isWide = isLandscape(ratio);
  const source = toVideoSource(reel.videoUrl, reel.posterUrl);
  const url = normalizeMediaUrl(source?.url);
  const src = useDataSaver() && isActive ? dataSaverUrl(url, reel.renditions?.[0]) : url;
  const poster = normalizeMediaUrl(source?.posterUrl) || undefined;
  const fit = cx('pointer-events-none absolute inset-0 size-full', isWide ? 'object-contain' : 'object-cover');

  return (
    <>
      {isWide && <Ambient src={poster} />}
      {/* Stays behind the video, which is transparent until its first frame. */}
      {poster && <img src={poster} alt="" className={fit} />}
      {isActive && src && <ActiveVideo key={src} {...props} src={src} className={fit} onRatio={setMeasuredRatio} />}
      {isWide && onTiltClick && !isMinimized && (
        <button
          type="button"
          title="Tilt video to full screen landscape"
          onClick={onTiltClick}
          // Just below the letterboxed video, unless the series badge and the caption would cover it there.
          style={{ top: `min(50% + min(100vw, var(--container-column)) / ${2 * ratio} + 12px, 100% - 256px - var(--bottom-stack, 0px))` }}
          className="glass touch-target absolute left-1/2 flex h-9 -translate-x-1/2 items-center gap-2 rounded-full px-4 text-sm font-bold ring-1 ring-white/20 ring-inset"
        >
          <RectangleHorizontal aria-hidden size={16} />
          Full screen
        </button>
      )}
    </>
  );
}

interface ActiveVideoProps extends ReelVideoPlayerProps {
  src: string;
  className: string;
  onRatio(ratio: number): void;
}

function ActiveVideo(props: ActiveVideoProps) {
  const { reel, src, isPaused, muted, isMinimized, className, onProgress, onRatio, onMuted, onBlocked } = props;
  const [isScrubbing, setIsScrubbing] = useState(false);
  const playing = !isPaused && !isScrubbing;
  const video = useManagedVideo({ src, playing, muted, onMuted, onBlocked });
  const { isBuffering, hasFailed } = usePlaybackRecovery(video, { playing, muted, isCovered: isMinimized, onMuted });
  const reportRatio = ({ videoWidth, videoHeight }: HTMLVideoElement) => videoHeight > 0 && onRatio(videoWidth / videoHeight);
  const reportProgress = (element: HTMLVideoElement) => onProgress(element.currentTime, mediaDuration(element, reel.durationSeconds));
  return (
    <>
      <FeedVideo
        ref={video}
        reelId={reel.id}
        onLoadedMetadataCapture={() => video.current && reportRatio(video.current)}
        onTimeUpdateCapture={() => video.current && reportProgress(video.current)}
        className={className}
      />
      {hasFailed && <FailedMedia kind="video" />}
      {isBuffering && playing && !hasFailed && (
        // The delay hides the short wait at every start.
        <div className="pointer-events-none absolute inset-0 grid place-items-center bg-black/20 transition-opacity delay-300 starting:opacity-0">
          <Spinner size={40} className="text-orange" />
        </div>
      )}
      {!isMinimized && <ReelScrubBar video={video} fallbackSeconds={reel.durationSeconds} onScrubbing={setIsScrubbing} />}
    </>
  );
}

import { Play } from 'lucide-react';
import { useRef } from 'react';
import { cx, LazyBoundary, onDemand, Spinner, usePress, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { dataSaverUrl, defaultPosterUrl, resolveMediaUrl } from '#/services/videoSource.ts';
import { FailedMedia } from '../card/FailedMedia.tsx';
import { MEDIA_FILTERS } from '../card/mediaRules.ts';
import type { FeedVideoPlayerProps } from '../types.ts';
import { CompactControls } from './PlayerControls.tsx';
import { useFeedPlayback } from './useFeedPlayback.ts';

const ControlBar = onDemand(() => import('./ControlBar.tsx'));

/** Fills its parent and autoplays while mostly visible. Only one feed video plays at a time. */
export default function FeedVideoPlayer(props: FeedVideoPlayerProps) {
  const isDataSaverOn = useDataSaver();
  const source = resolveMediaUrl(props.src);
  const playbackSource = isDataSaverOn ? dataSaverUrl(source, props.rendition) : source;
  // The key resets all playback state when the source changes.
  return <Clip key={playbackSource} {...props} playbackSource={playbackSource} isDataSaverOn={isDataSaverOn} />;
}

interface ClipProps extends FeedVideoPlayerProps {
  playbackSource: string;
  isDataSaverOn: boolean;
}

function Clip(props: ClipProps) {
  const { filter, onClick, onDoubleTap, onExpand, onAspectRatio, showScrubber = false, isDataSaverOn } = props;
  const box = useRef<HTMLDivElement>(null);
  const video = useRef<HTMLVideoElement>(null);
  const isNear = useVisible(box);
  const { isPlaying, isStopped, isMuted, isWaiting, hasFailed, events, toggle, toggleSound } = useFeedPlayback(box, video, props);
  const press = usePress({ onTap: onClick ?? toggle, onDoubleTap: onDoubleTap && (({ x, y }) => onDoubleTap(x, y)) });

  const thumbnail = props.poster ? resolveMediaUrl(props.poster) : defaultPosterUrl(props.src);
  // With the control bar the whole video is shown; in the feed it is cropped to fill the box.
  const className = cx('absolute inset-0 size-full', showScrubber ? 'object-contain' : 'object-cover');
  const style = { filter: MEDIA_FILTERS[filter ?? ''] };
  return (
    <div ref={box} className="absolute inset-0 overflow-hidden">
      {thumbnail && (
        <img
          src={thumbnail}
          alt="Video thumbnail"
          loading={isNear && !isDataSaverOn ? 'eager' : 'lazy'}
          draggable={false}
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            if (naturalWidth > 0 && naturalHeight > 0) onAspectRatio?.(naturalWidth, naturalHeight);
          }}
          onError={({ currentTarget }) => {
            currentTarget.hidden = true;
          }}
          style={style}
          className={cx(className, 'pointer-events-none')}
        />
      )}
      <video
        ref={video}
        {...events}
        poster={(isNear && thumbnail) || undefined}
        loop
        playsInline
        preload="none"
        controlsList="nodownload noremoteplayback"
        disableRemotePlayback
        draggable={false}
        style={style}
        className={className}
      />
      {hasFailed && <FailedMedia kind="video" />}
      <button
        type="button"
        aria-label={onClick ? (showScrubber ? 'Show or hide details' : 'Open video') : isPlaying ? 'Pause' : 'Play'}
        {...press}
        onContextMenu={(event) => event.preventDefault()}
        className="absolute inset-0 size-full -outline-offset-4"
      />
      {isWaiting && (
        <span className="pointer-events-none absolute inset-0 grid place-items-center text-white">
          <Spinner size={32} />
        </span>
      )}
      {isStopped && !showScrubber && (
        <span className="pointer-events-none absolute inset-0 grid place-items-center">
          <span className="glass grid size-16 place-items-center rounded-full text-white">
            <Play aria-hidden size={28} className="translate-x-0.5 fill-current" />
          </span>
        </span>
      )}
      {showScrubber ? (
        <LazyBoundary errorFallback={() => null}>
          <ControlBar clip={video} box={box} isPlaying={isPlaying} onToggle={toggle} isMuted={isMuted} onToggleSound={toggleSound} />
        </LazyBoundary>
      ) : (
        <CompactControls clip={video} isMuted={isMuted} onToggleSound={toggleSound} onExpand={onExpand} />
      )}
    </div>
  );
}

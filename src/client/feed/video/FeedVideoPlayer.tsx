import { Play } from 'lucide-react';
import { useRef } from 'react';
import { cx, Spinner, usePress, useVisible } from '#/client/kit/index.ts';
import { useDataSaver } from '#/services/dataSaverPreference.ts';
import { resolveMediaUrl, stillBeside, withMediaQuality } from '#/services/videoSource.ts';
import { MEDIA_FILTERS } from '../card/mediaRules.ts';
import type { FeedVideoPlayerProps } from '../types.ts';
import { CompactControls, ControlBar } from './PlayerControls.tsx';
import { useFeedPlayback } from './useFeedPlayback.ts';

/** A clip of the feed. It plays by itself while it is on screen, alone among its kind, and fills the box it stands in. */
export default function FeedVideoPlayer(props: FeedVideoPlayerProps) {
  const isSaving = useDataSaver();
  const source = resolveMediaUrl(props.src);
  const playbackSource = isSaving ? withMediaQuality(source, '480') : source;
  // Another clip begins with nothing of the one before.
  return <Clip key={playbackSource} {...props} playbackSource={playbackSource} isSaving={isSaving} />;
}

interface ClipProps extends FeedVideoPlayerProps {
  playbackSource: string;
  isSaving: boolean;
}

function Clip(props: ClipProps) {
  const { filter, onClick, onDoubleTap, onExpand, onAspectRatio, showScrubber = false, showPlayButton = false, isSaving } = props;
  const box = useRef<HTMLDivElement>(null);
  const video = useRef<HTMLVideoElement>(null);
  const isNear = useVisible(box);
  const { isPlaying, isMuted, isWaiting, events, toggle, toggleSound } = useFeedPlayback(box, video, props);
  const press = usePress({ onTap: onClick ?? toggle, onDoubleTap: onDoubleTap && (({ x, y }) => onDoubleTap(x, y)) });

  const thumbnail = props.poster ? resolveMediaUrl(props.poster) : stillBeside(props.src);
  // With all its controls a clip is shown whole, in the feed it fills its box.
  const look = cx('absolute inset-0 size-full', showScrubber ? 'object-contain' : 'object-cover');
  const style = { filter: MEDIA_FILTERS[filter ?? ''] };
  return (
    <div ref={box} className="absolute inset-0 overflow-hidden">
      {thumbnail && (
        <img
          src={thumbnail}
          alt="Video thumbnail"
          loading={isNear && !isSaving ? 'eager' : 'lazy'}
          draggable={false}
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            if (naturalWidth > 0 && naturalHeight > 0) onAspectRatio?.(naturalWidth, naturalHeight);
          }}
          onError={({ currentTarget }) => {
            currentTarget.hidden = true;
          }}
          style={style}
          className={cx(look, 'pointer-events-none')}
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
        className={look}
      />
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
      {showPlayButton && !isPlaying && (
        <span className="pointer-events-none absolute inset-0 grid place-items-center">
          <span className="glass grid size-16 place-items-center rounded-full text-white">
            <Play aria-hidden size={28} className="translate-x-0.5 fill-current" />
          </span>
        </span>
      )}
      {showScrubber ? (
        <ControlBar clip={video} box={box} isPlaying={isPlaying} onToggle={toggle} isMuted={isMuted} onToggleSound={toggleSound} />
      ) : (
        <CompactControls clip={video} isMuted={isMuted} onToggleSound={toggleSound} onExpand={onExpand} />
      )}
    </div>
  );
}

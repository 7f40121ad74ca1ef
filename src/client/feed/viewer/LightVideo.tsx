/*
 * Plays a landscape video in the viewer, either as a box with a bar of controls or expanded with a
 * column of buttons beside the picture. A hook owns the video element and gives the component its
 * ref, two display flags, a toggle and the event handlers to spread on it. The play flag is read
 * back from the element's events, so a pause that comes from elsewhere also reaches the button.
 * Mute and control visibility live in the caller's `state`, while the playback position is
 * exchanged through the handoff map under the resolved source URL.
 */
import { Maximize2, Minimize2, Pause, Play, Send, Volume2, VolumeX } from 'lucide-react';
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { LikeSign } from '#/client/common/creatorLike/LikeSign.tsx';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { cx, IconButton, Scrubber, Spinner, useIsPortraitScreen, usePress } from '#/client/kit/index.ts';
import { formatDuration, prepareInline, releaseSource, useSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { feedMediaHandoffs, getMediaHandoff, handoffFeedMedia } from '../card/handoff.ts';
import { MEDIA_FILTERS } from '../card/mediaRules.ts';
import { useClipText } from '../video/useClipText.ts';
import { usePauseWhileHeld } from '../video/usePauseWhileHeld.ts';
import { VideoFailure } from '../video/VideoFailure.tsx';
import type { LightVideoProps } from './types.ts';
import { viewerHandlers } from './viewerHandlers.ts';

/** A second tap within this time likes the post. */
const TAP_MS = 360;

/** Loads the video, starts at the card's position, and plays while the viewer is open. */
function useLightClip(source: string, isOpen: boolean, isMuted: boolean) {
  const video = useRef<HTMLVideoElement>(null);
  // Starts as true because opening the viewer tries to play at once. If the browser refuses, the
  // rejected `play()` corrects it.
  const [isPlaying, setIsPlaying] = useState(true);
  const [isWaiting, setIsWaiting] = useState(false);

  // Reads the element instead of flipping the flag, so repeated or unexpected events cannot put
  // the two out of step. Without an element the result is true, the same as the initial value.
  const syncPlaying = () => setIsPlaying(!video.current?.paused);
  // An effect event, so the loading effect can call it without listing it as a dependency.
  // `play()` rejects when autoplay is blocked or a pause interrupts it, and the catch then sets
  // the flag from the element.
  const play = useEffectEvent(() => void video.current?.play().catch(syncPlaying));
  usePauseWhileHeld(video);
  useSignal(handoffFeedMedia, () => {
    // Stored under the same `source` that the loading effect looks up. A different key would lose
    // the position.
    if (video.current) feedMediaHandoffs.set(source, { currentTime: video.current.currentTime, muted: isMuted });
  });
  // Declared before the loading effect. Effects run in order, so on mount the mute setting is
  // passed on before playback is first tried.
  useEffect(() => {
    if (video.current) prepareInline(video.current, isMuted);
  }, [isMuted]);
  // The source is set here and not in the markup, so nothing is loaded before the viewer opens.
  // Reopening assigns it again, which restarts loading, so the start position has to be set again
  // too.
  useEffect(() => {
    const element = video.current;
    if (!element || !isOpen) return;
    element.src = source;
    // Must follow the assignment of `src`, which resets the position. A handoff at 12.5 seconds
    // starts there, and without a handoff the video starts at 0.
    element.currentTime = getMediaHandoff(source)?.currentTime ?? 0;
    play();
    return () => element.pause();
  }, [source, isOpen]);
  // Separate from the effect above, so the source is released on unmount and not on each close.
  // The element is captured early because React has already cleared the ref when this cleanup
  // runs.
  useEffect(() => {
    const element = video.current;
    if (element) return () => releaseSource(element);
  }, []);

  const startWaiting = () => setIsWaiting(true);
  const stopWaiting = () => setIsWaiting(false);
  // `isWaiting` is combined with `isPlaying`, so a video paused while it is stalled does not keep
  // showing a spinner.
  return {
    video,
    isPlaying,
    isWaiting: isWaiting && isPlaying,
    // Branches on the displayed flag, so a click does what the button's label says. After an error
    // the flag is false, which leads to the play branch and its reload.
    toggle() {
      const element = video.current;
      if (isPlaying || !element) return element?.pause();
      // Retries after a failed load.
      if (element.error) element.load();
      element.play().catch(syncPlaying);
    },
    events: {
      onPlay: syncPlaying,
      onPause: syncPlaying,
      // Sets the flag directly, because an element whose load failed can still report `paused` as
      // false.
      onError() {
        stopWaiting();
        setIsPlaying(false);
      },
      onWaiting: startWaiting,
      onPlaying: stopWaiting,
      onTimeUpdate: stopWaiting,
    },
  };
}

/** The seek bar with its time labels. A separate component, so that dragging re-renders only this row. */
function Timeline({ clip, isRotated }: { clip: RefObject<HTMLVideoElement | null>; isRotated: boolean }) {
  const now = useClipText(clip, (time) => formatDuration(time));
  const length = useClipText(clip, (_, duration) => formatDuration(duration));
  // Undefined unless the user is dragging. The dragged time then replaces the running one, and
  // position 0 still counts as a preview because the check is against undefined.
  const [preview, setPreview] = useState<string>();
  return (
    <div className="flex items-center gap-2.5 text-xs font-bold text-white tabular-nums">
      {preview ?? now}
      <Scrubber
        media={clip}
        label="Video playback position"
        turned={isRotated}
        onPreview={(seconds) => setPreview(seconds === undefined ? undefined : formatDuration(seconds))}
        className="flex-1"
      />
      {length}
    </div>
  );
}

/** A landscape video, above the post or expanded to the full screen. Expanded on a portrait screen, it is rotated by 90 degrees. */
export function LightVideo({ viewer, state, update, isExpanded, onExpand }: LightVideoProps) {
  const { open, post, mediaIndex, mediaBoxRatio, like } = viewer;
  const { tip, share } = viewerHandlers(viewer);
  const { isMuted, areControlsShown } = state;
  const source = resolveMediaUrl(post.mediaUrls[mediaIndex]);
  // An empty result becomes undefined, which leaves out both the poster attribute and the blurred
  // backdrop.
  const poster = resolveMediaUrl(post.posterUrl) || undefined;
  const { video, isPlaying, isWaiting, toggle, events } = useLightClip(source, open, isMuted);
  // The hook stands first in the condition so that it runs on every render. Behind `isExpanded` it
  // would be skipped at times, which breaks React's rules for hooks.
  const isRotated = useIsPortraitScreen() && isExpanded;
  const surface = usePress({
    onTap: () => update({ areControlsShown: !areControlsShown }),
    onDoubleTap: like.toggleViewerLike,
    doubleTapMs: TAP_MS,
    tapDelayMs: TAP_MS,
  });

  // Built once and placed in whichever layout is shown. It changes only the state, and the effect
  // in `useLightClip` passes the value to the element.
  const sound = (
    <IconButton
      label={isMuted ? 'Unmute' : 'Mute'}
      icon={isMuted ? VolumeX : Volume2}
      iconSize={20}
      variant="glass"
      onClick={() => update({ isMuted: !isMuted })}
    />
  );
  const play = (
    <IconButton label={isPlaying ? 'Pause' : 'Play'} icon={isPlaying ? Pause : Play} iconSize={20} variant="glass" onClick={toggle} />
  );
  const tipLabel = `Tip ${post.creator.name}`;
  const tipButton = (idPrefix: string) => (
    <button
      type="button"
      title={tipLabel}
      aria-label={tipLabel}
      onClick={tip}
      className="glass grid size-11 place-items-center rounded-full"
    >
      <MetallicNairaCoin id={`${idPrefix}-${post.id}`} size={28} />
    </button>
  );

  // Container units measure the expanded section. When rotated they are swapped, as the box's
  // width then runs down the screen. In a section of 390 by 844 px, the box is 844 wide and 390
  // high before rotation, and the video's width is min(844 - 104, (390 - 24) * 16 / 9), about 651
  // px.
  const [along, across] = isRotated ? ['100cqh', '100cqw'] : ['100cqw', '100cqh'];
  // `invisible` is needed besides the opacity: transparent buttons would still take clicks and
  // keyboard focus.
  const hiddenClassName = !areControlsShown && 'invisible opacity-0';
  const fade = 'transition-[opacity,visibility] duration-200';
  return (
    <section aria-label="Video" className={cx(isExpanded && 'absolute inset-0 z-20 overflow-hidden bg-black [container-type:size]')}>
      <div
        className={cx(
          isExpanded && 'absolute top-1/2 left-1/2 flex -translate-1/2 items-center justify-center gap-4',
          isRotated && 'rotate-90',
        )}
        style={isExpanded ? { width: along, height: across } : undefined}
      >
        <div
          className={cx('relative overflow-hidden bg-black', !isExpanded && 'max-h-[max(30dvh,12.5rem)] w-full')}
          style={
            isExpanded
              ? { aspectRatio: '16 / 9', width: `min(${along} - 104px, (${across} - 24px) * 16 / 9)` }
              : { aspectRatio: mediaBoxRatio >= 0.75 ? mediaBoxRatio : '16 / 9' }
          }
        >
          {poster && !isExpanded && (
            <img src={poster} alt="" className="absolute inset-0 size-full scale-125 object-cover opacity-60 blur-2xl" />
          )}
          <video
            ref={video}
            {...events}
            // After the viewer closes, the card's resuming video mutes this one. That must not be kept as the user's choice.
            onVolumeChange={({ currentTarget: { muted } }) => open && update({ isMuted: muted })}
            poster={poster}
            loop
            playsInline
            preload="none"
            style={{ filter: MEDIA_FILTERS[post.filter ?? ''] }}
            className="absolute inset-0 size-full object-contain"
          />
          <VideoFailure video={video} />
          <button
            type="button"
            aria-label="Video controls"
            aria-pressed={areControlsShown}
            {...surface}
            className="absolute inset-0 size-full -outline-offset-4"
          />
          {isWaiting && (
            <span className="pointer-events-none absolute inset-0 grid place-items-center text-white">
              <Spinner size={32} />
            </span>
          )}
          <div
            className={cx(
              'shade-up pointer-events-none absolute inset-x-0 bottom-0 px-4 pt-6 *:pointer-events-auto',
              fade,
              hiddenClassName,
            )}
          >
            {!isExpanded && (
              <div className="flex justify-end gap-2">
                {sound}
                {play}
                <IconButton
                  label="Expand video"
                  icon={Maximize2}
                  iconSize={20}
                  variant="glass"
                  onClick={() => {
                    onExpand(true);
                    // The exit button depends on the same flag, so this makes sure it can be seen
                    // on entering the expanded view.
                    update({ areControlsShown: true });
                  }}
                />
                {tipButton('box-light-tip')}
              </div>
            )}
            <Timeline clip={video} isRotated={isRotated} />
          </div>
        </div>
        {isExpanded && (
          <div className="flex flex-col items-center gap-3">
            <div className={cx('flex flex-col gap-3', fade, hiddenClassName)}>
              <IconButton
                label="Exit landscape player"
                title="Back to Light UI"
                icon={Minimize2}
                iconSize={20}
                variant="glass"
                onClick={() => onExpand(false)}
              />
              {sound}
              {play}
            </div>
            {tipButton('box-light-landscape-tip')}
            <div className={cx('flex flex-col gap-3', fade, hiddenClassName)}>
              <button
                type="button"
                aria-label={like.liked ? 'Unlike video' : 'Like video'}
                onClick={like.toggleViewerLike}
                className="glass grid size-11 place-items-center rounded-full"
              >
                <LikeSign identity={like.identity} liked={like.liked} size={22} />
              </button>
              <IconButton label="Share video" icon={Send} iconSize={20} variant="glass" onClick={share} />
            </div>
          </div>
        )}
      </div>
    </section>
  );
}

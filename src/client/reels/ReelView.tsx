import { useRef, useState } from 'react';
import { displayCreator, isCurrentUserCreator } from '#/client/common/creatorMatch.ts';
import { cx, LazyOverlay, onDemand, useIsHeld, usePress } from '#/client/kit/index.ts';
import { notAvailable, prepareInline, startPlayback, usePoll, useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { useCurrentUserCard, useHandedness } from '#/services/state/currentUserCard.ts';
import { closeComments, openComments, openPostShare, overlays } from '#/services/state/overlays.ts';
import { isReaction } from './feedReels.ts';
import { PhotoReelViewer } from './media/PhotoReelViewer.tsx';
import { ReactionPlayback } from './media/ReactionPlayback.tsx';
import { isLandscape, ReelVideoPlayer, recordedRatio } from './media/ReelVideoPlayer.tsx';
import { ActionRail } from './overlay/ActionRail.tsx';
import { ReelControls, useControlsTimer } from './overlay/ReelControls.tsx';
import { ReelInfo } from './overlay/ReelInfo.tsx';
import { ReelSupportCard } from './overlay/ReelSupportCard.tsx';
import { refreshBookmarks, useReelBookmark } from './reelBookmarks.ts';
import { reelsScreen, setReelFlag, useReelFlag } from './reelsScreen.ts';
import { WatchNextCard } from './series/WatchNextCard.tsx';
import { useReelEnding } from './useReelEnding.ts';
import { useReelLike } from './useReelLike.ts';

const LandscapeReelPlayer = onDemand(() => import('./landscape/LandscapeReelPlayer.tsx'));

const BOOKMARK_REFRESH_MS = 10_000;
const VIDEO_TAPS = { doubleTapMs: 350, tapDelayMs: 360 };
const PHOTO_TAPS = { doubleTapMs: 300, tapDelayMs: 300 };

/** What floats above the bottom bar shortens the reel. Its media is cropped there, which keeps it from jumping to another size. */
const FULL_SIZE = 'inset-x-0 top-0 h-[calc(100%+var(--bottom-stack,0px))]';
/** Fills the space that the comments sheet leaves above itself. */
const MINIMIZED =
  'inset-x-0 top-[calc(env(safe-area-inset-top)+0.75rem)] mx-auto aspect-[9/16] h-[calc(max(30dvh,14.0625rem)-1.5rem-env(safe-area-inset-top))] overflow-hidden rounded-card ring-1 ring-white/25';

const isVideoReel = ({ videoUrl, mediaUrls, mediaType }: ReelItem): boolean =>
  Boolean(videoUrl) && mediaUrls.length <= 1 && mediaType !== 'carousel' && mediaType !== 'image';

function BookmarkRefresh({ reelId }: { reelId: string }) {
  usePoll(() => refreshBookmarks(reelId), BOOKMARK_REFRESH_MS, { whenVisible: true });
  return null;
}

/** One reel: its media, the taps on it, and everything that floats above it. */
export function ReelView({ reel, isActive }: { reel: ReelItem; isActive: boolean }) {
  const surface = useRef<HTMLElement>(null);
  const user = useCurrentUserCard();
  const isByUser = isCurrentUserCreator(reel.creator, user);
  // A guest's reaction carries the demo creator's name, but is still theirs.
  const isOwn = isByUser || isReaction(reel);
  const isLeft = useHandedness() === 'left';
  const isPausedByViewer = useReelFlag('userPausedReels', reel.id);
  const isCaptionOpen = useReelFlag('captionExpanded', reel.id);
  const isRecording = useStore(reelsScreen, (state) => state.reactionTarget !== null);
  const isPagePaused = useStore(reelsScreen, (state) => state.pageMediaPaused);
  // The recorder's own microphone does not hold the reel, which the reaction is about.
  const isHeld = useIsHeld() && !isRecording;
  const isFeedMuted = useStore(reelsScreen, (state) => state.isFeedMuted);
  /** The browser refused to play this reel with sound. */
  const [isSilenced, setSilenced] = useState(false);
  const isMuted = isFeedMuted || isSilenced;
  const isMinimized = useStore(overlays, (state) => state.commentsPost?.id === reel.id);
  const [isPausedByReaction, setPausedByReaction] = useState(false);
  /** The position at which the landscape player opened; null while it is closed. */
  const [landscapeFrom, setLandscapeFrom] = useState<number | null>(null);
  if (!isActive && landscapeFrom !== null) setLandscapeFrom(null);
  if (!isActive && isSilenced) setSilenced(false);

  const { like, likeIcon, likeByDoubleTap } = useReelLike(reel, isByUser);
  const bookmark = useReelBookmark(reel);
  const ending = useReelEnding(reel, { isActive, isOwn });
  const { controlsVisible, showControls } = useControlsTimer(isActive);

  const isVideo = isVideoReel(reel);
  const isRunning = isActive && !isPausedByViewer && !isPagePaused && !isHeld && landscapeFrom === null;
  const isPlaying = isRunning && !isPausedByReaction;
  const findVideo = () => surface.current?.querySelector<HTMLVideoElement>('video[data-reel-id]');

  const setMuted = (muted: boolean) => {
    reelsScreen.set({ isFeedMuted: muted });
    setSilenced(false);
  };
  /** Shows the play button if the browser waits for a tap. A load error is retried instead. */
  const onBlocked = () => {
    const video = findVideo();
    if (video?.paused && !video.error) setReelFlag('userPausedReels', reel.id, true);
  };
  const media = {
    reel,
    isActive,
    isMinimized,
    isPaused: !isPlaying,
    // Only one video is audible, and in a reaction that is the recording.
    muted: isMuted || isReaction(reel),
    onMuted: () => setSilenced(true),
    onBlocked,
  };
  const togglePause = () => {
    const video = findVideo();
    // A tap allows the browser to play with sound.
    setSilenced(false);
    // The browser or another video may have paused it; a tap then resumes.
    if (!isPlaying || !video?.paused || video.error) return setReelFlag('userPausedReels', reel.id);
    prepareInline(video, media.muted);
    startPlayback(video);
  };
  const press = usePress({
    ...(isVideo ? VIDEO_TAPS : PHOTO_TAPS),
    moveLimit: 10,
    onTap() {
      if (isMinimized) return closeComments();
      if (!isActive) return;
      showControls();
      togglePause();
    },
    onDoubleTap(point) {
      showControls();
      if (surface.current) likeByDoubleTap(surface.current, point);
    },
  });

  // Nobody else can open a reaction, which exists only on this device.
  const showComments = () => (isReaction(reel) ? notAvailable('send') : openComments(reel));
  const share = () => (isReaction(reel) ? notAvailable('send') : openPostShare(reel));
  const openRecorder = () => reelsScreen.set({ activeId: reel.id, reactionTarget: { reel, seconds: findVideo()?.currentTime ?? 0 } });
  const closeLandscape = (seconds: number) => {
    const video = findVideo();
    if (video) video.currentTime = seconds;
    setLandscapeFrom(null);
  };

  return (
    <article
      ref={surface}
      aria-label={`Reel by ${reel.creator.name}`}
      inert={!isActive}
      {...press}
      className="absolute inset-0 touch-manipulation select-none"
    >
      <div
        title={isMinimized ? 'Click top video to expand full screen' : undefined}
        className={cx('absolute', isMinimized ? MINIMIZED : FULL_SIZE)}
      >
        {isVideo ? (
          <ReelVideoPlayer
            {...media}
            onProgress={ending.onProgress}
            // The landscape player would hide a reaction, or the live camera. An open caption needs the button's place.
            onTiltClick={
              isReaction(reel) || isRecording || isCaptionOpen ? undefined : () => setLandscapeFrom(findVideo()?.currentTime ?? 0)
            }
          />
        ) : (
          <PhotoReelViewer {...media} />
        )}
      </div>

      <div className={cx('pointer-events-none absolute inset-0 transition-opacity duration-300', isMinimized && 'opacity-0')}>
        {isReaction(reel) && (
          <ReactionPlayback
            overlay={reel.reactionOverlay}
            isActive={isActive}
            isPlaying={isRunning}
            muted={isMuted}
            onMuted={media.onMuted}
            onReelPaused={setPausedByReaction}
          />
        )}
        <div className="shade-up absolute inset-x-0 bottom-0 h-2/5" />
        {isActive && !isRecording && (
          <ReelControls
            reel={reel}
            isOwn={isOwn}
            isVideo={isVideo}
            isMuted={isMuted}
            setMuted={setMuted}
            controlsVisible={controlsVisible}
            showControls={showControls}
            isPaused={isPausedByViewer}
            onTogglePause={togglePause}
          />
        )}
        {!isRecording && (
          <ActionRail
            reel={reel}
            like={like}
            likeIcon={likeIcon}
            bookmark={bookmark}
            onComments={showComments}
            onShare={share}
            onReact={openRecorder}
            className={cx('bottom-6', isLeft ? 'left-1.5' : 'right-1.5')}
          />
        )}
        {!isRecording && (
          <div
            className={cx(
              'absolute top-[calc(env(safe-area-inset-top)+3.75rem)] bottom-6 flex flex-col justify-end gap-3',
              isLeft ? 'right-4 left-17 sideways:left-32' : 'right-17 left-4 sideways:right-32',
            )}
          >
            {ending.isEnding && <WatchNextCard reel={reel} isAtTop={isVideo && isLandscape(recordedRatio(reel))} />}
            {ending.showsSupport && <ReelSupportCard reel={reel} onClose={ending.hideSupport} />}
            <ReelInfo reel={reel} creator={displayCreator(reel.creator, user)} isOwn={isOwn} isActive={isActive} isPlaying={isPlaying} />
          </div>
        )}
      </div>

      {isActive && !isReaction(reel) && <BookmarkRefresh reelId={reel.id} />}
      {landscapeFrom !== null && (
        <LazyOverlay onCancel={() => setLandscapeFrom(null)}>
          <LandscapeReelPlayer
            reel={reel}
            initialCurrentTime={landscapeFrom}
            isLiked={like.liked}
            isSaved={bookmark.isSaved}
            onToggleLike={like.toggle}
            onToggleSave={bookmark.toggle}
            onOpenComments={showComments}
            onShareClick={share}
            onOpenReaction={openRecorder}
            onClose={closeLandscape}
          />
        </LazyOverlay>
      )}
    </article>
  );
}

/*
 * Plays a reel in a full-screen overlay with its own controls, and hands the position reached back
 * to the caller on closing. The outer component owns the overlay and `close`, while the inner one
 * holds the state of playback, rotation and menu. Playing and muted go down to the video through
 * `useManagedVideo`, which calls back when the browser refuses; speed and seeks are written
 * straight to the element. Time comes back the other way, from media events into state. Likes,
 * saves, comments and sharing are left to the caller's callbacks.
 */
import {
  ArrowLeft,
  Bookmark,
  Ellipsis,
  Heart,
  MessageCircle,
  Minimize,
  Pause,
  Play,
  RotateCw,
  Share2,
  Video,
  Volume2,
  VolumeX,
} from 'lucide-react';
import { type SyntheticEvent, useRef, useState } from 'react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { VideoFailure } from '#/client/feed/index.ts';
import {
  Avatar,
  Button,
  cx,
  FullScreen,
  type Icon,
  IconButton,
  Scrubber,
  useIsPortraitScreen,
  useManagedVideo,
} from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { formatClockTime } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { openTip, useCanTip } from '#/services/state/tip.ts';
import { toVideoSource } from '#/services/videoSource.ts';
import { formatCompactCount } from '../reelFormat.ts';
import { useAutoHide } from './useAutoHide.ts';

/**
 * `cycleSpeed` walks this list in order and wraps at the end, so the starting speed of 1 has to
 * stay in it.
 */
const SPEEDS = [0.75, 1, 1.25, 1.5, 2];
/** Shown until the real duration is known. */
const DEFAULT_SECONDS = 15;
/**
 * In characters. A caption of exactly 30 gets no "more" button, one of 31 does.
 */
const SHORT_CAPTION = 30;

interface LandscapeReelPlayerProps {
  reel: ReelItem;
  /**
   * In seconds. It is also the position handed back if the viewer leaves before the video has
   * loaded its metadata.
   */
  initialCurrentTime: number;
  isLiked: boolean;
  isSaved: boolean;
  onToggleLike(): void;
  onToggleSave(): void;
  onOpenComments(): void;
  onShareClick(): void;
  /** Called after `onClose`, so that the reaction starts from the position reached. */
  onOpenReaction(): void;
  /** Receives the position reached, in seconds. */
  onClose(position: number): void;
}

/** Plays one reel full screen, turned sideways on a screen that is held upright. */
export default function LandscapeReelPlayer(props: LandscapeReelPlayerProps) {
  const stage = useRef<HTMLDivElement>(null);
  const close = () => {
    // The video element belongs to `Player`, so it is looked up through the stage at the moment of
    // closing.
    const video = stage.current?.querySelector('video');
    // With a `readyState` of 0 the element still reports time 0, because `resumePosition` has not
    // run yet. A reel opened at 12 seconds and closed at once therefore hands back 12, not 0.
    props.onClose(video?.readyState ? video.currentTime : props.initialCurrentTime);
  };
  return (
    <FullScreen open bare fullWidth title="Full screen reel" onClose={close}>
      <div ref={stage} className="relative size-full overflow-hidden bg-black [container-type:size]">
        <Player {...props} close={close} />
      </div>
    </FullScreen>
  );
}

/** A separate component, because the overlay mounts its children late and the video must exist when the effects run. */
function Player({ close, ...props }: LandscapeReelPlayerProps & { close(): void }) {
  const { reel, initialCurrentTime, isLiked, isSaved, onToggleLike, onToggleSave, onOpenComments, onShareClick, onOpenReaction } = props;
  const source = toVideoSource(reel.videoUrl, reel.posterUrl);
  const canTip = useCanTip(reel.creator.id);
  const [isPlaying, setPlaying] = useState(true);
  const [isMuted, setMuted] = useState(false);
  const isPortrait = useIsPortraitScreen();
  /** The orientation in which the viewer asked for the other rotation. It no longer counts once the phone is turned. */
  const [flippedIn, setFlippedIn] = useState<boolean>();
  // While `flippedIn` is undefined it equals neither true nor false, so nothing counts as flipped.
  const isFlipped = flippedIn === isPortrait;
  // On an upright phone `isPortrait` is true and nothing is flipped, so the player is rotated.
  // Pressing the rotate button stores true in `flippedIn`, and the player stands upright. Turning
  // the phone then makes `isPortrait` false, which no longer matches the stored true, so the
  // player fills the wide screen without rotation.
  const isRotated = isPortrait !== isFlipped;
  const [speed, setSpeed] = useState(1);
  // A duration of 0 means unknown, and the clock then shows `DEFAULT_SECONDS`.
  const [time, setTime] = useState({ position: initialCurrentTime, duration: 0 });
  const [scrubTime, setScrubTime] = useState<number>();
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [taps, setTaps] = useState(0);
  // `scrubTime` is defined only during a drag, so the controls cannot fade away under the viewer's
  // finger.
  const controls = useAutoHide(scrubTime !== undefined);
  // Setting state during render makes React render again at once. Without this the menu would stay
  // open behind the hidden controls and reappear with them at the next touch.
  if (isMenuOpen && !controls.isVisible) setMenuOpen(false);
  const video = useManagedVideo({
    src: source?.url,
    playing: isPlaying,
    muted: isMuted,
    // Both callbacks bring the state in line with what the browser allowed, so that the mute and
    // play buttons show what is really happening.
    onMuted: () => setMuted(true),
    onBlocked: () => setPlaying(false),
  });

  // The duration is NaN before the metadata arrives and Infinity for a stream without an end. Both
  // become 0, so neither reaches the clock.
  const readTime = ({ currentTime, duration }: HTMLVideoElement) =>
    setTime({ position: currentTime, duration: Number.isFinite(duration) ? duration : 0 });
  // Runs once the metadata is there. The time is read back after the seek, so the clock starts at
  // the resumed position without waiting for the first time update.
  const resumePosition = ({ currentTarget }: SyntheticEvent<HTMLVideoElement>) => {
    if (initialCurrentTime > 0) currentTarget.currentTime = initialCurrentTime;
    readTime(currentTarget);
  };
  const togglePlayback = () => {
    setPlaying(!isPlaying);
    // The count is the key of the flashing icon: a new number mounts a new element, which replays
    // its fade even when taps follow each other quickly. At 0 there is no icon, so opening the
    // player does not flash.
    setTaps(taps + 1);
  };
  const cycleSpeed = () => {
    // From 1 (index 1) this moves to 1.25; from 2 (index 4) the remainder of 5 by 5 is 0, which
    // wraps to 0.75. The index stays within the list, so the fallback serves the type checker.
    const next = SPEEDS[(SPEEDS.indexOf(speed) + 1) % SPEEDS.length] ?? 1;
    setSpeed(next);
    // React has no prop for the playback rate, so it is set on the element itself.
    if (video.current) video.current.playbackRate = next;
  };
  // Called with a time while the viewer drags and with undefined when the drag ends. The end does
  // not seek again; it only drops the preview and reads the element's time, so the clock carries
  // on from where the drag left it.
  const scrub = (seconds: number | undefined) => {
    setScrubTime(seconds);
    if (!video.current) return;
    if (seconds !== undefined) video.current.currentTime = seconds;
    readTime(video.current);
  };
  const react = () => {
    close();
    onOpenReaction();
  };
  // Hidden bars also stop taking pointer events. A tap where a button used to be then reaches the
  // full-size play button underneath instead of pressing something unseen.
  const bar = cx('absolute inset-x-0 px-4 transition-opacity duration-300', !controls.isVisible && 'pointer-events-none opacity-0');
  // The flash is drawn after `togglePlayback` has switched the state, so it shows the action just
  // taken: Play when the tap started the video. This is the opposite of the button's label, which
  // names what the next tap will do.
  const FlashIcon = isPlaying ? Play : Pause;
  const menu = [
    { label: 'Share', icon: Share2, onSelect: onShareClick },
    { label: 'Comments', icon: MessageCircle, onSelect: onOpenComments },
    { label: 'Exit Full screen', icon: Minimize, onSelect: close },
  ];

  // The stage is a size container, so `cqw` and `cqh` measure it and not the window. When rotated,
  // the box takes the stage's height as its width and the reverse: in a stage of 400 by 800 it is
  // 800 by 400, and a quarter turn about the centre makes it fill the stage exactly. The
  // `Scrubber` has to be told about the turn as well, because a drag along it then runs down the
  // screen.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: any input only reveals the controls
    <div
      onPointerMove={controls.show}
      onClick={controls.show}
      onKeyDown={controls.show}
      className={cx(
        '@container absolute top-1/2 left-1/2 -translate-1/2 text-white',
        isRotated ? 'h-[100cqw] w-[100cqh] rotate-90' : 'size-full',
      )}
    >
      <video
        ref={video}
        loop
        poster={source?.posterUrl || undefined}
        onLoadedMetadata={resumePosition}
        onTimeUpdate={({ currentTarget }) => readTime(currentTarget)}
        className="size-full object-contain"
      />
      <VideoFailure video={video} />
      <button type="button" aria-label={isPlaying ? 'Pause' : 'Play'} onClick={togglePlayback} className="absolute inset-0 outline-none">
        {taps > 0 && (
          <span
            key={taps}
            className="glass mx-auto grid size-18 place-items-center rounded-full opacity-0 transition-opacity delay-400 duration-300 starting:opacity-100"
          >
            <FlashIcon aria-hidden size={30} className="fill-white" />
          </span>
        )}
      </button>

      <div className={cx(bar, 'top-0 flex items-center gap-2 bg-linear-to-b from-black/80 to-transparent pt-3 pb-6')}>
        <IconButton label="Back to portrait Reels" icon={ArrowLeft} onClick={close} />
        <Byline reel={reel} />
        <IconButton
          label="Rotate screen orientation"
          icon={RotateCw}
          iconSize={20}
          pressed={isRotated}
          onClick={() => setFlippedIn(isFlipped ? undefined : isPortrait)}
          className="aria-pressed:text-amber"
        />
        <IconButton label={isMuted ? 'Unmute' : 'Mute'} icon={isMuted ? VolumeX : Volume2} onClick={() => setMuted(!isMuted)} />
        <IconButton label="Options" icon={Ellipsis} aria-expanded={isMenuOpen} onClick={() => setMenuOpen(!isMenuOpen)} />
        {/* Not the kit's menu, which is portalled and would not turn with the player. */}
        {isMenuOpen && (
          <div className="absolute top-15 right-4 z-1 flex min-w-48 flex-col rounded-media bg-raised p-1.5 shadow-2xl">
            {menu.map(({ label, icon: ItemIcon, onSelect }) => (
              <button
                key={label}
                type="button"
                onClick={() => {
                  // Choosing an entry has to close the menu here; otherwise it would stay open
                  // until the controls hide.
                  setMenuOpen(false);
                  onSelect();
                }}
                className="flex h-11 items-center gap-3 rounded-card px-3 font-semibold hover:bg-white/8"
              >
                <ItemIcon aria-hidden size={19} />
                {label}
              </button>
            ))}
          </div>
        )}
      </div>

      <div className={cx(bar, 'shade-up bottom-0 pt-8 pb-3')}>
        <div className="flex items-center gap-4 pl-2">
          <p className="shrink-0 text-xs font-bold tabular-nums">
            {formatClockTime(scrubTime ?? time.position)} / {formatClockTime(time.duration || DEFAULT_SECONDS)}
          </p>
          <Scrubber media={video} turned={isRotated} onPreview={scrub} className="flex-1" />
          <button
            type="button"
            title="Cycle playback speed"
            onClick={cycleSpeed}
            className="glass touch-target h-8 w-14 rounded-full text-xs font-bold"
          >
            {speed}x
          </button>
        </div>
        <div className="flex items-center gap-1">
          <Action label={isLiked ? 'Unlike' : 'Like'} icon={Heart} count={reel.likesCount} isOn={isLiked} onClick={onToggleLike} />
          <Action label="View Comments" icon={MessageCircle} count={reel.commentsCount} onClick={onOpenComments} />
          <Action label="Save Reel" icon={Bookmark} isOn={isSaved} onClick={onToggleSave} />
          <span className="flex-1" />
          {canTip && (
            <Button size="small" variant="accent" title="Tip Creator" onClick={() => openTip(reel.creator, reel)}>
              ₦ DASH
            </Button>
          )}
          <Action label="Share Reel" icon={Share2} count={reel.sharesCount} onClick={onShareClick} />
          <Button size="small" variant="outline" title="Reaction Camera" onClick={react}>
            <Video aria-hidden size={16} className="@max-md:hidden" />
            React
          </Button>
        </div>
      </div>
    </div>
  );
}

/**
 * The breakpoints starting with `@` measure the player and not the window, so a player turned
 * sideways on a phone counts its long side as its width. The caption and its "more" button share
 * one breakpoint and disappear together when that width is too small.
 */
function Byline({ reel: { creator, caption } }: { reel: ReelItem }) {
  const isOwn = useCurrentUserId() === creator.id;
  const [isExpanded, setExpanded] = useState(false);
  return (
    <div className="flex min-w-0 flex-1 items-center gap-3">
      <button
        type="button"
        onClick={() => openProfile(creator)}
        className="flex min-h-11 max-w-48 min-w-0 items-center gap-2 rounded-full font-bold @2xl:shrink-0"
      >
        <Avatar src={creator.avatar} person={creator.name} size={32}>
          {creator.videoAvatarUrl && (
            <AnimatedAvatar videoUrl={creator.videoAvatarUrl} imageUrl={creator.avatar} name="" className="size-full object-cover" />
          )}
        </Avatar>
        <span dir="auto" className="truncate">
          {creator.name}
        </span>
      </button>
      {!isOwn && <FollowButton accountId={creator.id} name={creator.name} onMedia className="@max-md:hidden" />}
      <p dir="auto" className={cx('min-w-0 text-sm text-soft @max-2xl:hidden', isExpanded ? 'line-clamp-4' : 'truncate')}>
        {caption}
      </p>
      {caption.length > SHORT_CAPTION && (
        <button
          type="button"
          onClick={() => setExpanded(!isExpanded)}
          className="touch-target -ml-2 shrink-0 text-sm font-bold @max-2xl:hidden"
        >
          {isExpanded ? 'less' : 'more'}
        </button>
      )}
    </div>
  );
}

interface ActionProps {
  label: string;
  icon: Icon;
  /**
   * Left out for actions without a number; a count of 0 is still shown.
   */
  count?: number;
  /**
   * Left undefined for plain actions. React then omits `aria-pressed`, so screen readers do not
   * announce them as toggles.
   */
  isOn?: boolean;
  onClick(): void;
}

function Action({ label, icon: ActionIcon, count, isOn, onClick }: ActionProps) {
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      aria-pressed={isOn}
      onClick={onClick}
      className="flex h-11 min-w-11 items-center justify-center gap-1.5 rounded-full px-2 text-sm font-bold tabular-nums transition active:scale-90"
    >
      <ActionIcon aria-hidden size={22} className={cx(isOn && 'fill-orange text-orange')} />
      {count !== undefined && formatCompactCount(count)}
    </button>
  );
}

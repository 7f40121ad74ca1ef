/*
 * Shows an ended room in a sheet with an imitation player: a timer moves a position along a fixed
 * wave, and no audio is loaded. The playback hook owns the position and the play state, and the
 * player turns them into coloured bars, a clock and skip buttons. The footer keeps a like in its
 * own state and hands sharing and deletion to roomsView. Playback and like both begin at mount, so
 * a modal that stayed mounted for another replay would carry over the old position and like.
 */
import { Heart, MessageCircle, Pause, Play, RotateCcw, RotateCw, Share2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Avatar, Button, cx, DemoNote, IconButton, Sheet, Tag, VerifiedBadge } from '#/client/kit/index.ts';
import { formatDuration, formatHandle, notify } from '#/services/lib/index.ts';
import { Aura } from './parts/Aura.tsx';
import { KeptMenu } from './parts/KeptMenu.tsx';
import type { RoomReplay } from './records.ts';
import { closeReplay, deleteReplay, shareInvitation, useRoomUser } from './roomsView.ts';
import { canManage } from './standing.ts';

/**
 * The labels of the two skip buttons spell out "15 seconds" as plain text, so they have to change
 * together with this number.
 */
const SKIP_SECONDS = 15;
/**
 * The wave is a drawing computed once, the same for every replay. A bar's start is its share of
 * the length, from 0 for the first bar to 35/36 for the last. The sine swings the height between 4
 * and 44 pixels, which fits the row's h-11 (44 pixels at the default root size). Bar 0, for
 * example, is 24 pixels high.
 */
const WAVE = Array.from({ length: 36 }, (_, bar) => ({ start: bar / 36, height: Math.sin(bar * 0.4) * 20 + 24 }));

/**
 * Paused at the beginning. This is both the state at mount and the state that playback falls back
 * to after the end.
 */
const START = { isPlaying: false, position: 0 };

/** The position moves as if the replay had sound. */
function usePlayback(durationSeconds: number) {
  // Both values share one state object, so the tick that finds the end can stop and rewind in a
  // single update.
  const [playback, setPlayback] = useState(START);
  const { isPlaying } = playback;
  // The timer depends on the play state and the length but not on the position. A seek during
  // playback therefore leaves the running timer alone, and the next tick counts on from the new
  // position.
  useEffect(() => {
    if (!isPlaying) return;
    // The updater form matters here: the interval keeps the closure of the render that started it,
    // so reading playback directly would add 1 to the same old position again and again. With a
    // length of 3 seconds the ticks give 1, 2 and 3, and the fourth returns to START, which also
    // ends the timer. The comparison is >= because a tap on a bar can set a fraction that steps
    // over the exact length.
    const tick = () =>
      setPlayback((current) => (current.position >= durationSeconds ? START : { ...current, position: current.position + 1 }));
    const timer = setInterval(tick, 1000);
    // Runs on pause, on a changed length and on unmount. Without it a second timer would run
    // beside the first after the next Play, and the position would move two seconds at a time.
    return () => clearInterval(timer);
  }, [isPlaying, durationSeconds]);
  return {
    ...playback,
    // Keeps the position, so Play after Pause goes on from the same second.
    toggle: () => setPlayback({ ...playback, isPlaying: !isPlaying }),
    // Clamps to the range from 0 to the length, so callers may pass positions outside it. In a
    // replay of 60 seconds, forward from 50 asks for 65 and gets 60, and rewind from 10 asks for
    // -5 and gets 0. Whether it is playing stays unchanged.
    seek: (position: number) => setPlayback({ ...playback, position: Math.min(durationSeconds, Math.max(0, position)) }),
  };
}

/**
 * Needs the length twice: duration is text that is shown as it stands, while durationSeconds is
 * the number used for seeking and for colouring the bars.
 */
function Player({ replay: { duration, durationSeconds } }: { replay: RoomReplay }) {
  // A bar is amber once the played share reaches its start. At 30 of 120 seconds the share is
  // 0.25, so bars 0 to 9 are amber, and at position 0 the first bar already is. A tap on bar 18 of
  // that replay seeks to 18/36 of 120, which is second 60.
  const { isPlaying, position, toggle, seek } = usePlayback(durationSeconds);
  return (
    <div className="mt-6">
      {/* Keyboard users have the buttons below. */}
      <div aria-hidden className="flex h-11 items-center">
        {WAVE.map(({ start, height }) => (
          <button
            key={start}
            type="button"
            tabIndex={-1}
            onClick={() => seek(start * durationSeconds)}
            className="grid h-full flex-1 place-items-center"
          >
            <span
              className={cx('w-1 rounded-full transition-colors', start <= position / durationSeconds ? 'bg-amber' : 'bg-white/18')}
              style={{ height }}
            />
          </button>
        ))}
      </div>
      <p className="mt-2 flex justify-between text-xs font-semibold text-muted tabular-nums">
        <span>{formatDuration(position)}</span>
        <span>{duration}</span>
      </p>
      <div className="mt-2 flex items-center justify-center gap-6">
        <IconButton label="Rewind 15 seconds" icon={RotateCcw} onClick={() => seek(position - SKIP_SECONDS)} />
        <IconButton
          label={isPlaying ? 'Pause' : 'Play'}
          icon={isPlaying ? Pause : Play}
          iconSize={28}
          variant="accent"
          onClick={toggle}
          className="size-16"
        />
        <IconButton label="Forward 15 seconds" icon={RotateCw} onClick={() => seek(position + SKIP_SECONDS)} />
      </div>
    </div>
  );
}

function Footer({ replay }: { replay: RoomReplay }) {
  const { likesCount, commentsCount } = replay;
  const user = useRoomUser();
  // The like is not written back to the replay. The number shown is likesCount plus one while this
  // is true, so 12 becomes 13 and returns to 12 when the like is taken back.
  const [isLiked, setLiked] = useState(false);
  const toggleLike = () => {
    setLiked(!isLiked);
    // isLiked still holds the value from before the tap, because setting state does not change it
    // within this render. The toast therefore appears when a like is given and not when it is
    // withdrawn.
    if (!isLiked) notify('Added to your saved audio replays', 'gold');
  };
  return (
    <div className="flex items-center gap-1">
      <Button aria-label="Like" aria-pressed={isLiked} onClick={toggleLike} className={cx('tabular-nums', isLiked && 'text-red-soft!')}>
        <Heart aria-hidden size={19} fill={isLiked ? 'currentColor' : 'none'} />
        {likesCount + (isLiked ? 1 : 0)}
      </Button>
      <span className="flex items-center gap-2 px-3 font-bold text-muted tabular-nums large-text:px-1">
        <MessageCircle role="img" aria-label="Comments" size={19} />
        {commentsCount}
      </span>
      <Button
        icon={Share2}
        onClick={() => shareInvitation(replay)}
        className="ml-auto shrink! leading-4.5 whitespace-normal! large-text:px-3"
      >
        Share Replay
      </Button>
      {canManage(replay, user) && <KeptMenu deleteLabel="Delete replay" onDelete={() => deleteReplay(replay)} />}
    </div>
  );
}

/** Plays an ended room. Mount it for each opening. */
export function RoomReplayModal({ replay, isOpen }: { replay: RoomReplay; isOpen: boolean }) {
  const { title, topic, description, host, recordedDate, peakListeners, speakers } = replay;
  return (
    <Sheet
      open={isOpen}
      onClose={closeReplay}
      title="Room Replay"
      titleHidden
      closeLabel="Close"
      background={<Aura src={host.avatar} />}
      header={
        <p className="flex items-center gap-2 pt-1.5 pr-10 text-xs font-semibold text-soft">
          <Tag>Room Replay</Tag>
          Recorded {recordedDate}
        </p>
      }
      footer={<Footer replay={replay} />}
    >
      <p className="text-xs font-bold text-amber">{topic}</p>
      <h2 dir="auto" className="mt-1 text-2xl font-extrabold text-balance text-white">
        {title}
      </h2>
      {description && (
        <p dir="auto" className="mt-1 text-soft">
          {description}
        </p>
      )}
      <div className="mt-4 flex items-center gap-3 rounded-card bg-white/6 p-3">
        <Avatar src={host.avatar} size={44} />
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-1">
            <span dir="auto" className="truncate font-bold text-white">
              {host.name}
            </span>
            {host.isVerified && <VerifiedBadge size={14} />}
          </span>
          <span className="block truncate text-sm text-muted">{formatHandle(host.username)} • Host</span>
        </span>
        <span className="text-right">
          <span className="block text-xs text-muted">Peak Listeners</span>
          <span className="font-extrabold text-white tabular-nums">{peakListeners.toLocaleString()}</span>
        </span>
      </div>
      <Player replay={replay} />
      <h3 className="mt-6 text-sm font-bold text-white">Speakers in this Session ({speakers.length})</h3>
      <ul className="mt-3 grid grid-cols-2 gap-2">
        {speakers.map(({ name, avatar, role }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and anonymous speakers share one handle
          <li key={index} className="flex min-w-0 items-center gap-2.5 rounded-full bg-white/6 py-1.5 pr-4 pl-1.5">
            <Avatar src={avatar || host.avatar} size={36} />
            <span className="min-w-0">
              <span dir="auto" className="block truncate text-left text-sm font-bold text-white">
                {name}
              </span>
              <span className="block text-2xs font-extrabold tracking-wide text-muted uppercase">{role}</span>
            </span>
          </li>
        ))}
      </ul>
      <DemoNote className="mt-5">Demonstration: rooms are not recorded, so a replay has no sound.</DemoNote>
    </Sheet>
  );
}

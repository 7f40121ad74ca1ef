/*
 * Draws one voice note as a chat bubble with a play button, a bar waveform that doubles as a
 * slider, and a speed button. The audio player supplies the time and duration. Pointer and key
 * input both go through one clamped seek, and the progress computed from the time colours the
 * bars. The speed and the id of the last started bubble live in a store shared by the bubbles, so
 * starting one note makes the others rewind once they are not playing.
 */
import { Pause, Play } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { cx, IconButton, useAudioPlayer, watchVisible } from '#/client/kit/index.ts';
import { createStore, formatDuration, useStore } from '#/services/lib/index.ts';
import type { NoteBubbleProps } from '../types.ts';
import { useMediaDuration } from '../useMediaDuration.ts';
import { secondsOf, waveformOf } from './waveform.ts';

/**
 * Used when neither the message nor the measurement gives a length: the player then works with 5
 * seconds. The label built on it stays invisible while measuring, unless the note is playing.
 */
const UNKNOWN_DURATION = '0:05';
/**
 * Shares of the whole length, not seconds: in a 40-second note one key press moves 4 seconds.
 */
const KEY_STEPS: Record<string, number> = { ArrowLeft: -0.1, ArrowRight: 0.1 };

/** Shared by all voice notes: the speed, and the bubble that was started last. */
const playback = createStore({ rate: 1, bubbleId: '' });
/**
 * Steps through 1, 1.5 and 2, then returns to 1.
 */
const nextSpeed = () => playback.set(({ rate }) => ({ rate: rate >= 2 ? 1 : rate + 0.5 }));

export function VoiceNoteBubble({ message, isMe }: NoteBubbleProps) {
  const bubble = useRef<HTMLDivElement>(null);
  const [wasSeen, setWasSeen] = useState(false);
  useEffect(() => {
    // The margin counts a bubble as seen 300px before it scrolls into view. Once seen, the effect
    // reruns: its cleanup ends the watch, and scrolling away cannot reset the flag.
    if (bubble.current && !wasSeen) return watchVisible(bubble.current, [0], ({ isIntersecting }) => setWasSeen(isIntersecting), '300px');
  }, [wasSeen]);

  // The server does not store a note's length.
  const measured = useMediaDuration(wasSeen && !message.duration ? message.audioUrl : undefined);
  // Only undefined counts as still measuring. A measured 0 ends it, and the player then falls back
  // to the assumed length.
  const isMeasuring = !message.duration && measured === undefined;
  const rate = useStore(playback, (state) => state.rate);
  const player = useAudioPlayer(message.audioUrl, measured || secondsOf(message.duration ?? UNKNOWN_DURATION), rate);
  const { playing, duration } = player;
  const total = message.duration ?? formatDuration(Math.max(1, duration));

  // A player that has not loaded its file yet does not report seeks.
  const [sought, setSought] = useState(0);
  // Set during rendering, so React renders again at once with the player's own time. The reset to
  // 0 makes the condition false and ends the loop.
  if (sought && player.time) setSought(0);
  const time = player.time || sought;
  const progress = Math.min(1, time / duration);

  const seek = (share: number) => {
    // A drag past either end is held at that end: a share of 1.2 seeks to the full duration.
    const seconds = Math.min(1, Math.max(0, share)) * duration;
    setSought(seconds);
    player.seek(seconds);
  };

  const bubbleId = useId();
  // Also true for a bubble that was never started, where rewinding does nothing because its time
  // is 0. A bubble that is still playing counts as superseded only after it has stopped.
  const isSuperseded = useStore(playback, (state) => state.bubbleId !== bubbleId) && !playing;
  // An effect event reads the latest time without making it a dependency, so the rewind runs when
  // the bubble is superseded and not on each tick of the clock.
  const rewind = useEffectEvent(() => time > 0 && seek(0));
  useEffect(() => {
    if (isSuperseded) rewind();
  }, [isSuperseded]);
  const togglePlay = () => {
    // Pausing claims the id as well, so a paused note keeps its position until another bubble is
    // started.
    playback.set({ bubbleId });
    player.toggle();
  };

  const seekToPointer = (event: PointerEvent<HTMLElement>) => {
    // Move events also arrive from a mouse that merely hovers. Capture exists only between press
    // and release, so this check limits seeking to a real drag.
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    event.stopPropagation();
    const { left, width } = event.currentTarget.getBoundingClientRect();
    // With a slider 200px wide that begins at x = 50, a pointer at x = 100 gives a share of 0.25.
    seek((event.clientX - left) / width);
  };
  const seekByKey = (event: KeyboardEvent) => {
    const step = KEY_STEPS[event.key];
    if (step) seek(progress + step);
  };
  const bars = waveformOf(message.id);

  return (
    <div
      ref={bubble}
      className={cx(
        'flex w-68 max-w-full items-center gap-2.5 rounded-media bg-raised p-2.5',
        isMe ? 'rounded-br-tail' : 'rounded-bl-tail',
      )}
    >
      <IconButton
        label={playing ? 'Pause voice note' : 'Play voice note'}
        icon={playing ? Pause : Play}
        iconSize={17}
        variant="accent"
        onClick={togglePlay}
        className="[&_svg]:fill-current"
      />
      <div className="min-w-0 flex-1">
        <div
          role="slider"
          tabIndex={0}
          title="Drag or click to seek"
          aria-label="Voice note position"
          aria-valuenow={Math.round(progress * 100)}
          aria-valuetext={`${formatDuration(time)} of ${total}`}
          onPointerDown={(event) => {
            // Must come before the seek, which returns early without capture. It also keeps the
            // drag going when the pointer leaves the slider.
            event.currentTarget.setPointerCapture(event.pointerId);
            seekToPointer(event);
          }}
          onPointerMove={seekToPointer}
          onKeyDown={seekByKey}
          className="flex h-7 cursor-pointer touch-pan-y items-center justify-between rounded-tail"
        >
          {bars.map((height, index) => (
            <span
              // biome-ignore lint/suspicious/noArrayIndexKey: the bars never reorder
              key={index}
              className={cx('w-[3px] rounded-full', progress >= (index + 1) / bars.length ? 'bg-orange' : 'bg-white/25')}
              style={{ height }}
            />
          ))}
        </div>
        <p className={cx('text-xs text-muted tabular-nums', isMeasuring && !playing && 'invisible')}>
          {playing || time > 0 ? `${formatDuration(time)} / ${total}` : total}
        </p>
      </div>
      <button
        type="button"
        title="Change playback speed"
        aria-label={`Change playback speed, now ${rate}x`}
        onClick={nextSpeed}
        className="touch-target h-7 w-10 shrink-0 rounded-full bg-white/10 text-xs font-bold text-white tabular-nums"
      >
        {rate}x
      </button>
    </div>
  );
}

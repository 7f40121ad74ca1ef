/*
 * Shows the position of a media element and lets the pointer and the arrow keys change it. Media
 * events and drags both end in `show`, which writes the `--at` variable and the ARIA values
 * straight to the slider's node; the bar and the knob take their place from that variable. While
 * `drag` is set, media events leave the display alone. A drag only moves the display and reports
 * previews: the media itself seeks once, on release.
 */
import { type KeyboardEvent, type PointerEvent, type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { formatDuration } from '#/services/lib/format.ts';
import { mediaDuration, startPlayback } from '#/services/lib/playback.ts';
import { cx } from '../helpers/cx.ts';

const STEP_SECONDS = 5;

const VARIANTS = {
  plain: { area: 'h-11 items-center', track: 'h-1', knob: 'size-3.5 group-active:scale-140' },
  /** A hairline along the bottom edge of a video, which thickens under the pointer. */
  edge: {
    area: 'h-5 items-end -outline-offset-2',
    track: 'h-0.5 origin-bottom transition-transform group-hover:scale-y-175 group-active:scale-y-175',
    knob: '-bottom-0.5 size-1.5 origin-bottom group-hover:scale-200 group-active:scale-200',
  },
};

interface ScrubberProps {
  media: RefObject<HTMLMediaElement | null>;
  label?: string;
  variant?: keyof typeof VARIANTS;
  /** The length to assume while the media reports none. */
  fallbackSeconds?: number;
  /** Set when the player is rotated 90° clockwise, so that the track runs downwards. */
  turned?: boolean;
  /** Called with the time under the pointer during a drag, and with undefined when it ends. */
  onPreview?(seconds: number | undefined): void;
  className?: string;
}

/** A seek bar. It updates the DOM directly during playback, to avoid re-rendering. */
export function Scrubber(props: ScrubberProps) {
  const { media, label = 'Playback position', variant = 'plain', fallbackSeconds, turned = false, onPreview, className } = props;
  const { area, track, knob } = VARIANTS[variant];
  const slider = useRef<HTMLDivElement>(null);
  // Set from pointer down until release or cancel. `resume` remembers whether the media was
  // playing when the drag began.
  const drag = useRef<{ resume: boolean } | undefined>(undefined);

  const getDuration = () => (media.current ? mediaDuration(media.current, fallbackSeconds) : 0);
  const show = (seconds: number) => {
    const duration = getDuration();
    // At 50 of 200 seconds this gives 25%. An unknown duration gives 0% instead of a division by
    // zero, and a time past the end stays at 100%.
    slider.current?.style.setProperty('--at', `${duration ? Math.min(1, seconds / duration) * 100 : 0}%`);
    slider.current?.setAttribute('aria-valuenow', String(Math.floor(seconds)));
    slider.current?.setAttribute('aria-valuemax', String(Math.floor(duration)));
    slider.current?.setAttribute('aria-valuetext', `${formatDuration(seconds)} of ${formatDuration(duration)}`);
  };
  // An effect event sees the latest props, such as a changed `fallbackSeconds`, without making the
  // effect below attach its listeners again.
  const syncWithMedia = useEffectEvent(() => {
    if (!drag.current) show(media.current?.currentTime ?? 0);
  });
  useEffect(() => {
    const element = media.current;
    if (!element) return;
    const onTime = () => syncWithMedia();
    const events = ['timeupdate', 'seeked', 'loadedmetadata', 'durationchange', 'emptied'];
    for (const name of events) element.addEventListener(name, onTime);
    // Paused media may send no event for a long time, so the first position is shown right away.
    onTime();
    return () => {
      for (const name of events) element.removeEventListener(name, onTime);
    };
  }, [media]);

  const secondAt = (event: PointerEvent) => {
    const box = slider.current?.getBoundingClientRect() ?? new DOMRect();
    // The box is measured as it appears on screen, so a turned track is read from top to bottom.
    // With its left edge at 100 and a width of 400, a pointer at 200 gives 0.25. The minimum of 1
    // avoids dividing by zero.
    const ratio = turned ? (event.clientY - box.top) / Math.max(1, box.height) : (event.clientX - box.left) / Math.max(1, box.width);
    // A captured pointer can move past either end, so the ratio is clamped.
    return Math.min(1, Math.max(0, ratio)) * getDuration();
  };
  const begin = (event: PointerEvent<HTMLDivElement>) => {
    const element = media.current;
    event.stopPropagation();
    if (!element) return;
    // Without a duration there is nothing to seek in: the press makes the media load again, and no
    // drag begins.
    if (!getDuration()) return element.load();
    // Keeps moves and the release coming here when the pointer leaves the thin bar.
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { resume: !element.paused };
    show(secondAt(event));
    onPreview?.(secondAt(event));
  };
  const move = (event: PointerEvent) => {
    // A mouse that merely hovers also sends moves.
    if (!drag.current) return;
    event.stopPropagation();
    show(secondAt(event));
    onPreview?.(secondAt(event));
  };
  const end = (event: PointerEvent) => {
    const element = media.current;
    if (!drag.current || !element) return;
    event.stopPropagation();
    element.currentTime = secondAt(event);
    if (drag.current.resume && element.paused) startPlayback(element);
    // The `seeked` event comes after this handler, so by then the display follows the media again.
    drag.current = undefined;
    onPreview?.(undefined);
  };
  const cancel = () => {
    // Must come first, because `syncWithMedia` does nothing during a drag. The bar then returns to
    // the media's real time, as no seek was made.
    drag.current = undefined;
    syncWithMedia();
    onPreview?.(undefined);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const element = media.current;
    const step = { ArrowLeft: -STEP_SECONDS, ArrowDown: -STEP_SECONDS, ArrowRight: STEP_SECONDS, ArrowUp: STEP_SECONDS }[event.key];
    // Any other key has no step and keeps its default action, so Tab still moves the focus.
    if (!step || !element || !getDuration()) return;
    event.preventDefault();
    // Clamped at both ends: ArrowLeft at 3 seconds goes to 0, not to -2. The display follows
    // through the media's own events.
    element.currentTime = Math.min(getDuration(), Math.max(0, element.currentTime + step));
  };

  return (
    <div
      ref={slider}
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={0}
      aria-valuenow={0}
      onPointerDown={begin}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={cancel}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={onKeyDown}
      className={cx('group relative flex cursor-pointer touch-none rounded-full', area, className)}
    >
      <div className={cx('w-full overflow-hidden rounded-full bg-white/30', track)}>
        <div className="h-full w-(--at) bg-white" />
      </div>
      <div className={cx('absolute left-(--at) -translate-x-1/2 rounded-full bg-white shadow-md transition-transform', knob)} />
    </div>
  );
}

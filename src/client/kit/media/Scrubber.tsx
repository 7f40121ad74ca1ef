import { type KeyboardEvent, type PointerEvent, type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { formatDuration } from '#/services/lib/format.ts';
import { startPlayback } from '#/services/lib/playback.ts';
import { cx } from '../helpers/cx.ts';

const STEP = 5;

interface ScrubberProps {
  media: RefObject<HTMLMediaElement | null>;
  label?: string;
  /** The player lies on its side, turned clockwise, so the finger runs downwards. */
  turned?: boolean;
  /** The second under the finger while it drags, then nothing. */
  onPreview?(seconds: number | undefined): void;
  className?: string;
}

/** Shows and moves the position of a clip. It follows the clip on the page itself, without drawing anything anew. */
export function Scrubber({ media, label = 'Playback position', turned = false, onPreview, className }: ScrubberProps) {
  const slider = useRef<HTMLDivElement>(null);
  const drag = useRef<{ resume: boolean } | undefined>(undefined);

  const length = () => {
    const duration = media.current?.duration ?? 0;
    return Number.isFinite(duration) ? duration : 0;
  };
  const show = (seconds: number) => {
    const duration = length();
    slider.current?.style.setProperty('--at', `${duration ? (seconds / duration) * 100 : 0}%`);
    slider.current?.setAttribute('aria-valuenow', String(Math.floor(seconds)));
    slider.current?.setAttribute('aria-valuemax', String(Math.floor(duration)));
    slider.current?.setAttribute('aria-valuetext', `${formatDuration(seconds)} of ${formatDuration(duration)}`);
  };
  const follow = useEffectEvent(() => {
    if (!drag.current) show(media.current?.currentTime ?? 0);
  });
  useEffect(() => {
    const element = media.current;
    if (!element) return;
    const onTime = () => follow();
    const events = ['timeupdate', 'seeked', 'loadedmetadata', 'durationchange', 'emptied'];
    for (const name of events) element.addEventListener(name, onTime);
    onTime();
    return () => {
      for (const name of events) element.removeEventListener(name, onTime);
    };
  }, [media]);

  const secondAt = (event: PointerEvent) => {
    const box = slider.current?.getBoundingClientRect() ?? new DOMRect();
    const share = turned ? (event.clientY - box.top) / Math.max(1, box.height) : (event.clientX - box.left) / Math.max(1, box.width);
    return Math.min(1, Math.max(0, share)) * length();
  };
  const begin = (event: PointerEvent<HTMLDivElement>) => {
    const element = media.current;
    event.stopPropagation();
    if (!element) return;
    if (!length()) return element.load();
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { resume: !element.paused };
    show(secondAt(event));
    onPreview?.(secondAt(event));
  };
  const move = (event: PointerEvent) => {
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
    drag.current = undefined;
    onPreview?.(undefined);
  };
  const cancel = () => {
    drag.current = undefined;
    follow();
    onPreview?.(undefined);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const element = media.current;
    const step = { ArrowLeft: -STEP, ArrowDown: -STEP, ArrowRight: STEP, ArrowUp: STEP }[event.key];
    if (!step || !element || !length()) return;
    event.preventDefault();
    element.currentTime = Math.min(length(), Math.max(0, element.currentTime + step));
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
      className={cx('group relative flex h-11 cursor-pointer touch-none items-center rounded-full', className)}
    >
      <div className="h-1 w-full overflow-hidden rounded-full bg-white/30">
        <div className="h-full w-(--at) bg-white" />
      </div>
      <div className="absolute left-(--at) size-3.5 -translate-x-1/2 rounded-full bg-white shadow-md transition-transform group-active:scale-140" />
    </div>
  );
}

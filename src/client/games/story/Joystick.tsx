/*
 * Turns the drag of one finger on a round base into move vectors. A press claims the pointer, its
 * moves report vectors no longer than 1, and its end reports `STILL`. The pointer's id is in a
 * ref, because the handlers need the new value at once, while `drag` is state, because it draws
 * the knob.
 */
import { type PointerEvent, useRef, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { type MoveVector, STILL, vectorOfDrag } from './moveVector.ts';

/** Keeps the knob inside the base. */
const RIM = 12;

export function Joystick({ onMove }: { onMove(vector: MoveVector): void }) {
  const pointer = useRef<number>(null);
  const [drag, setDrag] = useState<MoveVector | null>(null);

  function move({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>): void {
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    // Measured from the base's centre. A base 112 pixels wide gives a radius of 56 - 12 = 44, the
    // same as `--travel`, so the knob stays under the finger up to the rim.
    const vector = vectorOfDrag(clientX - left - width / 2, clientY - top - height / 2, width / 2 - RIM);
    setDrag(vector);
    onMove(vector);
  }

  function start(event: PointerEvent<HTMLElement>): void {
    // A second finger does not take over.
    if (pointer.current !== null) return;
    pointer.current = event.pointerId;
    // Later moves and the release then reach the base even when the finger has slid off it.
    event.currentTarget.setPointerCapture(event.pointerId);
    move(event);
  }

  function end({ pointerId }: PointerEvent<HTMLElement>): void {
    // Lifting another finger changes nothing. A release also ends the capture, which calls this
    // again; the pointer is null by then, so `STILL` is sent once.
    if (pointer.current !== pointerId) return;
    pointer.current = null;
    setDrag(null);
    onMove(STILL);
  }

  return (
    <div
      aria-hidden
      onPointerDown={start}
      onPointerMove={(event) => pointer.current === event.pointerId && move(event)}
      onPointerUp={end}
      onPointerCancel={end}
      onLostPointerCapture={end}
      className="glass pointer-events-auto relative grid size-28 shrink-0 [--travel:44px] sideways:size-24 sideways:[--travel:36px] touch-none place-items-center rounded-full ring-1 ring-white/20"
    >
      <span className="absolute h-px w-20 bg-white/15" />
      <span className="absolute h-20 w-px bg-white/15" />
      <span
        className={cx('size-12 rounded-full shadow-lg', drag ? 'accent' : 'bg-white/70')}
        style={drag ? { transform: `translate(calc(${drag.x} * var(--travel)), calc(${drag.y} * var(--travel))) scale(1.1)` } : undefined}
      />
    </div>
  );
}

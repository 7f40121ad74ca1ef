import { type ComponentProps, type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';
import { cx } from '#/client/kit/index.ts';

interface HoldButtonProps extends Omit<ComponentProps<'button'>, 'onClick'> {
  /** True when the press begins, false when it ends in any way. */
  onHold(isHeld: boolean): void;
}

/** A control that acts for as long as it is pressed. Captures the pointer, so that a finger may slide off it. */
export function HoldButton({ onHold, className, ...rest }: HoldButtonProps) {
  const isHeld = useRef(false);
  const hold = (event: PointerEvent<HTMLButtonElement>) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    isHeld.current = true;
    onHold(true);
  };
  const release = () => {
    if (!isHeld.current) return;
    isHeld.current = false;
    onHold(false);
  };
  const releaseRemoved = useEffectEvent(release);
  // A removed button gets no further events.
  useEffect(() => () => releaseRemoved(), []);
  return (
    <button
      type="button"
      {...rest}
      // With two buttons held, the browser would otherwise zoom and cancel both.
      className={cx('touch-none', className)}
      onPointerDown={hold}
      onPointerUp={release}
      onPointerCancel={release}
      onLostPointerCapture={release}
      onContextMenu={(event) => event.preventDefault()}
      // Keeps the focus off the control, where Space would press it.
      onMouseDown={(event) => event.preventDefault()}
    />
  );
}

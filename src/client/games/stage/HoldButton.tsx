import type { ComponentProps, PointerEvent } from 'react';

interface HoldButtonProps extends Omit<ComponentProps<'button'>, 'onClick'> {
  /** True when the press begins, false when it ends in any way. */
  onHold(isHeld: boolean): void;
}

/** A control that acts for as long as it is pressed. Captures the pointer, so that a finger may slide off it. */
export function HoldButton({ onHold, ...rest }: HoldButtonProps) {
  const hold = (event: PointerEvent<HTMLButtonElement>) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    onHold(true);
  };
  const release = () => onHold(false);
  return (
    <button
      type="button"
      {...rest}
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

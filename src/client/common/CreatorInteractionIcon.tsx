/*
 * Draws one emoji centred in a square of `size` pixels. It is hidden from assistive technology, so
 * the control around it must carry the name.
 */
import { cx } from '#/client/kit/index.ts';

interface CreatorInteractionIconProps {
  emoji?: string;
  size?: number;
  className?: string;
}

/** The emoji that a creator chose for likes. */
export function CreatorInteractionIcon({ emoji = '❤️', size = 20, className }: CreatorInteractionIconProps) {
  return (
    <span
      aria-hidden
      className={cx('inline-flex shrink-0 items-center justify-center leading-none', className)}
      style={{ width: size, height: size, fontSize: size }}
    >
      {emoji}
    </span>
  );
}

import { cx } from '../helpers/cx.ts';

/** Announced to screen readers only when it has a `label`. */
export function Spinner({ size = 20, label, className }: { size?: number; label?: string; className?: string }) {
  return (
    <span
      {...(label ? { role: 'status', 'aria-label': label } : { 'aria-hidden': true })}
      className={cx('inline-block shrink-0 animate-spin rounded-full border-2 border-current/25 border-t-current', className)}
      style={{ width: size, height: size }}
    />
  );
}

import { cx } from '../helpers/cx.ts';

/** Turns while something is on its way. With a label it is read out. */
export function Spinner({ size = 20, label, className }: { size?: number; label?: string; className?: string }) {
  return (
    <span
      {...(label ? { role: 'status', 'aria-label': label } : { 'aria-hidden': true })}
      className={cx('inline-block shrink-0 animate-spin rounded-full border-2 border-current/25 border-t-current', className)}
      style={{ width: size, height: size }}
    />
  );
}

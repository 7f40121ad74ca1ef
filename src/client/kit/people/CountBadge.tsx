/*
 * Draws a small round number badge that callers can restyle through className.
 */
import { cx } from '../helpers/cx.ts';

/** An unread count, capped at "99+". Renders nothing for 0. */
export function CountBadge({ count, className }: { count: number; className?: string }) {
  // Negative counts are hidden too; from 1 to 99 the number shows as it is, and 100 becomes 99+.
  if (count <= 0) return null;
  return (
    <span
      className={cx(
        'inline-grid h-[min(1.125rem,20px)] min-w-[min(1.125rem,20px)] place-items-center rounded-full bg-orange px-1 text-[min(0.625rem,12px)]/3.5 font-extrabold text-ink tabular-nums',
        className,
      )}
    >
      {count > 99 ? '99+' : count}
    </span>
  );
}

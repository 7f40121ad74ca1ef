import { cx } from '../helpers/cx.ts';

/** An unread count, capped at "99+". Renders nothing for 0. */
export function CountBadge({ count, className }: { count: number; className?: string }) {
  if (count <= 0) return null;
  return (
    <span
      className={cx(
        'inline-grid h-[1.125rem] min-w-[1.125rem] place-items-center rounded-full bg-orange px-1 text-2xs font-extrabold text-ink tabular-nums',
        className,
      )}
    >
      {count > 99 ? '99+' : count}
    </span>
  );
}

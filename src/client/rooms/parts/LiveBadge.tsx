/*
 * Renders a small inline label whose dot is decoration hidden from screen readers; className adds
 * the caller's classes after the badge's own.
 */
import { cx } from '#/client/kit/index.ts';

/** The red "LIVE" badge with its pulsing dot. */
export function LiveBadge({ className }: { className?: string }) {
  return (
    <span
      className={cx(
        'inline-flex h-5.5 shrink-0 items-center gap-1.5 rounded-full bg-ground/60 px-2 text-2xs font-extrabold tracking-wide text-red-soft',
        className,
      )}
    >
      <span aria-hidden className="size-1.5 animate-pulse rounded-full bg-red-soft" />
      LIVE
    </span>
  );
}

import { cx } from '../helpers/cx.ts';

/** Holds the place of what is still loading; its size comes from the classes. */
export function Skeleton({ className }: { className?: string }) {
  return (
    <div
      aria-hidden
      className={cx(
        'animate-shimmer bg-card bg-linear-to-r from-transparent via-white/6 to-transparent bg-size-[200%_100%] bg-no-repeat',
        className ?? 'h-4 w-full rounded-full',
      )}
    />
  );
}

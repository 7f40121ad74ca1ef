import { cx } from '../helpers/cx.ts';

/** Holds the place of what is still loading; its size comes from the classes. */
export function Skeleton({ className }: { className?: string }) {
  return (
    <div
      aria-hidden
      className={cx(
        'bg-card contain-paint before:absolute before:inset-0 before:animate-shimmer before:bg-linear-to-r before:from-transparent before:via-white/6 before:to-transparent',
        className ?? 'h-4 w-full rounded-full',
      )}
    />
  );
}

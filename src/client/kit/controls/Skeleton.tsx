import { cx } from '../helpers/cx.ts';

/** A loading placeholder, sized by `className`. */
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

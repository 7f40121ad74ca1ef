import { cx } from '#/client/kit/index.ts';

/** An arc along the rim of its round parent, clockwise from the top. `share` runs from 0 to 1. */
export function ProgressRing({ share, className }: { share: number; className?: string }) {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 100 100"
      fill="none"
      className="pointer-events-none absolute inset-0 size-full -rotate-90 overflow-visible stroke-3"
    >
      <circle cx="50" cy="50" r="48.5" className={className} />
      <circle
        cx="50"
        cy="50"
        r="48.5"
        pathLength={1}
        strokeDasharray={`${Math.min(1, share)} 1`}
        className={cx('stroke-orange', share === 0 && 'invisible')}
      />
    </svg>
  );
}

import { cx } from '../helpers/cx.ts';
import { Skeleton } from './Skeleton.tsx';

const WIDTHS = ['w-4/5', 'w-3/5', 'w-2/3', 'w-1/2', 'w-3/4'];

interface SkeletonRowsProps {
  /** Announced to screen readers, such as "Loading conversations". */
  label: string;
  /** At most 5. */
  count?: number;
  className?: string;
}

/** The placeholder for a list of people or messages: rows with a round picture and two lines. */
export const SkeletonRows = ({ label, count, className }: SkeletonRowsProps) => (
  <div role="status" aria-label={label} className={cx('grid grid-cols-1 gap-5 py-2.5', className)}>
    {WIDTHS.slice(0, count).map((width) => (
      <div key={width} className="flex items-center gap-3">
        <Skeleton className="size-11 shrink-0 rounded-full" />
        <div className="grid flex-1 gap-2.5">
          <Skeleton className="h-3.5 w-1/3 rounded-full" />
          <Skeleton className={`h-3 rounded-full ${width}`} />
        </div>
      </div>
    ))}
  </div>
);

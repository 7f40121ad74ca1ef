import { cx } from '../helpers/cx.ts';

interface ProgressBarProps {
  /** From 0 to 100. */
  percent: number;
  /** Accessible name. */
  label: string;
  className?: string;
}

export function ProgressBar({ percent, label, className }: ProgressBarProps) {
  const clamped = Math.min(100, Math.max(0, percent));
  return (
    <span className={cx('block', className)}>
      <progress aria-label={label} value={Math.round(clamped)} max={100} className="sr-only" />
      <span aria-hidden className="block h-1 overflow-hidden rounded-full bg-raised">
        <span
          className="accent block h-full origin-left rounded-full transition-transform duration-200"
          style={{ transform: `scaleX(${clamped / 100})` }}
        />
      </span>
    </span>
  );
}

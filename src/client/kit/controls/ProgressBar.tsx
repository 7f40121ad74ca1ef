import { cx } from '../helpers/cx.ts';

interface ProgressBarProps {
  /** From 0 to 100. */
  percent: number;
  /** Names what goes on for a screen reader. */
  label: string;
  className?: string;
}

/** How far something has come that takes its time. */
export function ProgressBar({ percent, label, className }: ProgressBarProps) {
  const shown = Math.min(100, Math.max(0, percent));
  return (
    <span className={cx('block', className)}>
      <progress aria-label={label} value={Math.round(shown)} max={100} className="sr-only" />
      <span aria-hidden className="block h-1 overflow-hidden rounded-full bg-raised">
        <span
          className="accent block h-full origin-left rounded-full transition-transform duration-200"
          style={{ transform: `scaleX(${shown / 100})` }}
        />
      </span>
    </span>
  );
}

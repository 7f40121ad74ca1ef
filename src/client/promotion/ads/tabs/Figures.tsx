/*
 * Shows a record of texts as a description list, one box per entry in the record's own order. The
 * labels are the keys, so two figures can't share a label.
 */
import { cx } from '#/client/kit/index.ts';

interface FiguresProps {
  figures: Record<string, string>;
  className?: string;
}

/** Equal columns of labelled figures. */
export const Figures = ({ figures, className }: FiguresProps) => (
  <dl className={cx('flex gap-2', className)}>
    {Object.entries(figures).map(([label, figure]) => (
      <div key={label} className="flex min-w-0 flex-1 flex-col justify-between rounded-card bg-white/4 px-3 py-2.5">
        <dt className="text-xs text-muted">{label}</dt>
        <dd className="mt-0.5 font-extrabold text-white tabular-nums wrap-anywhere">{figure}</dd>
      </div>
    ))}
  </dl>
);

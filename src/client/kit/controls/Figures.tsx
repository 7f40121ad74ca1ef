import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

/** A summary or a receipt, made of `Figure` rows. */
export function Figures({ children, className }: { children: ReactNode; className?: string }) {
  return <dl className={cx('flex flex-col gap-2 rounded-card bg-white/4 px-4 py-3.5 text-left text-sm', className)}>{children}</dl>;
}

export function Figure({ label, highlight, children }: { label: ReactNode; highlight?: boolean; children: ReactNode }) {
  return (
    <div className="flex flex-wrap items-baseline justify-between gap-x-4">
      <dt className="text-muted">{label}</dt>
      <dd className={cx('max-w-full flex-1 text-right font-bold tabular-nums', highlight ? 'text-amber' : 'text-white')}>{children}</dd>
    </div>
  );
}

/** Labelled figures side by side, in tiles of equal width. */
export const FigureTiles = ({ figures, className }: { figures: Record<string, string>; className?: string }) => (
  <dl className={cx('flex flex-wrap gap-2', className)}>
    {Object.entries(figures).map(([label, figure]) => (
      <div key={label} className="flex max-w-full flex-1 flex-col justify-between rounded-card bg-white/4 px-3 py-2.5">
        <dt className="text-xs text-muted">{label}</dt>
        <dd className="mt-0.5 font-extrabold text-white tabular-nums">{figure}</dd>
      </div>
    ))}
  </dl>
);

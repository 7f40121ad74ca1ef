import { CircleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '#/client/kit/index.ts';

export function ErrorBox({ children, className }: { children: string | null; className?: string }) {
  if (!children) return null;
  return (
    <p
      role="alert"
      className={cx('flex gap-2.5 rounded-card bg-red/12 px-4 py-3 text-left text-sm font-semibold text-red-soft', className)}
    >
      <CircleAlert aria-hidden size={18} className="shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
}

/** A receipt or a summary, made of `Figure` rows. */
export function Figures({ children, className }: { children: ReactNode; className?: string }) {
  return <dl className={cx('flex flex-col gap-2 rounded-card bg-white/4 px-4 py-3.5 text-left text-sm', className)}>{children}</dl>;
}

export function Figure({ label, highlight, children }: { label: string; highlight?: boolean; children: ReactNode }) {
  return (
    <div className="flex items-baseline justify-between gap-4">
      <dt className="shrink-0 text-muted">{label}</dt>
      <dd className={cx('min-w-0 text-right font-bold tabular-nums wrap-anywhere', highlight ? 'text-amber' : 'text-white')}>{children}</dd>
    </div>
  );
}

/** The prefix of an amount field. */
export const NairaSign = () => (
  <span aria-hidden className="text-lg font-extrabold text-amber">
    ₦
  </span>
);

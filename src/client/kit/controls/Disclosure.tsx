import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

interface DisclosureProps {
  title: ReactNode;
  children: ReactNode;
  defaultOpen?: boolean;
  /** Makes it controlled, for example so that only one of a group is open. */
  open?: boolean;
  onOpenChange?(open: boolean): void;
  className?: string;
}

/** A collapsible section. */
export function Disclosure({ title, children, defaultOpen = false, open, onOpenChange, className }: DisclosureProps) {
  return (
    <details
      open={open ?? defaultOpen}
      // Not a click handler: the browser's own text search opens it as well.
      onToggle={({ currentTarget }) => currentTarget.open !== open && onOpenChange?.(currentTarget.open)}
      className={cx('group rounded-card bg-card', className)}
    >
      <summary className="flex min-h-13 list-none items-center justify-between gap-3 rounded-card px-4 font-semibold text-white [&::-webkit-details-marker]:hidden">
        {title}
        <ChevronRight aria-hidden size={20} className="shrink-0 text-muted transition-transform duration-200 group-open:rotate-90" />
      </summary>
      <div className="px-4 pb-4 text-soft">{children}</div>
    </details>
  );
}

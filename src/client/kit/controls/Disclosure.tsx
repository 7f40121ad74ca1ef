import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

interface DisclosureProps {
  title: ReactNode;
  children: ReactNode;
  defaultOpen?: boolean;
  className?: string;
}

/** A collapsible section. */
export function Disclosure({ title, children, defaultOpen = false, className }: DisclosureProps) {
  return (
    <details open={defaultOpen} className={cx('group rounded-card bg-card', className)}>
      <summary className="flex min-h-13 list-none items-center justify-between gap-3 rounded-card px-4 font-semibold text-white [&::-webkit-details-marker]:hidden">
        {title}
        <ChevronDown aria-hidden size={20} className="shrink-0 text-muted transition-transform duration-200 group-open:rotate-180" />
      </summary>
      <div className="px-4 pb-4 text-soft">{children}</div>
    </details>
  );
}

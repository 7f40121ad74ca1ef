import { Info } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

/** The usual text of a note about invented payments. */
export const NO_MONEY_MOVES = 'Demonstration: no money moves.';

const VARIANTS = {
  plain: 'text-muted',
  /** For use on images and videos. */
  glass: 'glass w-fit rounded-card px-3 py-1.5 text-white',
};

interface DemoNoteProps {
  /** One sentence. */
  children: ReactNode;
  variant?: keyof typeof VARIANTS;
  className?: string;
}

/** A quiet line for a screen that shows invented money, figures or people to a real account. */
export function DemoNote({ children, variant = 'plain', className }: DemoNoteProps) {
  return (
    <p role="note" className={cx('flex items-start gap-1.5 text-left text-xs', VARIANTS[variant], className)}>
      <Info aria-hidden size={14} className="mt-px shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
}

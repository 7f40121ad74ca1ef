import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

interface CardProps {
  title?: string;
  /** The accessible name. Defaults to the kicker or the title. */
  label?: string;
  /** A small line above the title. */
  kicker?: string;
  /** A quiet text below the title. */
  text?: ReactNode;
  /** Shown at the end of the title's line. */
  aside?: ReactNode;
  heading?: 'h2' | 'h3' | 'h4';
  className?: string;
  children?: ReactNode;
}

/** A section on its own surface. A card without a heading needs only the class `surface`. */
export function Card({ title, kicker, label = kicker ?? title, text, aside, heading: Heading = 'h3', className, children }: CardProps) {
  return (
    <section aria-label={label} className={cx('surface grid grid-cols-1 gap-3 p-4', className)}>
      {(title || kicker) && (
        <header>
          {kicker && <p className="text-xs font-bold text-amber">{kicker}</p>}
          <div className="flex items-center justify-between gap-3 max-[19rem]:flex-wrap">
            {title && <Heading className="min-w-0 text-lg font-extrabold text-white wrap-anywhere">{title}</Heading>}
            {aside}
          </div>
          {text && <p className="mt-0.5 text-sm text-muted">{text}</p>}
        </header>
      )}
      {children}
    </section>
  );
}

import type { ReactNode } from 'react';

interface PanelBlockProps {
  title: string;
  /** Shown at the end of the heading's line. */
  aside?: ReactNode;
  children: ReactNode;
}

/** A titled group within a panel, with a hairline above all but the first. */
export function PanelBlock({ title, aside, children }: PanelBlockProps) {
  return (
    <section className="grid grid-cols-1 gap-3 not-first-of-type:mt-6 not-first-of-type:border-t not-first-of-type:border-hairline not-first-of-type:pt-5">
      <div className="flex items-center justify-between gap-2">
        <h3 className="font-extrabold text-white">{title}</h3>
        {aside}
      </div>
      {children}
    </section>
  );
}

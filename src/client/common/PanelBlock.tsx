import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';

/** The title of the block that a panel scrolls to when it opens. */
export const TargetBlock = createContext<string | undefined>(undefined);

interface PanelBlockProps {
  title: string;
  /** Shown at the end of the heading's line. */
  aside?: ReactNode;
  children: ReactNode;
}

/** A titled group within a panel, with a hairline above all but the first. */
export function PanelBlock({ title, aside, children }: PanelBlockProps) {
  const section = useRef<HTMLElement>(null);
  const isTarget = useContext(TargetBlock) === title;
  useEffect(() => {
    if (isTarget) section.current?.scrollIntoView();
  }, [isTarget]);
  return (
    <section
      ref={section}
      className="grid grid-cols-1 gap-3 not-first-of-type:mt-6 not-first-of-type:border-t not-first-of-type:border-hairline not-first-of-type:pt-5"
    >
      <div className="flex items-center justify-between gap-2">
        <h3 className="font-extrabold text-white">{title}</h3>
        {aside}
      </div>
      {children}
    </section>
  );
}

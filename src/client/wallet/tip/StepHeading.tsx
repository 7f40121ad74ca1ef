import type { ReactNode } from 'react';

/** The focused control disappears with its step, so the next heading takes focus and is announced. */
const focus = (heading: HTMLElement | null) => heading?.focus({ preventScroll: true });

export function StepHeading({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <header className="text-center">
      <h3 key={title} ref={focus} tabIndex={-1} className="text-base font-extrabold tracking-wider text-white outline-none">
        {title}
      </h3>
      {children && <p className="mx-auto mt-1 max-w-80 text-sm font-semibold text-balance text-muted">{children}</p>}
    </header>
  );
}

import type { ReactNode } from 'react';

interface SkipLinkProps {
  /** The selector of the control that gets the focus. */
  to: string;
  children: ReactNode;
}

/** Lets the keyboard skip a long list. Only visible while it has the focus. A link to "#…" would add a history entry. */
export const SkipLink = ({ to, children }: SkipLinkProps) => (
  <button
    type="button"
    onClick={() => document.querySelector<HTMLElement>(to)?.focus()}
    className="accent fixed inset-x-0 top-18 z-40 mx-auto h-11 w-fit rounded-full px-5 font-bold not-focus:-translate-y-40"
  >
    {children}
  </button>
);

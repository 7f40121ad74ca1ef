import type { ReactNode } from 'react';

/** The visible label of a group of choices. The group itself carries the accessible name. */
export const GroupLabel = ({ label, children }: { label: string; children: ReactNode }) => (
  <div>
    <p aria-hidden className="mb-2 text-sm font-semibold text-soft">
      {label}
    </p>
    {children}
  </div>
);

import type { ReactNode } from 'react';
import { EmptyState } from './EmptyState.tsx';

interface NotHereYetProps {
  area: string;
  action?: ReactNode;
}

/** The placeholder screen for an area that is not built yet. */
export function NotHereYet({ area, action }: NotHereYetProps) {
  return (
    <div className="grid min-h-[70dvh] place-items-center">
      <EmptyState title={`${area} is not here yet`} image="/wumble_expressions/corny.png" action={action}>
        We are still building this part of Kelumi.
      </EmptyState>
    </div>
  );
}

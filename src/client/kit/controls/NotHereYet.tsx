import { EmptyState } from './EmptyState.tsx';

/** The whole screen of an area that is not built yet. */
export function NotHereYet({ area }: { area: string }) {
  return (
    <div className="grid min-h-[70dvh] place-items-center">
      <EmptyState title={`${area} is not here yet`} picture="/wumble_expressions/corny.png">
        We are still building this part of Kelumi.
      </EmptyState>
    </div>
  );
}

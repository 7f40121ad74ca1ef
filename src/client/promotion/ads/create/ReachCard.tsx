/*
 * Shows the estimated reach as a range with a label that depends on the goal, recalculated from
 * the draft and announced politely to screen readers when the numbers change.
 */
import { useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { estimateReach, reachLabel } from '../pricing.ts';

export function ReachCard({ draft }: { draft: Draft }) {
  const { low, high, label } = useStore(draft, (state) => ({ ...estimateReach(state), label: reachLabel(state.goal) }));
  return (
    <div className="surface glow px-4 py-5 text-center">
      <p aria-live="polite" className="text-2xl font-extrabold text-white tabular-nums">
        {low.toLocaleString()} - {high.toLocaleString()}
      </p>
      <p className="mt-0.5 text-sm text-muted">{label}</p>
    </div>
  );
}

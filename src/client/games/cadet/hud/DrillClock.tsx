/*
 * Shows the time of the drill and the label of the next checkpoint, both derived from the visit's
 * `drill` by the rules in drill.ts.
 */
import { LoaderCircle } from 'lucide-react';
import { useStore } from '#/services/lib/index.ts';
import type { Academy } from '../academy.ts';
import { drillClock, targetOf } from '../rules/drill.ts';

/** Takes the place of the progress in the top bar. */
export function DrillClock({ visit }: Pick<Academy, 'visit'>) {
  // Cut to full tenths, so 12.34 and 12.38 both select 12.3. A full second shows without a
  // decimal, as 12s.
  const seconds = useStore(visit, ({ drill }) => drillClock(drill));
  const target = useStore(visit, ({ drill }) => targetOf(drill).label);
  return (
    <div className="glass min-w-0 rounded-card px-3 py-1.5 ring-1 ring-amber/50">
      <p className="flex items-center gap-1.5 font-extrabold tabular-nums">
        <LoaderCircle aria-hidden size={16} className="animate-spin text-amber" />
        Drill Time: {seconds}s
      </p>
      <p className="text-xs text-soft">Target: {target}</p>
    </div>
  );
}

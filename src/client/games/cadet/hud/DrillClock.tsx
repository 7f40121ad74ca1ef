import { LoaderCircle } from 'lucide-react';
import { useStore } from '#/services/lib/index.ts';
import type { Academy } from '../academy.ts';
import { drillClock, targetOf } from '../rules/drill.ts';

export function DrillClock({ visit }: Pick<Academy, 'visit'>) {
  const seconds = useStore(visit, ({ drill }) => drillClock(drill));
  const target = useStore(visit, ({ drill }) => targetOf(drill).label);
  return (
    <div className="glass mx-auto mt-2 flex w-fit items-center gap-3 rounded-card py-2 pr-4 pl-3 ring-1 ring-amber/50">
      <LoaderCircle aria-hidden size={22} className="animate-spin text-amber" />
      <div>
        <p className="font-extrabold tabular-nums">Drill Time: {seconds}s</p>
        <p className="text-xs text-soft">Target: {target}</p>
      </div>
    </div>
  );
}

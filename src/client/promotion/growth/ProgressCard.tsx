import { ChevronRight } from 'lucide-react';
import { FigureTiles } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatKoboAsNaira, formatWhole } from './formats.ts';
import { type Growth, showSection } from './growth.ts';

export function ProgressCard({ growth }: { growth: Growth }) {
  const totals = useStore(growth, (state) => state.dashboard.totals);
  const figures = {
    Referrals: formatWhole(totals?.referrals),
    'Qualifying purchases': formatWhole(totals?.qualifyingPurchases),
    'Pending review': formatKoboAsNaira(totals?.pendingKobo),
  };
  return (
    <section aria-labelledby="growth-progress" className="overflow-hidden rounded-sheet bg-panel ring-1 ring-hairline ring-inset">
      <div className="p-4">
        <h2 id="growth-progress" className="text-lg font-extrabold text-white">
          Your Kelumi growth progress
        </h2>
        <p className="text-sm text-muted">Build real activity, not just clicks.</p>
        <FigureTiles figures={figures} className="mt-3" />
      </div>
      <button
        type="button"
        onClick={() => showSection(growth, 'earnings')}
        className="flex h-12 w-full items-center justify-between border-t border-hairline px-4 text-sm font-bold text-white -outline-offset-4 transition-colors hover:bg-white/4"
      >
        View earnings activity
        <ChevronRight aria-hidden size={18} className="text-muted" />
      </button>
    </section>
  );
}

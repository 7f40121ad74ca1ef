/*
 * Shows the member's referral totals as tiles, with a row below that opens the earnings section.
 */
import { FigureTiles, SettingRow } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatKoboAsNaira, formatWhole } from './formats.ts';
import { type Growth, showSection } from './growth.ts';

export function ProgressCard({ growth }: { growth: Growth }) {
  // Undefined until a dashboard with totals has been loaded. The formatters accept that, so the
  // tiles show 0, 0 and ₦0 and need no empty state.
  const totals = useStore(growth, (state) => state.dashboard.totals);
  // The pending amount is in kobo, so 250,000 shows as ₦2,500, and a negative amount as ₦0.
  const figures = {
    Referrals: formatWhole(totals?.referrals),
    'Qualifying purchases': formatWhole(totals?.qualifyingPurchases),
    'Pending review': formatKoboAsNaira(totals?.pendingKobo),
  };
  return (
    <section aria-labelledby="growth-progress" className="surface overflow-hidden">
      <div className="p-4">
        <h2 id="growth-progress" className="text-lg font-extrabold text-white">
          Your Kelumi growth progress
        </h2>
        <p className="text-sm text-muted">Build real activity, not just clicks.</p>
        <FigureTiles figures={figures} className="mt-3" />
      </div>
      <SettingRow label="View earnings activity" onClick={() => showSection(growth, 'earnings')} className="border-t border-hairline" />
    </section>
  );
}

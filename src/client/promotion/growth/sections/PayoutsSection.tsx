/*
 * Shows how far the available balance is from the minimum payout, then the history of payouts.
 * Both parts read the same dashboard in the store, and nothing here starts a payout. The history
 * is mapped to table rows, with an empty state when there are none.
 */
import { Landmark } from 'lucide-react';
import { Card, EmptyState, ProgressBar } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatGrowthDate, formatKoboAsNaira, payoutProgress } from '../formats.ts';
import type { Growth } from '../growth.ts';
import { Inset, Status } from '../parts.tsx';
import { DataTable } from './DataTable.tsx';

/**
 * The first three columns fill one line of the row's grid, and Details spans all three on the line
 * below, which leaves room for a long failure reason.
 */
const COLUMNS = [{ title: 'Requested' }, { title: 'Amount' }, { title: 'Status' }, { title: 'Details', className: 'col-span-3' }];

function Threshold({ growth }: { growth: Growth }) {
  // The amounts arrive ready for display, while percent stays a number for the bar.
  const { available, minimum, remaining, percent } = payoutProgress(useStore(growth, (state) => state.dashboard));
  return (
    <Card kicker="Payout threshold">
      <div className="flex items-center justify-between gap-3">
        <p className="text-sm text-muted">
          <span className="block text-xl font-extrabold text-white tabular-nums">{available} available</span>
          Minimum payout: {minimum}
        </p>
        <Inset title="Schedule">
          <strong className="text-white">Weekly</strong>
        </Inset>
      </div>
      <ProgressBar percent={percent} label="Payout threshold" className="*:h-2" />
      <p className="text-sm text-soft">
        {remaining} remaining to reach the minimum. Only available commissions count; pending commissions are excluded.
      </p>
      <Inset title="Payout setup">
        Payout requests open once bank verification and transfers confirmed by the payment provider are connected. Until then this dashboard
        accepts no bank details and marks no transfer as paid.
      </Inset>
    </Card>
  );
}

export function PayoutsSection({ growth }: { growth: Growth }) {
  const { payouts = [] } = useStore(growth, (state) => state.dashboard);
  // Cells follow the order of COLUMNS. For the details, a failure reason comes first, then the
  // processing date, then "Awaiting processing": a failed payout with both a reason and a date
  // shows the reason. An empty reason counts as none.
  const rows = payouts.map((row) => ({
    id: row.id,
    cells: [
      formatGrowthDate(row.requested_at),
      <strong key="amount" className="text-white">
        {formatKoboAsNaira(row.amount_kobo)}
      </strong>,
      <Status key="status">{row.status}</Status>,
      row.failure_reason || (row.processed_at ? formatGrowthDate(row.processed_at) : 'Awaiting processing'),
    ],
  }));
  // The threshold stays visible without any payouts, as it depends on the balance and not on the
  // history.
  return (
    <>
      <Threshold growth={growth} />
      <h2 className="pt-2 text-xl font-extrabold text-white">Payout history</h2>
      {rows.length > 0 ? (
        <DataTable label="Payout history" columns={COLUMNS} rows={rows} />
      ) : (
        <EmptyState icon={Landmark} title="No payout records yet">
          Payout requests will appear here once verified payout setup is enabled.
        </EmptyState>
      )}
    </>
  );
}

/*
 * Lists the recent commissions from the loaded dashboard, or an empty state when there are none.
 * The rows are derived from the store on each render, so a dashboard reload updates the table
 * without further work here.
 */
import { ReceiptText } from 'lucide-react';
import { EmptyState } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatGrowthDate, formatKoboAsNaira, titleCase } from '../formats.ts';
import type { Growth } from '../growth.ts';
import { SectionHeading, Status } from '../parts.tsx';
import { DataTable } from './DataTable.tsx';

/**
 * Each row is a grid of three columns. Date takes one and Product two, which fills the first line;
 * the other three cells form the second.
 */
const COLUMNS = [
  { title: 'Date' },
  { title: 'Product', className: 'col-span-2' },
  { title: 'Eligible net revenue' },
  { title: 'Your commission' },
  { title: 'Status' },
];

export function EarningsSection({ growth }: { growth: Growth }) {
  // A dashboard without commissions, such as the empty object stored when the response is missing,
  // becomes an empty list.
  const { recentCommissions: commissions = [] } = useStore(growth, (state) => state.dashboard);
  // The cells follow the order of COLUMNS, so a change to one needs the same change to the other.
  // Elements carry keys because they sit in an array.
  const rows = commissions.map((row) => ({
    id: row.id,
    cells: [
      formatGrowthDate(row.created_at),
      titleCase(row.product_type),
      formatKoboAsNaira(row.eligible_net_revenue_kobo),
      <strong key="commission" className="text-white">
        {formatKoboAsNaira(row.commission_kobo)}
      </strong>,
      <Status key="status">{row.status}</Status>,
    ],
  }));
  return (
    <>
      <SectionHeading title="Your earnings" badge="Verified earnings">
        Track earnings attributed to your referrals and see each qualifying transaction here.
      </SectionHeading>
      {rows.length > 0 ? (
        <DataTable label="Commissions" columns={COLUMNS} rows={rows} />
      ) : (
        <EmptyState icon={ReceiptText} title="No commissions yet">
          Your qualifying earnings will appear here as purchases are verified and attributed to your link.
        </EmptyState>
      )}
    </>
  );
}

/*
 * Lays out the administrator's part of the dashboard: the campaign form, then the list of partner
 * applications. Rows come from the shared store, and mounting this component does not request
 * them. The refresh button loads them again, as does each decision made on a card.
 */
import { RefreshCw } from 'lucide-react';
import { Button, Card, cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Growth } from '../growth.ts';
import { ApplicationCard } from './ApplicationCard.tsx';
import { loadGrowthApplications } from './applications.ts';
import { CampaignCard } from './CampaignCard.tsx';

export function AdminSection({ growth }: { growth: Growth }) {
  const { applications, isLoading } = useStore(growth, (state) => ({
    applications: state.applications,
    isLoading: state.areApplicationsLoading,
  }));
  // The loading text and the list share one grid cell, so the text lies over the hidden list and
  // nothing shifts when it comes or goes. Hiding also keeps "No applications yet." from showing
  // during a load.
  return (
    <>
      <CampaignCard growth={growth} />
      <Card
        title="Growth Partner applications"
        text="Review submitted profiles and estimated creator onboarding capacity."
        aside={
          <Button size="small" icon={RefreshCw} onClick={() => loadGrowthApplications(growth)}>
            Refresh
          </Button>
        }
      >
        <div className="grid *:col-start-1 *:row-start-1">
          {isLoading && (
            <p role="status" className="sticky top-[calc(env(safe-area-inset-top)+5.25rem)] self-start">
              Loading applications…
            </p>
          )}
          {/* Only hidden, so that the scroll position survives each decision. */}
          <div className={cx('flex flex-col gap-3', isLoading && 'invisible')}>
            {applications.length === 0 && <p className="text-muted">No applications yet.</p>}
            {applications.map((row) => (
              <ApplicationCard key={row.id} growth={growth} row={row} />
            ))}
          </div>
        </div>
      </Card>
    </>
  );
}

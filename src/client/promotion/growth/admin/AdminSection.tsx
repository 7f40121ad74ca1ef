import { RefreshCw } from 'lucide-react';
import { Button } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Growth } from '../growth.ts';
import { Card } from '../parts.tsx';
import { ApplicationCard } from './ApplicationCard.tsx';
import { loadGrowthApplications } from './applications.ts';
import { CampaignCard } from './CampaignCard.tsx';

export function AdminSection({ growth }: { growth: Growth }) {
  const { applications, isLoading } = useStore(growth, (state) => ({
    applications: state.applications,
    isLoading: state.areApplicationsLoading,
  }));
  return (
    <>
      <CampaignCard growth={growth} />
      <Card title="Growth Partner applications">
        <div className="mt-1 mb-4 flex items-start justify-between gap-3">
          <p className="text-sm text-muted">Review submitted profiles and estimated creator onboarding capacity.</p>
          <Button size="small" icon={RefreshCw} onClick={() => loadGrowthApplications(growth)}>
            Refresh
          </Button>
        </div>
        {isLoading && <p role="status">Loading applications…</p>}
        {!isLoading && applications.length === 0 && <p className="text-muted">No applications yet.</p>}
        {!isLoading && (
          <div className="flex flex-col gap-3">
            {applications.map((row) => (
              <ApplicationCard key={row.id} growth={growth} row={row} />
            ))}
          </div>
        )}
      </Card>
    </>
  );
}

import { growthService } from '#/services/growthService.ts';
import { act, type Growth } from '../growth.ts';
import { loadGrowthDashboard } from '../loadGrowthDashboard.ts';

/** Reads the value of a `datetime-local` field, which is in the device's time zone. */
const toTime = (local: string): number | null => (local ? new Date(local).getTime() : null);

export const saveGrowthCampaign = (growth: Growth): Promise<void> =>
  act(
    growth,
    async () => {
      const { status, startsAt, endsAt } = growth.get().campaignForm;
      await growthService.updateCampaign({ status, startsAt: toTime(startsAt), endsAt: toTime(endsAt) });
      await loadGrowthDashboard(growth);
      return 'Campaign settings saved.';
    },
    'Could not save campaign settings.',
  );

import { isNoEndpoint } from '#/services/api/lookUp.ts';
import { authService } from '#/services/auth/index.ts';
import { type GrowthDashboardData, growthService } from '#/services/growthService.ts';
import { failureText } from '#/services/lib/index.ts';
import { toDateTimeLocalValue } from './formats.ts';
import type { Growth } from './growth.ts';

const SESSION_ERROR = /authentication required|unauthorized|invalid token|session expired/i;
const SESSION_EXPIRED = 'Your Kelumi session has expired. Sign in again, then reopen Growth Dashboard.';

/** Retries once if the server rejected a session that turns out to be valid. */
async function fetchDashboard(): Promise<GrowthDashboardData> {
  try {
    return await growthService.getDashboard();
  } catch (error) {
    if (!(error instanceof Error && SESSION_ERROR.test(error.message))) throw error;
  }
  try {
    const { isAuthenticated } = await authService.init();
    if (isAuthenticated && authService.getToken()) return await growthService.getDashboard();
  } catch {
    // Reported below.
  }
  throw new Error(SESSION_EXPIRED);
}

const scheduleOf = ({ campaign }: GrowthDashboardData) => campaign && [campaign.status, campaign.startsAt, campaign.endsAt].join();

/** After a failure, the previous dashboard stays. */
export async function loadGrowthDashboard(growth: Growth): Promise<void> {
  growth.set({ isLoading: true, error: '' });
  try {
    const dashboard = (await fetchDashboard()) ?? {};
    const { campaign } = dashboard;
    growth.set((previous) => ({
      dashboard,
      isNotOffered: false,
      // An unchanged schedule leaves unsaved input in place.
      campaignForm:
        campaign && scheduleOf(dashboard) !== scheduleOf(previous.dashboard)
          ? {
              status: campaign.status ?? 'draft',
              startsAt: toDateTimeLocalValue(campaign.startsAt),
              endsAt: toDateTimeLocalValue(campaign.endsAt),
            }
          : previous.campaignForm,
    }));
  } catch (error) {
    const isNotOffered = isNoEndpoint(error);
    // The page says itself that there is no programme, which is no failure.
    const loadError = isNotOffered ? '' : failureText(error, 'Could not load growth dashboard.');
    growth.set({ error: loadError, loadError, isNotOffered });
  }
  growth.set({ isLoading: false });
}

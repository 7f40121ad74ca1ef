/*
 * Loads the partner applications into the store, sends decisions on them, and reads the profiles
 * that applicants submitted.
 */
import { type GrowthApplicationRow, growthService } from '#/services/growthService.ts';
import { failureText } from '#/services/lib/index.ts';
import { act, type Growth } from '../growth.ts';
import { loadGrowthDashboard } from '../loadGrowthDashboard.ts';

/** After a failure, the previous list stays. */
export async function loadGrowthApplications(growth: Growth): Promise<void> {
  // A load overtaken by a newer one writes nothing, not even the loading flag, which by then
  // belongs to the newer load.
  const isLatest = growth.get().applicationLoads.start();
  growth.set({ areApplicationsLoading: true });
  try {
    const response = await growthService.getAdminApplications();
    if (isLatest()) growth.set({ applications: response?.applications ?? [] });
  } catch (error) {
    if (isLatest()) growth.set({ error: failureText(error, 'Administrator access could not be verified.') });
  }
  if (isLatest()) growth.set({ areApplicationsLoading: false });
}

export const reviewGrowthApplication = (growth: Growth, id: string, decision: 'approve' | 'reject'): Promise<void> =>
  act(
    growth,
    async () => {
      await growthService.reviewApplication(id, decision);
      // Catches its own failure, so a decision that went through is not reported as failed.
      // Awaiting it keeps the buttons disabled until the list is refreshed.
      await loadGrowthApplications(growth);
      await loadGrowthDashboard(growth);
      return decision === 'approve' ? 'Growth Partner approved.' : 'Application rejected.';
    },
    'Could not update application.',
  );

/** The submitted profiles. Applicants wrote them, so any part may be missing or wrong. */
export function submittedProfiles({ social_profiles_json }: GrowthApplicationRow): { id: number; platform: string; url: string }[] {
  try {
    const profiles: unknown = JSON.parse(social_profiles_json);
    if (!Array.isArray(profiles)) return [];
    // A null entry becomes "Profile" with an empty address.
    return profiles.map((profile, id) => ({ id, platform: String(profile?.platform || 'Profile'), url: String(profile?.url ?? '') }));
  } catch {
    return [];
  }
}

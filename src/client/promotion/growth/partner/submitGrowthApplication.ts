/*
 * Turns the form state into a request, sends it and reloads the dashboard so that the page shows
 * the new application.
 */
import { type GrowthApplicationRequest, growthService } from '#/services/growthService.ts';
import { act, type Growth } from '../growth.ts';
import { loadGrowthDashboard } from '../loadGrowthDashboard.ts';

/** Rows without a URL are left out. */
export function applicationBody({
  profiles,
  applicant,
}: Pick<ReturnType<Growth['get']>, 'profiles' | 'applicant'>): GrowthApplicationRequest {
  // Both the profile list and the audience band are taken from these rows, so a row without a URL
  // influences neither.
  const filled = profiles.filter(({ url }) => url.trim());
  // The band is the audience of the first remaining row, or undefined if that is empty. For
  // creators, "12" gives 12, while "", "abc" and "-5" all give 0.
  return {
    socialProfiles: filled.map(({ platform, url, audienceSize }) => ({ platform, url: url.trim(), audienceSize: audienceSize.trim() })),
    audienceSizeBand: filled[0]?.audienceSize || undefined,
    creatorOnboardingEstimate: Math.max(0, Number(applicant.creators) || 0),
    countryCode: applicant.country.toUpperCase(),
    languageCode: applicant.language,
    notes: applicant.notes,
  };
}

export async function submitGrowthApplication(growth: Growth): Promise<void> {
  // Taken once before the request, so later edits to the form do not change what is sent.
  const body = applicationBody(growth.get());
  if (body.socialProfiles.length === 0) return growth.set({ error: 'Add at least one public social profile or community link.' });
  growth.set({ error: '' });
  await act(
    growth,
    async () => {
      // The reload has to follow the request for the dashboard to include its result.
      // loadGrowthDashboard stores its own failures instead of throwing, so a failed reload does
      // not make a sent application count as failed.
      const response = await growthService.apply(body);
      await loadGrowthDashboard(growth);
      return response?.status === 'approved' ? 'Growth Partner access activated.' : 'Growth Partner application submitted.';
    },
    'Could not submit the application.',
  );
}

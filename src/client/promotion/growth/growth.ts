import { whileCurrent } from '#/services/accountScope.ts';
import type { CampaignStatus, GrowthApplicationRow, GrowthDashboardData, ReferralLink } from '#/services/growthService.ts';
import { createStore, failureText, latestOnly, notify } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';

export type Section = 'overview' | 'links' | 'materials' | 'earnings' | 'payouts' | 'partner' | 'admin';

/** Form input: the numbers are texts as typed. */
export interface SocialProfile {
  /** Identifies the row while editing. */
  key: number;
  platform: string;
  url: string;
  audienceSize: string;
}

/** Form input: the times are local, as in "2026-03-05T09:00", or empty. */
export interface CampaignForm {
  status: CampaignStatus;
  startsAt: string;
  endsAt: string;
}

const INITIAL = {
  dashboard: {} as GrowthDashboardData,
  section: 'overview' as Section,
  /** Counts the calls of `showSection`, each of which scrolls to the section. */
  jumps: 0,
  isLoading: true,
  /** The server has no referral programme. */
  isNotOffered: false,
  /** One action runs at a time. */
  isBusy: false,
  error: '',
  /** The error of the last load, which can be tried again. */
  loadError: '',
  copiedKey: '',
  profiles: [{ key: 0, platform: 'Instagram', url: '', audienceSize: '' }] as SocialProfile[],
  applicant: { creators: '10', country: 'NG', language: 'en', notes: '' },
  campaignForm: { status: 'draft', startsAt: '', endsAt: '' } as CampaignForm,
  applications: [] as GrowthApplicationRow[],
  areApplicationsLoading: false,
};

/** The state of one visit to the dashboard. It includes the forms, so that their input survives a reload or a change of section. */
export const createGrowth = () => createStore({ ...INITIAL, applicationLoads: latestOnly() });

export type Growth = ReturnType<typeof createGrowth>;

export const mainLink = ({ links }: GrowthDashboardData): ReferralLink | undefined => links?.[0];

/** Selects a section that is further down the page, and scrolls to it. */
export const showSection = (growth: Growth, section: Section): void => growth.set(({ jumps }) => ({ section, jumps: jumps + 1 }));

/** Runs a member's action unless another one is running, and shows the notice that it resolves to, or its error. */
export async function act(growth: Growth, action: () => Promise<string>, fallbackError: string): Promise<void> {
  if (growth.get().isBusy || !requireAccount('Sign in to take part in the growth programme.')) return;
  growth.set({ isBusy: true });
  try {
    notify(await whileCurrent(action()));
  } catch (error) {
    growth.set({ error: failureText(error, fallbackError) });
  } finally {
    growth.set({ isBusy: false });
  }
}

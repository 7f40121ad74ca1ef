/*
 * Wraps the API of the referral programme, for participants as well as for the admins who decide
 * on applications and set the campaign's schedule. Each method starts a request and hands its
 * promise to `read`, which returns the bare data or throws. Nothing is cached here, so a caller
 * that changes something has to load the dashboard again to see the effect.
 */
import { apiClient, type Envelope } from './api/apiClient.ts';
import { lookUp } from './api/lookUp.ts';
import { readData } from './api/readData.ts';

export type CampaignStatus = 'draft' | 'scheduled' | 'active' | 'paused' | 'settling' | 'closed';

/** Times are in milliseconds, null where none is set. */
export interface CampaignSchedule {
  status: CampaignStatus;
  startsAt: number | null;
  endsAt: number | null;
}

export interface ReferralLink {
  id: string;
  label: string;
  url: string;
  code: string;
  clicks: number;
}

export interface ReferralCommission {
  id: string;
  created_at: number;
  product_type: string;
  /**
   * Money is counted in kobo, a hundredth of a naira, so 150000 stands for 1,500 naira. Divide
   * only for display.
   */
  eligible_net_revenue_kobo: number;
  commission_kobo: number;
  status: 'pending' | 'available' | 'paid' | 'disputed' | 'reversed';
}

export interface ReferralPayout {
  id: string;
  requested_at: number;
  amount_kobo: number;
  status: string;
  failure_reason?: string | null;
  processed_at?: number | null;
}

export type ApplicationStatus = 'pending' | 'approved' | 'rejected';

export interface GrowthDashboardData {
  campaign?: CampaignSchedule & { minPayoutKobo?: number };
  /** Missing until the user joins. */
  participant?: { type: string; status: string; createdAt: number };
  totals?: { referrals: number; qualifyingPurchases: number; pendingKobo: number; availableKobo: number };
  /** The first one is the link to share. */
  links: ReferralLink[];
  recentCommissions: ReferralCommission[];
  payouts: ReferralPayout[];
  application?: { status: ApplicationStatus; created_at: number };
  adminAccess: boolean;
}

export interface PartnerApplication {
  socialProfiles: { platform: string; url: string; audienceSize: string }[];
  audienceSizeBand?: string;
  creatorOnboardingEstimate: number;
  countryCode: string;
  languageCode: string;
  notes: string;
}

export interface ApplicationForReview {
  id: string;
  display_name: string;
  username: string;
  audience_size_band: string | null;
  creator_onboarding_estimate: number;
  created_at: number;
  status: ApplicationStatus;
  /** JSON of a list of `platform` and `url`. */
  social_profiles_json: string;
  notes: string | null;
}

/**
 * Takes the promise rather than the response, so the methods below can pass their calls straight
 * in. A request that rejects does so through here unchanged.
 */
async function read<Data>(request: Promise<Envelope<Data>>): Promise<Data> {
  // `error` is split off so that it can be left out: one that is plain text, such as "Not Found",
  // never reaches `readData`, while an error object is put back.
  const { error, ...answer } = await request;
  // Only the server's own words are worth showing.
  return readData(typeof error === 'object' ? { ...answer, error } : answer, 'Growth request failed.');
}

/** The referral programme. */
export const growthService = {
  getDashboard: () => read(lookUp<GrowthDashboardData>('/api/growth/dashboard')),
  join: (type: string) => read(apiClient.post('/api/growth/join', { type })),
  // The code becomes part of the path, so it is escaped: "a/b" is sent as "a%2Fb" and stays one
  // segment.
  trackClick: (code: string) => read(apiClient.post(`/api/growth/click/${encodeURIComponent(code)}`, {})),
  attribute: (code: string) => read(apiClient.post('/api/growth/attribute', { code })),
  /** "approved" means that access was granted at once. */
  apply: (application: PartnerApplication) => read(apiClient.post<{ status: ApplicationStatus }>('/api/growth/apply', application)),
  getAdminApplications: () => read(lookUp<{ applications: ApplicationForReview[] }>('/api/growth/admin/applications')),
  // The decision is a verb, "approve" or "reject", unlike the `ApplicationStatus` values
  // "approved" and "rejected".
  reviewApplication: (id: string, decision: 'approve' | 'reject') =>
    read(apiClient.post(`/api/growth/admin/applications/${encodeURIComponent(id)}`, { decision })),
  // Sends the whole schedule, status included, so a caller that changes one time has to pass the
  // other values along, with null for a time that is not set.
  updateCampaign: (schedule: CampaignSchedule) => read(apiClient.post('/api/growth/admin/campaign', schedule)),
};

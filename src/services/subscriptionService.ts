import { apiClient } from './api/apiClient.ts';
import { lookUp } from './api/lookUp.ts';
import { readData } from './api/readData.ts';
import { newPaymentReference } from './paymentReference.ts';

export interface ProductSubscription {
  productType: 'creator_tools' | 'comment_creator';
  /** "creator_badge", "creator_pro" or "creator_elite"; "comment_creator_plus" or "comment_creator_pro". */
  planId: string;
  /** "active" while the plan is valid. */
  status: string;
  startsAt?: number;
  expiresAt?: number;
  /** A test entitlement, granted without payment. */
  isTest: boolean;
}

export interface CommentCreatorEligibility {
  eligible: boolean;
  requiredTipTotalKobo: number;
  /** The total that the user has tipped so far. */
  qualifyingTipTotalKobo: number;
}

export interface PremiumTestMode {
  /** This account may switch test entitlements. */
  enabled: boolean;
}

export interface SubscriptionOrder {
  /** Such as "comment_basic" or "comment_pro". */
  tier: string;
  cycle: 'monthly' | 'quarterly';
  /** Idempotency key: the same for every retry of one payment. */
  clientReference?: string;
}

export interface TestEntitlement {
  productType: 'creator_tools' | 'creator_interaction_identity' | 'comment_creator';
  planId: string;
}

const IDS_PER_REQUEST = 50;

async function getActiveAmong(userIds: string[]): Promise<string[]> {
  const path = `/api/subscriptions/comment-creator-status?userIds=${encodeURIComponent(userIds.join(','))}`;
  const data = readData(await lookUp<{ activeUserIds?: string[] }>(path), 'Could not check Comment Creator status.');
  return (data?.activeUserIds ?? []).map(String);
}

/** The paid plans of creators and commenters. */
export const kelumiSubscriptionService = {
  async get(): Promise<ProductSubscription[]> {
    const response = await lookUp<{ subscriptions?: ProductSubscription[] }>('/api/subscriptions');
    return readData(response, 'Could not load your subscriptions.')?.subscriptions ?? [];
  },

  /** Buys a plan with wallet funds. */
  async checkout({ tier, cycle, clientReference = newPaymentReference('subc_') }: SubscriptionOrder) {
    const response = await apiClient.post<{ availableKobo: number }>('/api/subscriptions/checkout', { tier, cycle, clientReference });
    return readData(response, 'Could not complete wallet checkout.');
  },

  verify: async (reference: string) =>
    readData(
      await apiClient.post<{ active: boolean }>('/api/subscriptions/verify', { reference }),
      'Subscription payment could not be verified.',
    ),

  /** Which of these users have an active Comment Creator plan. */
  async getPublicCommentCreatorStatus(userIds: readonly (string | null | undefined)[]): Promise<{ activeUserIds: string[] }> {
    const ids = [...new Set(userIds.map((id) => String(id ?? '').trim()).filter(Boolean))];
    const active = new Set<string>();
    for (let start = 0; start < ids.length; start += IDS_PER_REQUEST) {
      for (const id of await getActiveAmong(ids.slice(start, start + IDS_PER_REQUEST))) active.add(id);
    }
    return { activeUserIds: [...active] };
  },

  getCommentCreatorEligibility: async () =>
    readData(
      await lookUp<CommentCreatorEligibility>('/api/subscriptions/comment-creator-eligibility'),
      'Could not check Comment Creator eligibility.',
    ),

  getTestMode: async () => readData(await lookUp<PremiumTestMode>('/api/subscriptions/test-mode'), 'Could not check premium test mode.'),

  setTestEntitlement: async (entitlement: TestEntitlement) =>
    readData(await apiClient.post('/api/subscriptions/test-entitlement', entitlement), 'Could not switch the test entitlement.'),

  clearTestEntitlements: async () =>
    readData(await apiClient.post('/api/subscriptions/test-entitlement', { action: 'clear' }), 'Could not clear test entitlements.'),
};

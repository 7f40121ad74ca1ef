import { apiClient } from './api/apiClient.ts';
import { lookUp } from './api/lookUp.ts';

/** A suggestion to support a creator. */
export interface SupportOpportunity {
  creatorId: string;
  /** The server's ranking, echoed in events. */
  score: number;
  reason: 'high_affinity' | 'repeat_engagement' | 'deep_engagement';
  suggestedSupport: 'tip' | 'subscribe' | 'paid_content';
  suggestedAmountNaira: number;
  /** "repeat_support", "relationship", "high_engagement", or another value, which gets the default text. */
  decisionReason: string;
  /** `username` comes without "@". */
  creator: { id: string; username: string; displayName: string; avatarUrl: string; isVerified: boolean };
}

export interface SupportEvent {
  type: 'shown' | 'dismissed' | 'actioned';
  creatorId: string;
  score: number;
}

export const supportService = {
  /** Empty if the server has no suggestions or returns an error. */
  async getOpportunities(limit = 5): Promise<SupportOpportunity[]> {
    const response = await lookUp(`/api/support/opportunities?limit=${Math.min(10, Math.max(1, limit))}`);
    // This response has its list at the top level, not in `data`.
    const { opportunities } = response as { opportunities?: SupportOpportunity[] };
    return Array.isArray(opportunities) ? opportunities : [];
  },

  async recordEvent({ type, creatorId, score }: SupportEvent): Promise<void> {
    await apiClient.post('/api/support/events', { type, creatorId, score });
  },
};

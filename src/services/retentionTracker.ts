import type { BehaviorEventType } from '#/shared/behaviorEvents.ts';
import { apiClient } from './api/apiClient.ts';

export interface RetentionEvent {
  /** Tips are recorded by the server. */
  event: Exclude<BehaviorEventType, 'tip'>;
  /** The id of the post, reel or account. */
  entityId: string;
  creatorId?: string;
  category?: string;
  durationMs?: number;
}

/** Reports the signed-in user's activity for feed ranking. Throws only on a network error. */
export const retentionTracker = {
  async event(event: RetentionEvent): Promise<void> {
    // Some events are reported as the page closes.
    if (event.entityId) await apiClient.request('/api/retention/event', { method: 'POST', keepalive: true, body: JSON.stringify(event) });
  },
};

import { apiClient } from './api/apiClient.ts';

type RetentionEventName =
  | 'follow'
  | 'unfollow'
  | 'like'
  | 'unlike'
  | 'save'
  | 'share'
  | 'comment_create'
  | 'feed_view'
  | 'feed_dwell'
  | 'feed_not_interested'
  | 'reel_view'
  | 'reel_skip'
  | 'reel_complete'
  | 'reel_replay'
  | 'reel_hide';

export interface RetentionEvent {
  event: RetentionEventName;
  /** The id of the post, reel or account. */
  entityId: string;
  creatorId?: string;
  category?: string;
  durationMs?: number;
}

/** Reports the signed-in user's activity for feed ranking. Throws only on a network error. */
export const retentionTracker = {
  async event(event: RetentionEvent): Promise<void> {
    if (event.entityId) await apiClient.post('/api/retention/event', event);
  },
};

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
  /** The post, reel or account that it is about. */
  entityId: string;
  creatorId?: string;
  category?: string;
  durationMs?: number;
}

/** Reports what the signed-in user does, so that the feed can learn from it. Only a lost connection throws. */
export const retentionTracker = {
  async event(event: RetentionEvent): Promise<void> {
    if (event.entityId) await apiClient.post('/api/retention/event', event);
  },
};

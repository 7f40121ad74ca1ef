import { useEffect } from 'react';
import { getEngagement } from '#/services/engage.ts';
import { updatePost } from '#/services/state/posts.ts';

/** Reloads the post's comment count on mount. If the request fails, the count from the feed stays. */
export function useFreshCommentsCount(postId: string): void {
  useEffect(() => {
    getEngagement(postId).then(
      ({ commentsCount }) => updatePost(postId, { commentsCount }),
      () => undefined,
    );
  }, [postId]);
}

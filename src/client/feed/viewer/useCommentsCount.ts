import { useEffect, useState } from 'react';
import { apiClient } from '#/services/apiClient.ts';
import { postPath } from '#/services/postPath.ts';
import type { FeedPost } from '#/services/records.ts';
import type { EngagementSummary } from '#/shared/wire/comments.ts';

/** The number of comments, read anew when the viewer opens. A failed reading leaves what the feed told. */
export function useCommentsCount({ id, commentsCount }: FeedPost): [number, (count: number) => void] {
  const [count, setCount] = useState(commentsCount);
  useEffect(() => {
    let isCurrent = true;
    apiClient.get<EngagementSummary>(`${postPath(id)}/engagement`).then(
      ({ data }) => isCurrent && data && setCount(data.commentsCount),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [id]);
  return [count, setCount];
}

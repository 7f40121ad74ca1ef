import { useEffect, useEffectEvent, useState } from 'react';
import { apiClient } from '#/services/api/apiClient.ts';
import { postPath } from '#/services/api/postPath.ts';
import type { FeedPost } from '#/services/records.ts';
import { patchPost } from '#/services/state/homeFeed.ts';
import type { EngagementSummary } from '#/shared/wire/comments.ts';

/** The number of comments, read anew when the viewer opens and kept in step with the card. A failed reading leaves what the feed told. */
export function useCommentsCount({ id, commentsCount }: FeedPost): [number, (count: number) => void] {
  const [count, setCount] = useState(commentsCount);
  useEffect(() => setCount(commentsCount), [commentsCount]);
  const adopt = (counted: number) => {
    setCount(counted);
    if (counted !== commentsCount) patchPost(id, { commentsCount: counted });
  };
  const adoptNow = useEffectEvent(adopt);
  useEffect(() => {
    let isCurrent = true;
    apiClient.get<EngagementSummary>(`${postPath(id)}/engagement`).then(
      ({ data }) => isCurrent && data && adoptNow(data.commentsCount),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [id]);
  return [count, adopt];
}

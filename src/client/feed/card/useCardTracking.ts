import { type RefObject, useEffect, useEffectEvent } from 'react';
import { watchVisible } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import type { FeedCardProps } from '../types.ts';
import { showsVideo } from './mediaRules.ts';
import { trackEngagement } from './trackEngagement.ts';

const SEEN_SHARE = 0.25;
const VIEWS_REFRESH_MS = 30_000;

const DWELL_SHARE = 0.6;
const SHORTEST_DWELL = 2000;
const LONGEST_DWELL = 3_600_000;

type TrackedCard = Pick<FeedCardProps, 'post' | 'onView' | 'onRefreshViews'> & { mediaUrl: string; isDrawn: boolean; onSeen(): void };

/** Counts the card as seen, keeps its number of views fresh while it is on screen, and measures how long it is looked at. */
export function useCardTracking(card: RefObject<Element | null>, tracked: TrackedCard): void {
  const { post, mediaUrl, isDrawn, onView, onRefreshViews, onSeen } = tracked;
  const isCounted = isDrawn && Boolean(onView);
  const refreshViews = useEffectEvent(() => onRefreshViews?.(post.id));
  const see = useEffectEvent(() => {
    onSeen();
    // A clip counts when it starts to play.
    if (!showsVideo(post, mediaUrl)) onView?.(post.id, post.creator.id, post.category);
    refreshViews();
  });
  useEffect(() => {
    if (!card.current || !isCounted) return;
    let timer: ReturnType<typeof setInterval> | undefined;
    const rest = () => {
      clearInterval(timer);
      timer = undefined;
    };
    const unwatch = watchVisible(card.current, [SEEN_SHARE], ({ isIntersecting, intersectionRatio }) => {
      if (!isIntersecting || intersectionRatio < SEEN_SHARE) return rest();
      see();
      timer ??= setInterval(() => refreshViews(), VIEWS_REFRESH_MS);
    });
    return () => {
      unwatch();
      rest();
    };
  }, [card, isCounted]);

  const reportDwell = useEffectEvent((since: number) => {
    const durationMs = Math.min(LONGEST_DWELL, Date.now() - since);
    if (durationMs >= SHORTEST_DWELL) trackEngagement(post, 'feed_dwell', { durationMs });
  });
  useEffect(() => {
    if (!card.current || !isDrawn || !currentUserId()) return;
    let since: number | undefined;
    const leave = () => {
      if (since !== undefined) reportDwell(since);
      since = undefined;
    };
    const unwatch = watchVisible(card.current, [0, DWELL_SHARE, 1], ({ isIntersecting, intersectionRatio }) => {
      if (isIntersecting && intersectionRatio >= DWELL_SHARE) since ??= Date.now();
      else leave();
    });
    return () => {
      unwatch();
      leave();
    };
  }, [card, isDrawn]);
}

/*
 * Watches a feed card in two ways: one watch records views and polls the view count, the other
 * times how long most of the card stays in view. Both wait until the card is rendered, and the
 * second also needs a signed-in user. Their callbacks are effect events that read the latest
 * props, so a changed post does not restart a watch.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { watchVisible } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { recordView, refreshViews } from '#/services/state/engagement/viewRecorder.ts';
import type { FeedCardProps } from '../types.ts';
import { showsVideo } from './mediaRules.ts';
import { trackEngagement } from './trackEngagement.ts';

const VIEW_THRESHOLD = 0.25;
const VIEWS_REFRESH_MS = 30_000;

const DWELL_THRESHOLD = 0.6;
const MIN_DWELL_MS = 2000;
const MAX_DWELL_MS = 3_600_000;

type TrackedCard = Pick<FeedCardProps, 'post' | 'trackViews'> & { mediaUrl: string; isRendered: boolean; onSeen(): void };

/** Records a view, refreshes the view count while the card is visible, and reports dwell time. */
export function useCardTracking(card: RefObject<Element | null>, tracked: TrackedCard): void {
  const { post, mediaUrl, isRendered, trackViews, onSeen } = tracked;
  const isCounted = isRendered && Boolean(trackViews);
  const refresh = useEffectEvent(() => refreshViews(post.id));
  const onVisible = useEffectEvent(() => {
    onSeen();
    // A video's view is recorded when playback starts.
    if (!showsVideo(post, mediaUrl)) recordView(post.id, post.creator.id, post.category);
    refresh();
  });
  useEffect(() => {
    if (!card.current || !isCounted) return;
    let timer: ReturnType<typeof setInterval> | undefined;
    const stopTimer = () => {
      clearInterval(timer);
      timer = undefined;
    };
    const unwatch = watchVisible(card.current, [VIEW_THRESHOLD], ({ isIntersecting, intersectionRatio }) => {
      if (!isIntersecting || intersectionRatio < VIEW_THRESHOLD) return stopTimer();
      onVisible();
      // `??=` keeps a single interval when the callback runs again for a visible card. `stopTimer`
      // resets the variable, or no new interval could start on the next visit.
      timer ??= setInterval(() => refresh(), VIEWS_REFRESH_MS);
    });
    return () => {
      unwatch();
      stopTimer();
    };
  }, [card, isCounted]);

  const reportDwell = useEffectEvent((since: number) => {
    // A stay of 1,500 ms sends nothing, one of 5,000 ms is sent as it is, and two hours are cut to
    // 3,600,000 ms.
    const durationMs = Math.min(MAX_DWELL_MS, Date.now() - since);
    if (durationMs >= MIN_DWELL_MS) trackEngagement(post, 'feed_dwell', { durationMs });
  });
  useEffect(() => {
    if (!card.current || !isRendered || !currentUserId()) return;
    let since: number | undefined;
    const endDwell = () => {
      if (since !== undefined) reportDwell(since);
      since = undefined;
    };
    const unwatch = watchVisible(card.current, [0, DWELL_THRESHOLD, 1], ({ isIntersecting, intersectionRatio }) => {
      // A ratio of 0.7 starts the clock, a later 1 keeps that first start time, and 0.5 ends the
      // stay.
      if (isIntersecting && intersectionRatio >= DWELL_THRESHOLD) since ??= Date.now();
      else endDwell();
    });
    return () => {
      unwatch();
      // Reports a stay that is still running when the card goes away. After an earlier `endDwell`,
      // `since` is undefined and nothing is sent twice.
      endDwell();
    };
  }, [card, isRendered]);
}

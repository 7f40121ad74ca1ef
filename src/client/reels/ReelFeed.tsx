import { CircleAlert } from 'lucide-react';
import { memo, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { cx, EmptyState } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { loadMoreReels } from '#/services/state/reels.ts';
import { ReelView } from './ReelView.tsx';
import { reelsScreen } from './reelsScreen.ts';
import { wheelSteps } from './wheelSteps.ts';

/** More than half, so that only one reel qualifies and a hesitant swipe does not restart the video. */
const ACTIVE_SHARE = 0.6;
/** How many reels on each side of the active one are rendered. The others are empty boxes. */
const NEIGHBOURS = 2;
/** The outer neighbours wait this long, so that rendering them does not delay the new video. */
const SETTLE_MS = 500;
const SCROLL_END_MS = 100;
const WHEEL_REST_MS = 300;

/** Whether something in the reel under the pointer, such as a long caption, can scroll in the wheel's direction. */
function canScrollInside(feed: Element, { target, deltaY }: WheelEvent): boolean {
  const box = (target as Element).closest('.overflow-y-auto');
  if (!box || box === feed) return false;
  return deltaY < 0 ? box.scrollTop > 0 : box.scrollTop + box.clientHeight < box.scrollHeight - 1;
}

/** The ids of the reels on screen, of which there are two during a swipe. */
export function reelsOnScreen(): string[] {
  const items = [...document.querySelectorAll<HTMLElement>('.reel-item-container')];
  const feed = items[0]?.parentElement?.getBoundingClientRect();
  if (!feed) return [];
  const isOnScreen = ({ top, bottom }: DOMRect) => bottom > feed.top + 1 && top < feed.bottom - 1;
  return items.filter((item) => isOnScreen(item.getBoundingClientRect())).map(({ dataset }) => dataset.id ?? '');
}

interface ReelFeedProps {
  visibleReels: ReelItem[];
  activeIndex: number;
}

/** The snapping list. Scrolling selects the active reel, and selecting one elsewhere scrolls to it. */
export function ReelFeed({ visibleReels, activeIndex }: ReelFeedProps) {
  const feed = useRef<HTMLDivElement>(null);
  const onScreen = useRef<{ index: number; id: string | undefined }>(undefined);
  const activeId = visibleReels[activeIndex]?.id;
  // A reaction's pause button and timeline belong to one reel.
  const isLocked = useStore(reelsScreen, (state) => state.reactionTarget !== null);
  const ids = visibleReels.map(({ id }) => id).join(' ');
  const [settledIndex, setSettledIndex] = useState(activeIndex);
  useEffect(() => {
    const timer = setTimeout(() => setSettledIndex(activeIndex), SETTLE_MS);
    return () => clearTimeout(timer);
  }, [activeIndex]);

  useLayoutEffect(() => {
    // The reel that was left is now inert and loses the focus, after which the arrow keys would no longer scroll.
    const focused = document.activeElement;
    if (focused?.matches('body, h1') || focused?.closest('.reel-item-container[aria-hidden=true]'))
      feed.current?.focus({ preventScroll: true });
    const before = onScreen.current;
    if (!feed.current || (before?.index === activeIndex && before.id === activeId)) return;
    onScreen.current = { index: activeIndex, id: activeId };
    // A longer animation would play every reel that it passes, and count each as viewed.
    const isStep = before && Math.abs(before.index - activeIndex) === 1 && ids.split(' ')[before.index] === before.id;
    const items = feed.current.children;
    // After a change of the list, Firefox returns to the reel that it snapped to last, unless the feed has really moved since.
    if (!isStep) items[activeIndex === 0 ? 1 : 0]?.scrollIntoView({ behavior: 'instant' });
    items[activeIndex]?.scrollIntoView({ behavior: isStep ? 'auto' : 'instant' });
  }, [activeIndex, activeId, ids]);

  useLayoutEffect(() => {
    const root = feed.current;
    if (!root) return;
    const observer = new IntersectionObserver(
      (entries) => {
        const entry = entries.findLast(({ intersectionRatio }) => intersectionRatio >= ACTIVE_SHARE);
        if (!entry) return;
        const index = Number(entry.target.getAttribute('data-index'));
        const id = ids.split(' ')[index];
        onScreen.current = { index, id };
        reelsScreen.set({ activeId: id });
      },
      { root, threshold: ACTIVE_SHARE },
    );
    for (const item of root.children) observer.observe(item);
    return () => observer.disconnect();
  }, [ids]);

  useEffect(() => {
    const root = feed.current;
    if (!root) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    /** Where the wheel is scrolling to. */
    let target: number | undefined;
    const loadNearEnd = () => {
      if (root.scrollTop + 3 * root.clientHeight >= root.scrollHeight - 1) loadMoreReels();
    };
    // Measuring forces a layout, so it waits for the scrolling to end.
    const onScrollEnd = () => {
      loadNearEnd();
      root.removeAttribute('data-scrolling');
      target = undefined;
    };
    const onScroll = () => {
      // An attribute instead of state, so that scrolling renders nothing.
      root.toggleAttribute('data-scrolling', true);
      clearTimeout(timer);
      timer = setTimeout(onScrollEnd, SCROLL_END_MS);
    };
    const readStep = wheelSteps();
    let lastWheelAt = Number.NEGATIVE_INFINITY;
    let isInCaption = false;
    // A notch of the wheel moves the feed so little that it would snap back.
    const onWheel = (event: WheelEvent) => {
      const isSideways = event.deltaMode === 0 && Math.abs(event.deltaX) > Math.abs(event.deltaY);
      // At the end of a long caption, the wheel must rest before it scrolls the feed.
      if (event.timeStamp - lastWheelAt > WHEEL_REST_MS) isInCaption = canScrollInside(root, event);
      lastWheelAt = event.timeStamp;
      if (event.ctrlKey || isSideways || isInCaption || reelsScreen.get().reactionTarget) return;
      event.preventDefault();
      const step = readStep(event);
      if (step === 0) return;
      const from = target ?? Math.round(root.scrollTop / root.clientHeight);
      target = Math.max(0, Math.min(from + step, root.children.length - 1));
      root.children[target]?.scrollIntoView();
      loadNearEnd();
    };
    root.addEventListener('scroll', onScroll, { passive: true });
    // At the last reel nothing scrolls, so after a failed request only a touch or the wheel can request the next page again.
    root.addEventListener('touchend', loadNearEnd, { passive: true });
    root.addEventListener('wheel', onWheel, { passive: false });
    return () => {
      root.removeEventListener('scroll', onScroll);
      root.removeEventListener('touchend', loadNearEnd);
      root.removeEventListener('wheel', onWheel);
      clearTimeout(timer);
    };
  }, []);

  return (
    <section
      ref={feed}
      aria-label="Reels"
      tabIndex={-1}
      className={cx(
        // As wide as the window, so that the mouse wheel also works beside the column.
        'group/feed isolate mx-[calc(50%-50dvw)] h-full snap-y snap-mandatory overscroll-contain scroll-smooth outline-none [overflow-anchor:none] [scrollbar-width:none]',
        isLocked ? 'overflow-hidden' : 'overflow-y-auto',
      )}
    >
      {visibleReels.map((reel, index) => (
        <ReelSlot
          key={reel.id}
          reel={reel}
          index={index}
          isActive={index === activeIndex}
          isNear={Math.abs(index - activeIndex) <= 1 || Math.abs(index - settledIndex) <= NEIGHBOURS}
        />
      ))}
    </section>
  );
}

interface ReelSlotProps {
  reel: ReelItem;
  index: number;
  isActive: boolean;
  isNear: boolean;
}

const ReelSlot = memo(function ReelSlot({ reel, index, isActive, isNear }: ReelSlotProps) {
  return (
    <div
      data-index={index}
      data-id={reel.id}
      aria-hidden={!isActive}
      className="reel-item-container relative mx-auto h-full max-w-column snap-start snap-always contain-strict"
    >
      {(isActive || isNear) && (
        <ErrorBoundary fallback={BROKEN_REEL}>
          <ReelView reel={reel} isActive={isActive} />
        </ErrorBoundary>
      )}
    </div>
  );
});

const BROKEN_REEL = (
  <EmptyState icon={CircleAlert} title="This Reel could not be displayed." className="h-full justify-center">
    Swipe to keep watching.
  </EmptyState>
);

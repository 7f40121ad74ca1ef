import { RotateCw } from 'lucide-react';
import { type ReactNode, type TouchEvent, useEffect, useRef, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { homeFeed, refreshHomeFeed } from '#/services/state/homeFeed.ts';
import { isPulledFarEnough, mayPull, pullHeight } from './pull.ts';

const REFRESHING_HEIGHT = 60;

/** Refreshes the feed when the user pulls down from the top of the page. */
export function PullToRefresh({ children }: { children: ReactNode }) {
  const isRefreshing = useStore(homeFeed, (state) => state.isRefreshing);
  /** The indicator's height; null while not pulling. */
  const [pulled, setPulled] = useState<number | null>(null);
  /** Where the touch started; null if it cannot become a pull. */
  const start = useRef<number | null>(null);
  const frame = useRef(0);
  const lastScrollAt = useRef(0);

  useEffect(() => {
    const recordScroll = () => {
      lastScrollAt.current = Date.now();
    };
    window.addEventListener('scroll', recordScroll, { passive: true });
    return () => window.removeEventListener('scroll', recordScroll);
  }, []);

  const begin = ({ touches }: TouchEvent) => {
    const isAllowed = !isRefreshing && mayPull(window.scrollY, lastScrollAt.current, Date.now());
    start.current = isAllowed ? (touches[0]?.clientY ?? null) : null;
  };

  const cancel = () => {
    cancelAnimationFrame(frame.current);
    start.current = null;
    setPulled(null);
  };

  const move = ({ touches }: TouchEvent) => {
    if (start.current === null || isRefreshing) return;
    const travel = (touches[0]?.clientY ?? 0) - start.current;
    if (window.scrollY > 0 || travel < 0) return cancel();
    const height = pullHeight(travel);
    if (height === 0) return;
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(() => setPulled(height));
  };

  const end = () => {
    if (pulled !== null && isPulledFarEnough(pulled)) refreshHomeFeed();
    cancel();
  };

  const height = isRefreshing ? REFRESHING_HEIGHT : (pulled ?? 0);
  return (
    <div onTouchStart={begin} onTouchMove={move} onTouchEnd={end} onTouchCancel={cancel}>
      <div
        aria-hidden={height === 0}
        className={cx(
          'flex items-center justify-center gap-2 overflow-hidden text-sm font-bold text-muted',
          pulled === null && 'transition-[height] duration-300',
          height === 0 && 'invisible',
        )}
        style={{ height }}
      >
        <RotateCw
          aria-hidden
          size={18}
          className={cx('text-amber', isRefreshing && 'animate-spin')}
          style={pulled === null ? undefined : { rotate: `${pulled * 6}deg`, scale: Math.min(pulled / 55, 1.2) }}
        />
        Refresh
      </div>
      {children}
    </div>
  );
}

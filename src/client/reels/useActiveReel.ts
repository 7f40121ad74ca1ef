import { useLayoutEffect, useState } from 'react';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { navigation, setReelFinder } from '#/services/state/navigation.ts';
import { reelsScreen } from './reelsScreen.ts';

/** The position of the active reel. When that reel leaves the list, the one that takes its place becomes active. */
export function useActiveIndex(visibleReels: ReelItem[]): number {
  const activeId = useStore(reelsScreen, (state) => state.activeId);
  const found = activeId === null ? 0 : visibleReels.findIndex(({ id }) => id === activeId);
  const [lastFound, setLastFound] = useState(0);
  if (found >= 0 && found !== lastFound) setLastFound(found);
  const index = found >= 0 ? found : Math.max(0, Math.min(lastFound, visibleReels.length - 1));
  const successorId = found < 0 ? (visibleReels[index]?.id ?? null) : undefined;
  useLayoutEffect(() => {
    if (successorId !== undefined) reelsScreen.set({ activeId: successorId });
  }, [successorId]);
  return index;
}

setReelFinder(() => {
  const { activeId, activeCategory } = reelsScreen.get();
  return activeId === null ? null : { id: activeId, category: activeCategory };
});

/**
 * Opens the feed at the requested reel, in its category, as soon as it is loaded, or at the next one in `reelList` if its author was
 * blocked meanwhile. Returns true for the render before that, in which no other reel should start or count as viewed.
 */
export function useInitialReel(loaded: ReelItem[], reelList: ReelItem[]): boolean {
  const initialReel = useStore(navigation, (state) => state.initialReel);
  // After Back has returned before another screen was rendered, the reel still plays.
  const isActive = useStore(reelsScreen, ({ activeId }) => activeId === initialReel?.id);
  const [handled, setHandled] = useState<typeof initialReel>(null);
  const index = initialReel === handled ? -1 : loaded.findIndex(({ id }) => id === initialReel?.id);
  const pending = index < 0 ? undefined : (loaded.slice(index).find((reel) => reelList.includes(reel)) ?? loaded[index]);
  useLayoutEffect(() => {
    if (!pending) return;
    reelsScreen.set({ activeCategory: initialReel?.category ?? pending.category, activeId: pending.id });
    setHandled(initialReel);
  }, [pending, initialReel]);
  return pending !== undefined && !isActive;
}

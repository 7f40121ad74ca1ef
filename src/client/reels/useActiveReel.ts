import { useLayoutEffect, useState } from 'react';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { navigation } from '#/services/state/navigation.ts';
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

let lastPlace: { reelId: string; category: string } | undefined;

/** Lets Back lead to this reel again, if it leads to this tab. */
export function rememberPlace(reelId: string): void {
  if (!navigation.get().places.some(({ tab }) => tab === 'reels')) return;
  lastPlace = { reelId, category: reelsScreen.get().activeCategory };
  navigation.set({ initialReelId: reelId });
}

/**
 * Opens the feed at the requested reel, in its category, as soon as it is loaded. Returns true for the render before
 * that, in which no other reel should start or count as viewed.
 */
export function useInitialReel(loaded: ReelItem[]): boolean {
  const initialReelId = useStore(navigation, (state) => state.initialReelId);
  const [handledId, setHandledId] = useState<string>();
  const pending = initialReelId === handledId ? undefined : loaded.find(({ id }) => id === initialReelId);
  useLayoutEffect(() => {
    if (!pending) return;
    const activeCategory = lastPlace?.reelId === pending.id ? lastPlace.category : pending.category;
    reelsScreen.set({ activeCategory, activeId: pending.id });
    setHandledId(pending.id);
  }, [pending]);
  return pending !== undefined;
}

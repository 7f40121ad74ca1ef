import { createStore, storedText, useStore } from '../lib/index.ts';

export const TIP_GUIDE_STORAGE_KEY = 'kelumi_tip_discovered_v1';

const stored = storedText(TIP_GUIDE_STORAGE_KEY);
const guide = createStore({ isDiscovered: stored.read() === 'true' });

/** Whether the tip button has been used on this device. Until then, the first cards point at it. */
export const tipGuideStore = {
  isDiscovered: (): boolean => guide.get().isDiscovered,
  markDiscovered(): void {
    if (guide.get().isDiscovered) return;
    if (!stored.write('true')) console.warn('Storage error saving tip discovery: the guide will show again after a reload.');
    guide.set({ isDiscovered: true });
  },
  subscribe: (listener: () => void): (() => void) => guide.subscribe(listener),
};

export function useTipGuide() {
  return { isTipDiscovered: useStore(guide, ({ isDiscovered }) => isDiscovered), markTipDiscovered: tipGuideStore.markDiscovered };
}

import { createStore, storedText, useStore } from '../lib/index.ts';

const stored = storedText('kelumi_tip_discovered_v1');
const guide = createStore({ isDiscovered: stored.read() === 'true' });

/** Whether the tip button has been used on this device. Until then, the first cards point at it. */
export const tipGuideStore = {
  markDiscovered(): void {
    if (guide.get().isDiscovered) return;
    if (!stored.write('true')) console.warn('Storage error saving tip discovery: the guide will show again after a reload.');
    guide.set({ isDiscovered: true });
  },
};

export const useTipGuide = () => ({ isTipDiscovered: useStore(guide, ({ isDiscovered }) => isDiscovered) });

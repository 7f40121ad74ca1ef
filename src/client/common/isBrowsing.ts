import { isOverlayOpen } from '#/client/kit/index.ts';
import { navigation } from '#/services/state/navigation.ts';

/** Whether another screen may open unasked: the user is on Home or Reels, with nothing open on top and no text being typed. */
export function isBrowsing(): boolean {
  const { tab } = navigation.get();
  return (tab === 'home' || tab === 'reels') && !isOverlayOpen() && !document.activeElement?.matches(':read-write');
}

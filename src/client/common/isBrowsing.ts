import { isOverlayOpen } from '#/client/kit/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { search } from '#/services/state/search.ts';

/** Whether a sheet may open unasked: nothing else is open, and the user is not typing, because the sheet takes the focus. */
export const isFree = (): boolean => !isOverlayOpen() && !document.activeElement?.matches(':read-write');

/** Whether another screen may open unasked: the user also looks at Home or Reels, and not for something. */
export function isBrowsing(): boolean {
  const { tab } = navigation.get();
  return isFree() && (tab === 'home' || tab === 'reels') && !search.get().text;
}

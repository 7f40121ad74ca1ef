import { currentUserId } from '../accountScope.ts';
import { storedText, windowSignal } from '../lib/index.ts';

const wasShown = storedText('kelumi_first_like_mascot_shown');
const showBanner = windowSignal('kelumi_show_first_like_banner');

/** Celebrates the first like on this device. True when it does so now. */
export function triggerFirstLikeBanner(): boolean {
  if (!currentUserId() || wasShown.read()) return false;
  if (!wasShown.write('true')) {
    // Better never than at every like.
    console.error('Error triggering first-time like banner:', 'the browser stores nothing');
    return false;
  }
  showBanner.send();
  return true;
}

export const onFirstLikeBanner = (show: () => void): (() => void) => showBanner.listen(show);

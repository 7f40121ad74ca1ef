import { currentUserId } from '../accountScope.ts';
import { storedText, windowSignal } from '../lib/index.ts';

const wasShown = storedText('kelumi_first_like_mascot_shown');
const showBanner = windowSignal('kelumi_show_first_like_banner');

/** Shows the first-like banner once per device. Returns true if this call showed it. */
export function triggerFirstLikeBanner(): boolean {
  if (!currentUserId() || wasShown.read()) return false;
  if (!wasShown.write('true')) {
    // Without storage the banner would show on every like, so skip it.
    console.error('Error triggering first-time like banner:', 'the browser stores nothing');
    return false;
  }
  showBanner.send();
  return true;
}

export const onFirstLikeBanner = (show: () => void): (() => void) => showBanner.listen(show);

import { LOGO_URL } from '../../shared/logo.ts';
import { currentUserId, initPerAccount, StaleResponse, whileCurrent } from '../accountScope.ts';
import { blankCreator } from '../blankCreator.ts';
import { createStore, latestOnly } from '../lib/index.ts';
import { type SupportEvent, type SupportOpportunity, supportService } from '../supportService.ts';
import { navigation, openProfile } from './navigation.ts';
import { openTip } from './tip.ts';

/** A creator whom the user may want to support, suggested on Home and Reels. */
export const support = createStore<{ supportOpportunity: SupportOpportunity | null }>({ supportOpportunity: null });

const SNOOZE_MS = 7 * 24 * 60 * 60 * 1000;
let snoozedUntil = 0;
const requests = latestOnly();

initPerAccount(() => {
  support.reset();
  refreshSupportOpportunity();
});

navigation.subscribe((now, before) => {
  if (now.tab !== before.tab) refreshSupportOpportunity();
});

/** Fetches a suggestion each time Home or Reels opens. */
async function refreshSupportOpportunity(): Promise<void> {
  const isLatest = requests.start();
  const { tab } = navigation.get();
  if (!currentUserId() || (tab !== 'home' && tab !== 'reels')) {
    support.set({ supportOpportunity: null });
    return;
  }
  if (Date.now() < snoozedUntil) return;
  try {
    const [opportunity] = await whileCurrent(supportService.getOpportunities(1));
    if (!opportunity || !isLatest() || Date.now() < snoozedUntil) return;
    support.set({ supportOpportunity: opportunity });
    report('shown', opportunity, 'Support shown event unavailable');
  } catch (error) {
    if (!(error instanceof StaleResponse)) console.warn('[KELUMI] Support opportunities unavailable:', error);
  }
}

function report(type: SupportEvent['type'], { creatorId, score }: SupportOpportunity, failure: string): void {
  supportService.recordEvent({ type, creatorId, score }).catch((error: unknown) => console.warn(`[KELUMI] ${failure}:`, error));
}

export function dismissSupportOpportunity(): void {
  const { supportOpportunity } = support.get();
  snoozedUntil = Date.now() + SNOOZE_MS;
  support.set({ supportOpportunity: null });
  if (supportOpportunity) report('dismissed', supportOpportunity, 'Support dismissal event unavailable');
}

export function actOnSupportOpportunity(): void {
  const { supportOpportunity } = support.get();
  if (!supportOpportunity) return;
  const { id, displayName, username, avatarUrl, isVerified } = supportOpportunity.creator;
  const creator = blankCreator({
    id,
    name: displayName || username,
    username,
    avatar: avatarUrl || LOGO_URL,
    isVerified,
  });
  report('actioned', supportOpportunity, 'Support action event unavailable');
  support.set({ supportOpportunity: null });
  if (supportOpportunity.suggestedSupport === 'tip') openTip(creator);
  else openProfile(creator);
}

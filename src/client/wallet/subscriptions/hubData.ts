import { useEffect, useState } from 'react';
import { isNoEndpoint } from '#/services/api/lookUp.ts';
import { creatorInteractionService } from '#/services/creatorInteractionService.ts';
import { latestOnly, notify, notifyFailure, removeQueryKeys } from '#/services/lib/index.ts';
import { type CommentCreatorEligibility, kelumiSubscriptionService, type ProductSubscription } from '#/services/subscriptionService.ts';
import { DEFAULT_THEME } from './themes.ts';

interface HubData {
  /** A payment that came back to the app is being verified. */
  isVerifying: boolean;
  /** This server has no subscription service. */
  isUnavailable: boolean;
  subscriptions: ProductSubscription[];
  isTestMode: boolean;
  eligibility?: CommentCreatorEligibility;
  savedThemeId: string;
  balanceKobo?: number;
}

type UpdateHub = (change: Partial<HubData>) => void;

const INITIAL: HubData = { isVerifying: false, isUnavailable: false, subscriptions: [], isTestMode: false, savedThemeId: DEFAULT_THEME };

// None of the loads reports a failure: the hub shows what it has.

export const loadSubscriptions = (update: UpdateHub) =>
  kelumiSubscriptionService.get().then(
    (subscriptions) => update({ subscriptions }),
    (error) => update({ isUnavailable: isNoEndpoint(error) }),
  );

const loadTestMode = (update: UpdateHub) =>
  kelumiSubscriptionService
    .getTestMode()
    .then(({ enabled }) => update({ isTestMode: enabled === true }))
    .catch(() => {});

export const loadEligibility = (update: UpdateHub) =>
  kelumiSubscriptionService.getCommentCreatorEligibility().then(
    (eligibility) => update({ eligibility }),
    () => update({ eligibility: undefined }),
  );

const loadTheme = (update: UpdateHub, expectedUserId: string) =>
  creatorInteractionService
    .get()
    .then(({ userId: serverUserId, settings }) => {
      if (!expectedUserId || serverUserId === expectedUserId) return update({ savedThemeId: settings.category || DEFAULT_THEME });
      console.warn('[Custom Like] Account changed while loading creator settings; global theme catalogue remains available.', {
        expectedUserId,
        serverUserId,
      });
    })
    .catch(() => {});

const balanceLoads = latestOnly();

/** Also discards a load in flight, which may have read the balance from before a purchase. */
export function setBalance(update: UpdateHub, balanceKobo: number): void {
  balanceLoads.start();
  if (Number.isFinite(balanceKobo)) update({ balanceKobo });
}

export function loadBalance(update: UpdateHub) {
  const isLatest = balanceLoads.start();
  return creatorInteractionService
    .getWalletBalance()
    .then(({ availableKobo }) => isLatest() && setBalance(update, availableKobo))
    .catch(() => {});
}

/** A failed check leaves the URL as it is, so that it runs again at the next opening. */
async function verifyReturnedPayment(update: UpdateHub, isShown: () => boolean): Promise<void> {
  const query = new URLSearchParams(window.location.search);
  const reference = query.get('reference');
  if (query.get('kelumi_subscription') !== 'verify' || !reference) return;
  update({ isVerifying: true });
  try {
    const { active } = await kelumiSubscriptionService.verify(reference);
    if (active && isShown()) notify('Your Kelumi subscription is now active.');
    removeQueryKeys(['kelumi_subscription', 'reference']);
  } catch (error) {
    if (isShown()) notifyFailure(error, 'Payment verification is pending. No benefits were unlocked.');
  }
  update({ isVerifying: false });
}

async function loadHub(update: UpdateHub, userId: string, isShown: () => boolean): Promise<void> {
  await verifyReturnedPayment(update, isShown);
  for (const load of [loadSubscriptions, loadTestMode, loadEligibility, loadTheme, loadBalance]) {
    if (isShown()) await load(update, userId);
  }
}

export type Hub = ReturnType<typeof useHubData>;

/** What the hub knows from the server. Remount the caller when the account changes. */
export function useHubData(userId: string) {
  const [data, setData] = useState(INITIAL);
  const update: UpdateHub = (change) => setData((current) => ({ ...current, ...change }));

  useEffect(() => {
    let isShown = true;
    const apply: UpdateHub = (change) => isShown && setData((current) => ({ ...current, ...change }));
    loadHub(apply, userId, () => isShown);
    return () => {
      isShown = false;
    };
  }, [userId]);

  return { ...data, update };
}

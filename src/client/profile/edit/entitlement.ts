import { isNotFound } from '#/services/api/lookUp.ts';
import { storedText } from '#/services/lib/index.ts';
import { kelumiSubscriptionService, type ProductSubscription } from '#/services/subscriptionService.ts';

/** Highest first. */
const PLANS = ['creator_elite', 'creator_pro'] as const;

export interface Entitlement {
  /** The plan that allows customization, if any. */
  plan?: (typeof PLANS)[number];
  /** The account may switch the sandbox. */
  isTestMode: boolean;
  isSandboxOn: boolean;
}

const sandboxFlag = storedText('kelumi_dev_pro_sandbox');

/** A test entitlement counts only in test mode. */
export function entitlementOf(subscriptions: ProductSubscription[], isTestMode: boolean, now = Date.now()): Entitlement {
  const valid = subscriptions.filter(
    ({ status, productType, planId, startsAt, expiresAt, isTest }) =>
      status === 'active' &&
      productType === 'creator_tools' &&
      PLANS.some((plan) => plan === planId) &&
      (startsAt ?? now) <= now &&
      (expiresAt ?? Number.POSITIVE_INFINITY) > now &&
      (isTestMode || !isTest),
  );
  return {
    plan: PLANS.find((plan) => valid.some(({ planId }) => planId === plan)),
    isTestMode,
    isSandboxOn: valid.some(({ isTest }) => isTest),
  };
}

/** Grants or clears the test entitlement. */
export async function setProSandbox(isOn: boolean): Promise<void> {
  if (isOn) await kelumiSubscriptionService.setTestEntitlement({ productType: 'creator_tools', planId: 'creator_pro' });
  else await kelumiSubscriptionService.clearTestEntitlements();
  sandboxFlag.write(String(isOn));
}

async function readEntitlement(): Promise<Entitlement> {
  const testMode = kelumiSubscriptionService.getTestMode().catch(() => null);
  const entitlement = entitlementOf(await kelumiSubscriptionService.get(), (await testMode)?.enabled === true);
  if (entitlement.plan || !entitlement.isTestMode) return entitlement;
  try {
    await setProSandbox(true);
    return entitlementOf(await kelumiSubscriptionService.get(), true);
  } catch (error) {
    console.warn('[ProfilePage] Could not refresh allowlisted premium test access', error);
    return entitlement;
  }
}

/** An account in test mode that has no plan gets a test one. Never rejects: if the plans cannot be read, nothing is allowed. */
export async function evaluateCustomizationEntitlement(): Promise<Entitlement> {
  const entitlement = await readEntitlement().catch((error: unknown) => {
    // A server without subscriptions is not a failure.
    if (!isNotFound(error)) console.warn('[ProfilePage] Could not verify profile customization entitlement', error);
    return entitlementOf([], false);
  });
  sandboxFlag.write(String(entitlement.isSandboxOn));
  return entitlement;
}

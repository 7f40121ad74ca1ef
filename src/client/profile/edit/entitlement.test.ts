/*
 * Checks which plan `entitlementOf` grants for a list of subscriptions, with a table of cases that
 * run through one shared assertion.
 */
import { expect, test } from 'vitest';
import type { ProductSubscription } from '#/services/subscriptionService.ts';
import { entitlementOf } from './entitlement.ts';

/**
 * A fixed clock lets cases sit right on the limits: a plan that expires at 1000 is over, one that
 * expires at 1001 still runs.
 */
const NOW = 1000;
const TEST_ELITE = { planId: 'creator_elite', isTest: true };

test.each<[string, Partial<ProductSubscription>[], boolean, string | undefined, boolean]>([
  ['a paid plan', [{ startsAt: NOW, expiresAt: NOW + 1 }], false, 'creator_pro', false],
  ['only the badge', [{ planId: 'creator_badge' }], false, undefined, false],
  ['plans that are not running', [{ startsAt: NOW + 1 }, { expiresAt: NOW }, { status: 'expired' }], false, undefined, false],
  ['a higher test plan in test mode', [{}, TEST_ELITE], true, 'creator_elite', true],
  ['a test plan outside test mode', [TEST_ELITE], false, undefined, false],
])('%s', (_, plans, isTestMode, plan, isSandboxOn) => {
  // Each case lists just its differences from this active paid plan, so `{}` stands for the plan
  // itself.
  const pro: ProductSubscription = { productType: 'creator_tools', planId: 'creator_pro', status: 'active', isTest: false };
  const subscriptions = plans.map((fields) => ({ ...pro, ...fields }));
  expect(entitlementOf(subscriptions, isTestMode, NOW)).toEqual({ plan, isTestMode, isSandboxOn });
});

import { creatorInteractionService } from '#/services/creatorInteractionService.ts';
import { newPaymentReference } from '#/services/paymentReference.ts';
import { forgetUnconfirmedPayment, isOutcomeUnknown, payOnce } from '#/services/state/unconfirmedPayments.ts';
import { kelumiSubscriptionService } from '#/services/subscriptionService.ts';
import { type BillingOption, customLikePlanId, type PremiumPlan } from './plans.ts';
import { requireTheme } from './themes.ts';

export interface PassOrder {
  plan: PremiumPlan;
  option: BillingOption;
  themeId: string;
}

/** The checkout ended without a response, so the wallet may have been charged. */
const UNCONFIRMED_PURCHASE = 'We could not confirm this purchase. Confirm again: you will not be charged twice.';

export const passSubject = (plan: PremiumPlan): string => `pass:${plan.id}`;

/** Pays for a pass from the wallet and returns the new balance in kobo. */
export async function buyPass({ plan, option, themeId }: PassOrder): Promise<number> {
  const isCustomLike = plan.id === 'custom_like';
  if (isCustomLike) requireTheme(themeId);
  const subject = passSubject(plan);
  const payment = { subject, amount: option.price, newReference: newPaymentReference(isCustomLike ? 'cii_' : 'subw_') };
  const tier = option.planTier ?? plan.id;
  const cycle = option.cycle === 'quarterly' ? 'quarterly' : 'monthly';
  try {
    const { availableKobo } = await payOnce(payment, (clientReference) =>
      isCustomLike
        ? creatorInteractionService.checkout({ plan: customLikePlanId(option), category: themeId, clientReference })
        : kelumiSubscriptionService.checkout({ tier, cycle, clientReference }),
    );
    return availableKobo;
  } catch (error) {
    if (isOutcomeUnknown(error)) throw new Error(UNCONFIRMED_PURCHASE, { cause: error });
    // A request without a session says nothing about an earlier attempt.
    if (Object(error).code !== 'UNAUTHORIZED') forgetUnconfirmedPayment(subject);
    throw error;
  }
}

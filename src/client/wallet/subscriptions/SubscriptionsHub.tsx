import { useState } from 'react';
import { Button, OverlaySlot, onDemand, Tag } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { formatNaira, notAvailable, notify } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { AfricanDoodlesBackground, CowrieDoodle } from '../perks/doodles.tsx';
import type { PassOrder } from './buyPass.ts';
import { HubHeader } from './HubHeader.tsx';
import { loadBalance, loadEligibility, loadSubscriptions, useHubData } from './hubData.ts';
import { PaymentSummary } from './PaymentSummary.tsx';
import { ActivePasses, Benefits, BillingOptions, CommentRequirement, NotOnSaleNote, PlanTabs } from './planSections.tsx';
import { DEFAULT_PLAN, isPreviewPlan, type PremiumPlan } from './plans.ts';
import { TestPanel } from './TestPanel.tsx';
import { ThemePicker } from './ThemePicker.tsx';

const KelumiPerkPreviewDrawer = onDemand(() => import('../perks/KelumiPerkPreviewDrawer.tsx'));

interface PerkPreview {
  planName: string;
  perks: string[];
  activeIndex: number;
}

function Hub({ userId }: { userId: string }) {
  const hub = useHubData(userId);
  const { eligibility, balanceKobo, isVerifying, update } = hub;
  const [plan, setPlan] = useState(DEFAULT_PLAN);
  const [optionIndex, setOptionIndex] = useState(0);
  const [chosenThemeId, setChosenThemeId] = useState<string>();
  const [themeSearch, setThemeSearch] = useState('');
  const [preview, setPreview] = useState<PerkPreview | null>(null);
  const closePreview = () => setPreview(null);
  const [claim, setClaim] = useState<{ id: number; order: PassOrder; isOpen: boolean }>();

  const option = plan.billingOptions[optionIndex] ?? plan.billingOptions[0];
  const benefits = plan.optionSpecs?.[optionIndex] ?? plan.specs;
  const themeId = chosenThemeId ?? hub.savedThemeId;
  const isPreview = isPreviewPlan(plan);
  const isTest = hub.isTestMode && plan.id === 'custom_like';
  const title = plan.id === 'comment' ? `${plan.name} ${optionIndex === 0 ? 'Basic' : 'Pro'}` : plan.name;
  const claimLabel = isVerifying ? 'Processing...' : `Claim ${title}`;

  function selectPlan(next: PremiumPlan) {
    setPlan(next);
    setOptionIndex(0);
  }

  function refuseCommentPlan() {
    if (hub.isUnavailable) return notAvailable();
    const message = eligibility
      ? 'You must first send at least ₦200 in genuine tips to other users. This is a one-time cumulative requirement.'
      : 'We could not verify your Comment Creator eligibility yet. Please try again.';
    notify(message, 'error');
    if (!eligibility) loadEligibility(update);
  }

  function startClaim() {
    if (!requireAccount('Sign in to subscribe.')) return;
    if (plan.id === 'comment' && !eligibility?.eligible) return refuseCommentPlan();
    setClaim({ id: (claim?.id ?? 0) + 1, order: { plan, option, themeId }, isOpen: true });
    if (!isTest) loadBalance(update);
  }

  return (
    <div className="relative isolate -mx-5 px-4">
      <AfricanDoodlesBackground />
      <div className="relative flex flex-col gap-4 pb-6">
        <HubHeader />
        <ActivePasses subscriptions={hub.subscriptions} />
        <div className="surface relative isolate flex flex-col gap-4 overflow-clip p-3 pb-4 transition duration-300 ease-out starting:translate-y-3 starting:opacity-0">
          <CowrieDoodle size={70} rotation={22} className="absolute top-10 -left-5 -z-1 opacity-6" />
          <CowrieDoodle size={86} rotation={-14} className="absolute -right-4 -bottom-4 -z-1 opacity-6" />
          <PlanTabs selected={plan} onSelect={selectPlan} />
          <div className="flex items-start gap-x-3 gap-y-2 px-1 max-[21rem]:flex-wrap">
            <p className="flex-1 text-sm font-semibold text-soft max-[21rem]:basis-40">{plan.tagline}</p>
            {plan.badge && <Tag>{plan.badge}</Tag>}
          </div>
          <Benefits
            benefits={benefits}
            onPreview={(activeIndex) => setPreview({ planName: title, perks: benefits.map(({ name }) => name), activeIndex })}
          />
          {plan.id === 'custom_like' && (
            <ThemePicker themeId={themeId} onChange={setChosenThemeId} search={themeSearch} onSearch={setThemeSearch} />
          )}
          <BillingOptions plan={plan} selectedIndex={optionIndex} onSelect={setOptionIndex} />
          {plan.id === 'comment' && <CommentRequirement eligibility={eligibility} />}
          <p className="px-1 text-center text-xs text-balance text-muted">
            Renews manually at NGN {option.price.toLocaleString()} ({option.label}) after period ends, cancel anytime
          </p>
          {/* The negative offset cancels the bottom padding of the panel that scrolls. */}
          <div className="sticky -bottom-6 -mx-3 -my-3 bg-card p-3">
            <Button variant={isPreview ? 'soft' : 'accent'} fullWidth disabled={isPreview || isVerifying} onClick={startClaim}>
              {isPreview ? <span className="text-sm">Creator Plan Preview — Not Yet Available</span> : claimLabel}
            </Button>
          </div>
          {hub.isUnavailable && !isPreview && <NotOnSaleNote />}
          <p className="px-1 text-center text-2xs text-muted">
            I agree to the Subscription Terms, Consumer Terms, Kelumi Terms, Privacy Policy, and Cookie Policy and that subscriptions renew
            manually. Cancel anytime. Prices subject to change. Manage your subscription through the platform you subscribed on.
          </p>
        </div>
        <p className="text-center text-xs font-semibold text-soft">
          {isTest ? 'Test activation — no wallet payment' : 'Paid from Kelumi Wallet'}
          {balanceKobo !== undefined && ` (Available: ${formatNaira(balanceKobo / 100)})`}
        </p>
        {hub.isTestMode && <TestPanel themeId={themeId} onChanged={() => loadSubscriptions(update)} />}
      </div>
      <OverlaySlot open={preview} onClose={closePreview}>
        {(isOpen, shown) => (
          <KelumiPerkPreviewDrawer
            {...shown}
            isOpen={isOpen}
            onClose={closePreview}
            onNavigate={(activeIndex) => setPreview({ ...shown, activeIndex })}
          />
        )}
      </OverlaySlot>
      {claim && (
        <PaymentSummary
          key={claim.id}
          open={claim.isOpen}
          onClose={() => setClaim({ ...claim, isOpen: false })}
          order={claim.order}
          hub={hub}
        />
      )}
    </div>
  );
}

/** The premium plans, as the body of a settings panel. */
export default function SubscriptionsHub() {
  const userId = useCurrentUserId();
  return <Hub key={userId} userId={userId} />;
}

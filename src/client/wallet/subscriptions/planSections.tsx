import { BadgeCheck, Info } from 'lucide-react';
import { useState } from 'react';
import { Banner, cx, DemoNote } from '#/client/kit/index.ts';
import { formatDate, formatNaira } from '#/services/lib/index.ts';
import type { CommentCreatorEligibility, ProductSubscription } from '#/services/subscriptionService.ts';
import { isPreviewPlan, PLANS, type PlanBenefit, type PremiumPlan } from './plans.ts';

/** The creator plans, then the passes. */
const TAB_GROUPS = [PLANS.filter(isPreviewPlan), PLANS.filter((plan) => !isPreviewPlan(plan))];

export function PlanTabs({ selected, onSelect }: { selected: PremiumPlan; onSelect(plan: PremiumPlan): void }) {
  return (
    <fieldset aria-label="Plan" className="flex min-w-0 flex-wrap gap-1.5">
      {TAB_GROUPS.map((group) => (
        <div key={group[0]?.id} className="flex grow rounded-full bg-black/40 p-1">
          {group.map((plan) => (
            <button
              key={plan.id}
              type="button"
              aria-pressed={plan === selected}
              onClick={() => onSelect(plan)}
              className={cx(
                'touch-target h-9 grow rounded-full px-2 text-xs font-bold whitespace-nowrap transition-colors',
                plan === selected ? 'accent' : 'text-soft hover:text-white',
              )}
            >
              {plan.tabLabel}
            </button>
          ))}
        </div>
      ))}
    </fieldset>
  );
}

export function Benefits({ benefits, onPreview }: { benefits: PlanBenefit[]; onPreview(index: number): void }) {
  return (
    <section>
      <h3 className="px-1 text-xs font-extrabold tracking-widest text-muted uppercase">Kelumi Benefits</h3>
      <ul className="mt-1">
        {benefits.map(({ name, icon: Icon }, index) => (
          <li key={name}>
            <button
              type="button"
              onClick={() => onPreview(index)}
              className="flex min-h-11 w-full items-center gap-3 rounded-card px-1 py-1 text-left text-sm font-semibold text-white transition-colors hover:bg-white/5"
            >
              <span className="grid size-8 shrink-0 place-items-center rounded-full bg-amber/12 text-amber">
                <Icon aria-hidden size={16} />
              </span>
              <span className="flex-1">{name}</span>
              <Info aria-hidden size={16} className="shrink-0 text-muted" />
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}

interface BillingOptionsProps {
  plan: PremiumPlan;
  selectedIndex: number;
  onSelect(index: number): void;
}

export function BillingOptions({ plan, selectedIndex, onSelect }: BillingOptionsProps) {
  return (
    <fieldset aria-label="Billing" className="grid min-w-0 grid-cols-2 gap-2">
      {plan.billingOptions.map(({ price, label, badgeText, subtext }, index) => (
        <button
          key={label}
          type="button"
          aria-pressed={index === selectedIndex}
          onClick={() => onSelect(index)}
          className="selectable flex flex-col p-3 text-left"
        >
          <span className="text-lg font-extrabold text-white tabular-nums">NGN {price.toLocaleString()}</span>
          <span className="text-sm font-semibold text-soft">{label}</span>
          <span className={cx('mt-1 text-xs text-balance', badgeText ? 'font-bold text-green' : 'text-muted')}>{badgeText ?? subtext}</span>
        </button>
      ))}
    </fieldset>
  );
}

function requirementText(eligibility?: CommentCreatorEligibility): string {
  if (!eligibility)
    return 'We need to verify your qualifying tip total before checkout. The server checks this requirement when you subscribe.';
  if (eligibility.eligible) return 'Requirement met. You can continue to subscription checkout.';
  const { requiredTipTotalKobo: required, qualifyingTipTotalKobo: qualifying } = eligibility;
  const shortfall = formatNaira(Math.max(0, required - qualifying) / 100);
  return `Send ${shortfall} more in genuine tips to other users. Your qualifying total is ${formatNaira(qualifying / 100)} of ${formatNaira(required / 100)}.`;
}

export function CommentRequirement({ eligibility }: { eligibility?: CommentCreatorEligibility }) {
  return (
    <section className="rounded-card bg-white/4 px-4 py-3">
      <h3 className="text-sm font-bold text-white">One-time Comment Creator requirement</h3>
      <p className={cx('mt-1 text-xs', eligibility?.eligible ? 'text-green' : 'text-muted')}>{requirementText(eligibility)}</p>
    </section>
  );
}

export const NotOnSaleNote = () => <DemoNote className="justify-center">Passes are not on sale yet. No money moves.</DemoNote>;

const PASS_NAMES: Record<string, string | undefined> = {
  creator_badge: 'Creator Starter',
  creator_pro: 'Creator Pro',
  creator_elite: 'Creator Elite',
  comment_creator_plus: 'Comment Creator Basic',
  comment_creator_pro: 'Comment Creator Pro',
};

/** Shows what the user already holds, so that they do not buy it again by mistake. */
export function ActivePasses({ subscriptions }: { subscriptions: ProductSubscription[] }) {
  const [now] = useState(Date.now);
  return subscriptions.map(({ planId, status, expiresAt = 0, isTest }) => {
    const name = PASS_NAMES[planId];
    if (!name || status !== 'active' || expiresAt <= now) return null;
    return (
      <Banner key={planId} icon={BadgeCheck} variant="success" title={name}>
        {isTest ? 'Test access' : 'Active'} until {formatDate(expiresAt)}
      </Banner>
    );
  });
}

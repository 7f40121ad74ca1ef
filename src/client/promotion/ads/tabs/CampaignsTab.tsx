/*
 * Lists the draft's campaigns with their status and figures, below the lifetime totals of the
 * advert wallet. The button on a card hands its campaign to toggleCampaign, which writes the new
 * status to the draft, and the card shows it from there, having no state of its own. While the
 * list is empty, a button leads to the tab for creating a promotion.
 */
import { Megaphone } from 'lucide-react';
import { Button, cx, EmptyState, FigureTiles } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { type Draft, toggleCampaign } from '../draft.ts';
import type { PromoteCampaign } from './records.ts';

/**
 * Classes of the status badge. A status without an entry gets a fainter badge, so it still shows.
 */
const STATUS_COLOURS = new Map([
  ['Active', 'bg-green/14 text-green'],
  ['Paused', 'bg-white/10 text-soft'],
]);

/**
 * Gets the toggle as a callback and so needs no draft. Its button says 'Pause' for 'Active' and
 * 'Resume' otherwise, the same test that toggleCampaign makes. Change both together, or the label
 * and the effect will differ.
 */
function CampaignCard({ campaign, onToggle }: { campaign: PromoteCampaign; onToggle(): void }) {
  const { title, goal, audience, status, budget, spent, views, clicks, createdDate } = campaign;
  // The budget goes behind the naira sign just as it is stored, while the amount spent is
  // formatted. Views and clicks follow the number format of the device.
  const figures = {
    Budget: `₦${budget}`,
    Spent: formatNaira(spent),
    Views: views.toLocaleString(),
    Clicks: clicks.toLocaleString(),
  };
  return (
    <li className="surface p-4">
      <div className="flex items-start gap-3">
        <div className="min-w-0 flex-1">
          <h3 className="truncate font-bold text-white">{title}</h3>
          <p className="text-sm text-muted">
            {goal} • {audience}
          </p>
        </div>
        <span
          className={cx(
            'rounded-full px-2.5 py-0.5 text-xs font-extrabold tracking-wide uppercase',
            STATUS_COLOURS.get(status) ?? 'bg-white/4 text-muted',
          )}
        >
          {status}
        </span>
      </div>
      <FigureTiles figures={figures} className="my-3 flex-wrap *:basis-[calc(50%-0.5rem)]" />
      <div className="flex items-center justify-between gap-3">
        <p className="text-sm text-muted">Started {createdDate}</p>
        <Button size="small" onClick={onToggle} className="bg-raised">
          {status === 'Active' ? 'Pause' : 'Resume'}
        </Button>
      </div>
    </li>
  );
}

export function CampaignsTab({ draft }: { draft: Draft }) {
  const { campaigns, advertWallet } = useStore(draft, (state) => ({ campaigns: state.campaigns, advertWallet: state.advertWallet }));
  // Both totals are read from the wallet and not summed from the cards, so pausing a campaign does
  // not alter them.
  const figures = {
    'Lifetime Spend': formatNaira(advertWallet.lifetimeSpend),
    'Est. Revenue Earned': formatNaira(advertWallet.lifetimeRevenueEst),
  };
  return (
    <div className="px-4 pb-6">
      <FigureTiles figures={figures} className="*:rounded-media *:bg-card *:p-4 [&_dd]:text-2xl" />
      <div className="mt-6 mb-3 flex items-baseline justify-between gap-3">
        <h2 className="text-lg font-extrabold text-white">Active and Past Promotions</h2>
        <p className="shrink-0 text-sm text-muted">{campaigns.length} campaigns</p>
      </div>
      {campaigns.length > 0 ? (
        <ul className="flex flex-col gap-3">
          {campaigns.map((campaign) => (
            <CampaignCard key={campaign.id} campaign={campaign} onToggle={() => toggleCampaign(draft, campaign)} />
          ))}
        </ul>
      ) : (
        <EmptyState
          icon={Megaphone}
          title="No promotions yet"
          action={
            <Button variant="accent" onClick={() => draft.set({ tab: 'promote' })}>
              Create promotion
            </Button>
          }
        >
          Your campaigns will appear here.
        </EmptyState>
      )}
    </div>
  );
}

/*
 * Holds the top of the referral dashboard: the bar with back and help buttons, the introduction,
 * and the strip with the available balance. The bar and the strip read the shared store and change
 * it only by selecting a section, which also scrolls there. The introduction is fixed text and
 * needs no store.
 */
import { ChevronLeft, CircleHelp } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, IconButton, useBackGesture } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { payoutProgress } from './formats.ts';
import { type Growth, showSection } from './growth.ts';

/**
 * Looks up the user at the moment of the tap. Visitors who are not signed in go to the home tab in
 * place of the wallet.
 */
const leaveGrowth = () => openTab(currentUserId() ? 'wallet' : 'home');

export function TopBar({ growth }: { growth: Growth }) {
  const isOverview = useStore(growth, ({ section }) => section === 'overview');
  const showOverview = () => showSection(growth, 'overview');
  // Gives the back gesture the same target as the back button while another section is open. On
  // the overview it is switched off here, and the button leaves the dashboard.
  useBackGesture(!isOverview, showOverview);
  return (
    <div className="-mx-1 flex items-center justify-between">
      <IconButton label={isOverview ? 'Back' : 'Back to overview'} icon={ChevronLeft} onClick={isOverview ? leaveGrowth : showOverview} />
      <p className="text-lg font-extrabold text-white">Kelumi</p>
      <IconButton label="Referral help" icon={CircleHelp} onClick={() => showSection(growth, 'materials')} />
    </div>
  );
}

export function Introduction() {
  return (
    <header>
      <div className="flex items-center justify-between gap-4">
        <div>
          <p className="text-xs font-bold text-amber">Kelumi referrals</p>
          <h1 className="mt-1 text-xl font-extrabold text-white">
            Invite friends to Kelumi and <span className="whitespace-nowrap text-amber">grow together.</span>
          </h1>
        </div>
        <div className="relative grid size-18 shrink-0 place-items-center rounded-media bg-linear-to-br from-amber/22 to-orange/8">
          <MetallicNairaCoin id="growth" size={46} />
          <span className="absolute -right-1 -bottom-1 rounded-full bg-white px-2 py-0.5 text-2xs font-extrabold text-ground">KLU</span>
        </div>
      </div>
      <p className="mt-2 text-sm text-muted">
        Invite your community to join Kelumi and earn from eligible activity generated through your personal link.
      </p>
    </header>
  );
}

export function BalanceStrip({ growth }: { growth: Growth }) {
  // Before the first load the dashboard is an empty object, for which the amount comes out as ₦0.
  // An available total of 250,000 kobo shows as ₦2,500.
  const { available } = payoutProgress(useStore(growth, (state) => state.dashboard));
  return (
    <section aria-label="Referral balance" className="surface flex items-center justify-between gap-3 py-2.5 pr-3 pl-4">
      <p className="min-w-0">
        <strong className="block text-xl font-extrabold text-white tabular-nums wrap-anywhere">{available}</strong>
        <span className="block text-xs text-muted">Available balance</span>
      </p>
      <Button size="small" onClick={() => showSection(growth, 'payouts')}>
        Payout details
      </Button>
    </section>
  );
}

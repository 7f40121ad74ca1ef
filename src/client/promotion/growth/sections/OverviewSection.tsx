/*
 * Composes the landing section of the dashboard from independent cards. Each card that shows data
 * selects its own part of the growth store, so the parent passes down just the store. The agents
 * card and the closing note are for everyone, while the figures, payout progress, account and main
 * link appear once the user is a participant. Two of the cards also lead to other sections through
 * showSection.
 */
import { Users } from 'lucide-react';
import { Button, Card, ProgressBar } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatGrowthDate, formatKoboAsNaira, formatWhole, payoutProgress, titleCase } from '../formats.ts';
import { type Growth, mainLink, showSection } from '../growth.ts';
import { CopyButton, Inset, LinkText } from '../parts.tsx';

/**
 * The 'partner' section it leads to is the one that holds the application form.
 */
function AgentsCard({ growth }: { growth: Growth }) {
  return (
    <Card
      kicker="Kelumi Agents"
      title="Grow Kelumi. Earn from your impact."
      text="Apply to become a Kelumi Agent, help bring creators and communities onto the platform, and track your campaign progress."
    >
      <Button icon={Users} onClick={() => showSection(growth, 'partner')} className="justify-self-start">
        Explore Kelumi Agents
      </Button>
    </Card>
  );
}

function Performance({ growth }: { growth: Growth }) {
  // totals can be absent, for instance while the dashboard is still empty, so every read below
  // uses optional chaining and leaves it to the formatters to display a missing number.
  const totals = useStore(growth, (state) => state.dashboard.totals);
  // Each entry is caption, value and hint, in the order in which the tiles unpack them. Captions
  // double as React keys and must differ. Amounts are passed on in kobo, and the formatter turns
  // them into naira.
  const tiles = [
    ['Available to withdraw', formatKoboAsNaira(totals?.availableKobo), 'Ready for payout'],
    ['Earnings processing', formatKoboAsNaira(totals?.pendingKobo), 'Being verified'],
    ['People you referred', formatWhole(totals?.referrals), 'Attributed accounts'],
    ['Eligible purchases', formatWhole(totals?.qualifyingPurchases), 'Verified transactions'],
  ];
  return (
    <section aria-label="Growth performance summary" className="grid grid-cols-2 gap-3">
      {tiles.map(([caption, value, hint]) => (
        <div key={caption} className="surface p-4">
          <p className="text-xs font-semibold text-soft">{caption}</p>
          <p className="mt-1 text-xl font-extrabold text-white tabular-nums wrap-anywhere">{value}</p>
          <p className="text-xs text-muted">{hint}</p>
        </div>
      ))}
    </section>
  );
}

function PayoutProgress({ growth }: { growth: Growth }) {
  // The calculation is shared with the payouts section, so both show the same progress for the
  // same dashboard.
  const { available, minimum, remaining, percent } = payoutProgress(useStore(growth, (state) => state.dashboard));
  // Only the text is rounded; the bar gets the exact percentage. At 66.4 the text says 66%, and at
  // 99.6 it already says 100% although something remains to go.
  return (
    <Card kicker="Payout progress">
      <p className="text-sm text-muted tabular-nums">
        <strong className="text-2xl font-extrabold text-white">{available}</strong> / {minimum}
      </p>
      <ProgressBar percent={percent} label="Payout progress" className="*:h-2" />
      <p className="flex justify-between gap-3 text-sm font-semibold text-soft">
        <span>{Math.round(percent)}% of minimum reached</span>
        <span>{remaining} to go</span>
      </p>
      <p className="text-xs text-muted">
        Only cleared commissions count toward the threshold. Pending earnings are shown separately and are not withdrawable.
      </p>
    </Card>
  );
}

function AccountCard({ growth }: { growth: Growth }) {
  const participant = useStore(growth, (state) => state.dashboard.participant);
  // This comes after the hook, since hooks must run in the same order on each render.
  // OverviewSection already hides the card without a participant; the check also lets the code
  // below read the fields without optional chaining.
  if (!participant) return null;
  return (
    <Card kicker="Your account" title={titleCase(participant.type)}>
      <div className="flex items-end justify-between gap-3">
        <p className="text-sm text-muted">
          <span className="block">Status: {titleCase(participant.status)}</span>
          <span className="block">Joined {formatGrowthDate(participant.createdAt)}</span>
        </p>
        <Button size="small" onClick={() => showSection(growth, 'links')}>
          Manage links
        </Button>
      </div>
    </Card>
  );
}

function MainLinkCard({ growth }: { growth: Growth }) {
  // Uses the same choice of main link as the campaign materials, so the link copied here is the
  // one placed in the invitations.
  const link = useStore(growth, (state) => mainLink(state.dashboard));
  // A participant may have no link yet, so that case gets a remark in place of the copy button.
  return (
    <Card title="Your main link" text="Use it across your social profiles and communities.">
      {link ? (
        <>
          <Inset>
            <LinkText>{link.url}</LinkText>
          </Inset>
          <CopyButton growth={growth} text={link.url} copyKey={link.code} label="Copy link" />
        </>
      ) : (
        <Inset>Your link will appear here after it is created.</Inset>
      )}
    </Card>
  );
}

export function OverviewSection({ growth }: { growth: Growth }) {
  // Reduced to a boolean because only the presence of a participant matters here; the cards read
  // the details themselves.
  const hasJoined = useStore(growth, (state) => Boolean(state.dashboard.participant));
  return (
    <>
      <AgentsCard growth={growth} />
      {hasJoined && (
        <>
          <Performance growth={growth} />
          <PayoutProgress growth={growth} />
          <AccountCard growth={growth} />
          <MainLinkCard growth={growth} />
        </>
      )}
      <p className="text-xs text-muted">
        No payment is earned for clicks, registrations, tips, wallet deposits, or transfers. Eligible commissions require verified purchases
        and remain subject to the campaign rules.
      </p>
    </>
  );
}

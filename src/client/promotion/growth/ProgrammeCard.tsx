/*
 * Presents the programme with its one main button, which either creates the member's first link or
 * shares the existing one. Joining reloads the dashboard, and the participant found there turns
 * the button from the first use into the second. A note appears below when the store says that the
 * programme is not offered.
 */
import { Button, DemoNote } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Growth } from './growth.ts';
import { inviteWithGrowthLink, joinGrowth } from './invite.ts';

function InviteButton({ growth }: { growth: Growth }) {
  // The presence of a participant decides, not that of a link. If a participant has no link yet,
  // the invite action selects the links section and sets an error.
  const { hasJoined, isBusy } = useStore(growth, ({ dashboard, isBusy }) => ({ hasJoined: Boolean(dashboard.participant), isBusy }));
  // Joining goes through the shared action runner, which asks for an account and sets the busy
  // flag. Sharing does neither, so the label stays as it is while the share sheet is open.
  const idleLabel = hasJoined ? 'Invite friends' : 'Create your invite link';
  return (
    <Button
      variant="accent"
      size="large"
      fullWidth
      loading={isBusy}
      onClick={() => (hasJoined ? inviteWithGrowthLink(growth) : joinGrowth(growth))}
      className="mt-4"
    >
      {isBusy ? 'Preparing your link…' : idleLabel}
    </Button>
  );
}

export function ProgrammeCard({ growth }: { growth: Growth }) {
  const isNotOffered = useStore(growth, (state) => state.isNotOffered);
  return (
    <section aria-labelledby="growth-programme" className="surface glow p-4">
      <p className="text-2xs font-extrabold tracking-wider text-amber">KELUMI GROWTH PROGRAM</p>
      <h2 id="growth-programme" className="mt-1 text-xl font-extrabold text-white">
        Invite friends to join Kelumi
      </h2>
      <p className="mt-1 text-sm text-soft">
        Share your personal link and earn your campaign share when referrals make eligible, verified purchases.
      </p>
      <div className="mt-3 flex items-center gap-4 rounded-card bg-ground/50 px-4 py-2">
        <p className="text-5xl font-extrabold text-white">
          40<span className="text-3xl text-amber">%</span>
        </p>
        <div>
          <h3 className="text-sm font-bold text-white">Your campaign share</h3>
          <p className="text-xs text-muted">Your share of eligible net platform revenue from qualifying purchases.</p>
        </div>
      </div>
      <InviteButton growth={growth} />
      {isNotOffered && <DemoNote className="mt-3">The programme has not started yet, so it creates no links and pays nothing.</DemoNote>}
    </section>
  );
}

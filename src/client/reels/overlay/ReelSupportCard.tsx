import { SupportOpportunityCard } from '#/client/common/SupportOpportunityCard.tsx';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { actOnSupportOpportunity, dismissSupportOpportunity, support } from '#/services/state/support.ts';
import { openTip } from '#/services/state/tip.ts';
import type { SupportOpportunity } from '#/services/supportService.ts';

const defaultOpportunity = ({ id, username, name, avatar, isVerified }: ReelItem['creator']): SupportOpportunity => ({
  creatorId: id,
  score: 0,
  reason: 'deep_engagement',
  suggestedSupport: 'tip',
  suggestedAmountNaira: 50,
  decisionReason: 'default',
  creator: { id, username, displayName: name || username, avatarUrl: avatar, isVerified: Boolean(isVerified) },
});

/** Follows a completed reel. It shows the server's suggestion if there is one, and otherwise the reel's creator. */
export function ReelSupportCard({ reel, onClose }: { reel: ReelItem; onClose(): void }) {
  const suggested = useStore(support, (state) => state.supportOpportunity);
  const thenClose = (action: () => void) => () => {
    action();
    onClose();
  };
  return (
    <div
      data-own-press
      className="pointer-events-auto max-h-[48dvh] overflow-y-auto rounded-media transition duration-300 ease-out starting:translate-y-4 starting:opacity-0"
    >
      <SupportOpportunityCard
        opportunity={suggested ?? defaultOpportunity(reel.creator)}
        onSupport={thenClose(() => (suggested ? actOnSupportOpportunity() : openTip(reel.creator, reel)))}
        onDismiss={thenClose(() => suggested && dismissSupportOpportunity())}
      />
    </div>
  );
}

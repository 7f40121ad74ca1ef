/*
 * Binds the tip sheet and the founder lab to their stores, the first by a target object and the
 * second by a flag.
 */
import { LazyOverlay, OverlaySlot } from '#/client/kit/index.ts';
import { FounderQALab, TipModal } from '#/client/wallet/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeFounderLab, overlays } from '#/services/state/overlays.ts';
import { closeTip, tip } from '#/services/state/tip.ts';

/**
 * Another creator or comment remounts the sheet. Without a comment the key reads like
 * "c1:undefined"; a change of post alone keeps it mounted.
 */
export function Tip() {
  const target = useStore(tip, (state) => state.tipTarget);
  if (!target) return null;
  return (
    <LazyOverlay onCancel={closeTip}>
      <TipModal key={`${target.creator.id}:${target.commentId}`} target={target} />
    </LazyOverlay>
  );
}

export function FounderLab() {
  const isOpen = useStore(overlays, (state) => state.isFounderLabOpen);
  return (
    <OverlaySlot open={isOpen} onClose={closeFounderLab}>
      {(open) => <FounderQALab open={open} onClose={closeFounderLab} />}
    </OverlaySlot>
  );
}

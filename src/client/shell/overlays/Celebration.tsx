/*
 * Shows the celebration held in the tip store, and nothing while there is none. Completing it and
 * cancelling the lazy overlay both call endCelebration.
 */
import { LazyOverlay } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { endCelebration, tip } from '#/services/state/tip.ts';
import { CelebrationOverlay } from '../lazyScreens.ts';

export function Celebration() {
  const celebration = useStore(tip, (state) => state.celebration);
  if (!celebration) return null;
  return (
    <LazyOverlay silent onCancel={endCelebration}>
      <CelebrationOverlay {...celebration} senderName="You" onComplete={endCelebration} />
    </LazyOverlay>
  );
}

import { Suspense } from 'react';
import { useStore } from '#/client/kit/index.ts';
import { CelebrationOverlay } from '../lazyScreens.ts';
import { endCelebration, money } from '../stores/money.ts';

export function Celebration() {
  const celebration = useStore(money, (state) => state.celebration);
  if (!celebration) return null;
  return (
    <Suspense>
      <CelebrationOverlay {...celebration} senderName="You" onComplete={endCelebration} />
    </Suspense>
  );
}

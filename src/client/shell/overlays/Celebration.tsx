import { useStore } from '#/client/kit/index.ts';
import { CelebrationOverlay } from '../lazyScreens.ts';
import { endCelebration, money } from '../stores/money.ts';
import { Opening } from './Opening.tsx';

export function Celebration() {
  const celebration = useStore(money, (state) => state.celebration);
  if (!celebration) return null;
  return (
    <Opening quiet onGiveUp={endCelebration}>
      {() => <CelebrationOverlay {...celebration} senderName="You" onComplete={endCelebration} />}
    </Opening>
  );
}

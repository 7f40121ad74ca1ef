/*
 * Shows the goal percentage from the studio store and a button that raises it by five points. The
 * value lives in the store, so it outlasts a change of tab but not the closing of the studio.
 */
import { Target } from 'lucide-react';
import { Button, Card, ProgressBar } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { announce, type Studio } from './studio.ts';

export function GrowthTab({ studio }: { studio: Studio }) {
  const progress = useStore(studio, (state) => state.goalProgress);

  function markProgress(): void {
    // Capped at 100: 98 becomes 100 rather than 103, and further presses leave it there.
    studio.set({ goalProgress: Math.min(100, progress + 5) });
    announce('Updated goal progress! 🎯');
  }

  return (
    <Card title="Weekly Growth Goal" text="Target: Reach 150K followers to unlock algorithmic boost">
      <p className="pt-1 text-lg font-bold">
        <span className="mr-1 text-5xl font-extrabold text-white tabular-nums">{progress}%</span> Completed
      </p>
      <ProgressBar percent={progress} label="Weekly goal" className="mb-3 *:h-2.5" />
      <Button variant="accent" icon={Target} fullWidth onClick={markProgress}>
        Mark Progress (+5%)
      </Button>
    </Card>
  );
}

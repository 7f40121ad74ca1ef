/*
 * Draws the two screens that can end a run, one for reaching the goal and one for failing. Each
 * reads its totals from the session's store, so the run's values must still be there while the
 * screen is shown. Both leave through `backToMenu`, also from the button labelled "Try Again", and
 * both focus that button so that Enter is enough.
 */
import { Flag, Gauge } from 'lucide-react';
import { Button } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { backToMenu, type RaceSession } from '../play/session.ts';
import { Cover } from './Cover.tsx';

/**
 * Added once to the score on the victory screen, and not written back to the store.
 */
const VICTORY_BONUS = 5000;

export function Victory({ session }: { session: RaceSession }) {
  // Each coin is worth 10 points: 120 coins give 120 * 10 + 5000 = 6200 PTS.
  const coins = useStore(session.store, (state) => state.coins);
  return (
    <Cover session={session}>
      <div className="text-center">
        <span className="accent mx-auto grid size-20 place-items-center rounded-full">
          <Flag aria-hidden size={36} />
        </span>
        <h2 className="mt-4 text-3xl font-extrabold text-white">Sanctuary Reached!</h2>
        <p className="mt-2 text-balance text-soft">
          You hovered across 3,000m of intense Lagos traffic and reached the safe haven checkpoint!
        </p>
      </div>
      <div className="rounded-media bg-black/60 p-5 text-center ring-1 ring-amber/40">
        <p className="text-sm font-semibold text-soft">Total Street Rep Score</p>
        <p className="text-3xl font-extrabold text-amber tabular-nums">{coins * 10 + VICTORY_BONUS} PTS</p>
        <p className="text-sm font-semibold text-white">Top Survival Rank Achieved!</p>
      </div>
      <Button autoFocus variant="accent" size="large" fullWidth onClick={() => backToMenu(session)}>
        Back To Menu
      </Button>
    </Cover>
  );
}

export function GameOver({ session }: { session: RaceSession }) {
  const { coins, distance } = useStore(session.store, ({ coins, distance }) => ({ coins, distance }));
  // Label and ready-made text for each row. The label is also the row's key, so it must be unique.
  // The goal in the first row is fixed text and does not follow `GOAL_DISTANCE`.
  const rows = [
    ['Distance Survived', `${distance}m / 3,000m`],
    ['Coins Collected', formatNaira(coins * 10)],
  ];
  return (
    <Cover session={session}>
      <div className="text-center">
        <span className="mx-auto grid size-20 place-items-center rounded-full bg-red text-white">
          <Gauge aria-hidden size={36} />
        </span>
        <h2 className="mt-4 text-3xl font-extrabold text-white">Repulsor Overload!</h2>
        <p className="mt-2 text-balance text-soft">Your hovercraft shield failed or ran out of plasma energy.</p>
      </div>
      <dl className="divide-y divide-hairline rounded-media bg-black/60 px-5 ring-1 ring-white/10">
        {rows.map(([label, value]) => (
          <div key={label} className="flex justify-between gap-4 py-3.5">
            <dt className="text-soft">{label}</dt>
            <dd className="font-extrabold text-white tabular-nums">{value}</dd>
          </div>
        ))}
      </dl>
      <Button autoFocus variant="accent" size="large" fullWidth onClick={() => backToMenu(session)}>
        Try Again
      </Button>
    </Cover>
  );
}

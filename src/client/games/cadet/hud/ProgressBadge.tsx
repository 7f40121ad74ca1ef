import type { MilitaryState } from '../state.ts';

/** The saved progress, in the top bar. */
export const ProgressBadge = ({ progress: { rank, trainingScore, historyMastery } }: { progress: MilitaryState }) => (
  <div className="glass rounded-card px-2.5 py-1.5 text-xs font-bold">
    <p className="text-right text-amber">Military Academy · {rank}</p>
    <p className="flex flex-wrap justify-end gap-x-3 tabular-nums">
      <span>Points: {trainingScore}</span>
      <span>History Mastery: {historyMastery}%</span>
    </p>
  </div>
);

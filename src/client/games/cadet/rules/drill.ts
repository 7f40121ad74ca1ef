import type { MilitaryState } from '../state.ts';

/** A place on the grounds. */
export interface Spot {
  x: number;
  z: number;
}

export interface Checkpoint extends Spot {
  label: string;
}

const FINISH: Checkpoint = { x: 14, z: 0, label: 'Checkpoint Delta (Finish Gate)' };

export const DRILL_CHECKPOINTS: readonly Checkpoint[] = [
  { x: -14, z: -10, label: 'Checkpoint Alpha' },
  { x: -14, z: 10, label: 'Checkpoint Bravo (Low Hurdle)' },
  { x: 0, z: 14, label: 'Checkpoint Charlie (Sprint Zone)' },
  FINISH,
];

const CHECKPOINT_RADIUS = 2.5;
const DRILL_POINTS = 150;

export interface Drill {
  isRunning: boolean;
  elapsedSeconds: number;
  /** Index of the next checkpoint. Kept after the drill, where the marker stays. */
  target: number;
}

export const NO_DRILL: Drill = { isRunning: false, elapsedSeconds: 0, target: 0 };

export const targetOf = ({ target }: Pick<Drill, 'target'>): Checkpoint => DRILL_CHECKPOINTS[target] ?? FINISH;

export const distance = (from: Spot, to: Spot): number => Math.hypot(from.x - to.x, from.z - to.z);

/** In full tenths of a second. The small addition makes up for the rounding of added-up frames. */
export const drillClock = ({ elapsedSeconds }: Drill): number => Math.floor(elapsedSeconds * 10 + 1e-6) / 10;

export const isTargetReached = (drill: Drill, cadet: Spot): boolean =>
  drill.isRunning && distance(cadet, targetOf(drill)) < CHECKPOINT_RADIUS;

export function completeDrill(state: MilitaryState, seconds: number): MilitaryState {
  const best = state.drillBestTimeSeconds ?? seconds;
  return { ...state, trainingScore: state.trainingScore + DRILL_POINTS, drillBestTimeSeconds: Math.min(best, seconds) };
}

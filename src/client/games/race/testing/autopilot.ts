/*
 * Drives a run without a player, and supplies repeatable random numbers. The autopilot keeps no
 * state: it weighs the lanes afresh from the run on each call and returns the keys to hold.
 */
import { LANE_CENTRES, type RaceInput, type RaceRun } from '../rules/run.ts';

export const IDLE: RaceInput = { throttle: false, brake: false, steerLeft: false, steerRight: false, handbrake: false };

/** Steers like a careful player: full throttle, round what is in the way and towards what is useful. */
export function autopilot(run: RaceRun): RaceInput {
  const { distanceCovered, fuel, health } = run.stats;
  // Lowest wins. A hazard with three coins behind it costs 4 - 0.9 = 3.1, so it is still avoided.
  const cost = (lane: number): number => {
    const isAhead = ({ x, z }: { x: number; z: number }, reach: number) =>
      Math.abs(x - lane) < 2 && z > distanceCovered - 4 && z < distanceCovered + reach;
    const wanted = run.pickups.filter((pickup) => !pickup.collected && isAhead(pickup, 50));
    const value = { coin: 0.3, magnet: 1, fuel: fuel < 70 ? 3 : 0.1, vulcanizer: health < 80 ? 2 : 0.1 };
    return (
      4 * run.hazards.filter((hazard) => isAhead(hazard, 40)).length +
      6 * run.trafficVehicles.filter((vehicle) => isAhead(vehicle, 30)).length +
      0.1 * Math.abs(run.x - lane) -
      wanted.reduce((sum, { type }) => sum + value[type], 0)
    );
  };
  // Sorts a copy, because sort would reorder the shared list.
  const [target = 0] = [...LANE_CENTRES].sort((one, other) => cost(one) - cost(other));
  // Within 0.6 of the target it steers neither way, which prevents constant swinging.
  return { ...IDLE, throttle: true, steerLeft: target > run.x + 0.6, steerRight: target < run.x - 0.6 };
}

/** A repeatable stand-in for `Math.random`. */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
}

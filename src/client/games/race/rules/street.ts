/*
 * Builds the street in segments of 70 m and fills the run's lists with walkers, pickups, potholes
 * and traffic. `layOutStart` lays the first segments before the race, and `extendStreet` then adds
 * one at a time as the player advances, dropping old records at the same moment.
 * `lastChunkGenerated` is the only record of progress. Values come from the given `random` in a
 * fixed order of draws, so adding or moving a draw changes the whole street for a given seed.
 */
import {
  LANE_CENTRES,
  LAST_SEGMENT_INDEX,
  type PickupRecord,
  type RaceRun,
  ROAD_WIDTH,
  SEGMENT_LENGTH,
  type TrafficRecord,
} from './run.ts';

/** Returns a number from 0 up to 1. */
export type Random = () => number;

/**
 * Segments 0 to 4, with centres from z = 0 to 280.
 */
const SEGMENTS_AT_START = 5;
const SEGMENTS_AHEAD = 3;
const ROAD_EDGE = ROAD_WIDTH / 2;
/** Records further behind the player than this are dropped. */
const VIEW_BEHIND = SEGMENT_LENGTH;
/** Centre to centre, for two vehicles in one lane. */
export const SAFE_DISTANCE = 9;
export const SLOWEST_TRAFFIC = 16;

function addWalkers(run: RaceRun, index: number, centre: number, random: Random): void {
  // One hawker on each side, 1.8 m outside the carriageway, walking in opposite directions.
  for (const side of [1, -1] as const) {
    const isFirst = side === 1;
    run.pedestrians.push({
      id: `hawker_${index}_${isFirst ? 0 : 1}`,
      type: 'hawker_food',
      x: side * (ROAD_EDGE + 1.8),
      z: centre + (isFirst ? -20 : 10),
      speed: 1.2,
      dir: isFirst ? -1 : 1,
      walkCycle: random() * Math.PI * 2,
    });
  }
  for (let place = 0; place < 3; place += 1) {
    const side = place % 2 === 0 ? 1 : -1;
    run.pedestrians.push({
      id: `ped_${index}_${place}`,
      type: place === 0 ? 'citizen_agbada' : 'citizen_casual',
      x: side * (ROAD_EDGE + 3.2),
      z: centre - 25 + 18 * place,
      speed: 1 + random() * 0.4,
      dir: side,
      walkCycle: random() * Math.PI * 2,
    });
  }
}

/** The drawn lane, or the next free one: a vehicle never appears inside another. */
function freeLane(vehicles: TrafficRecord[], lane: number, z: number): number {
  // Compares the lane a vehicle steers towards, not its present x, so one that is changing lanes
  // already blocks its new lane.
  const isTaken = (x: number) => vehicles.some((other) => other.lane === x && Math.abs(other.z - z) < SAFE_DISTANCE);
  const first = LANE_CENTRES.indexOf(lane);
  // Tries the lanes in order from the drawn one and wraps around: 2, 6, -6, -2 for a drawn 2. If
  // all are taken, the drawn lane is used after all.
  return [...LANE_CENTRES.slice(first), ...LANE_CENTRES.slice(0, first)].find((x) => !isTaken(x)) ?? lane;
}

function addPlayObjects(run: RaceRun, index: number, centre: number, random: Random): void {
  // `random` stays below 1, so the index is at most 3 and the cast holds.
  const lane = () => LANE_CENTRES[Math.floor(random() * LANE_CENTRES.length)] as number;
  // Spreads around the centre: 55 gives up to 27.5 m either way, which stays inside the segment's
  // 35.
  const within = (spread: number) => centre + (random() - 0.5) * spread;
  const hasChance = (chance: number) => random() > 1 - chance;
  const addPickup = (type: PickupRecord['type'], id: string, z: number) => run.pickups.push({ id, type, x: lane(), z });

  // The coins stand at -30, -14, 2 and 18 m from the centre, each in a lane of its own draw.
  for (let place = 0; place < 4; place += 1) addPickup('coin', `coin_${index}_${place}`, centre - 30 + 16 * place);
  if (hasChance(0.6)) run.hazards.push({ id: `pothole_${index}`, type: 'pothole', x: lane(), z: within(55) });
  if (hasChance(0.45)) addPickup('fuel', `can_${index}`, within(55));
  if (index % 4 === 0) addPickup('magnet', `mag_${index}`, centre + 12);
  if (index % 6 === 0) addPickup('vulcanizer', `vulc_${index}`, centre - 12);
  if (hasChance(0.7)) {
    const type = hasChance(0.6) ? 'hover_danfo' : 'hover_keke';
    const z = within(60);
    const x = freeLane(run.trafficVehicles, lane(), z);
    // Speeds run from 16 up to 24. `x` and `lane` start equal, so the vehicle drives straight
    // until a crash moves it aside.
    run.trafficVehicles.push({ id: `traffic_${index}`, type, x, z, speed: SLOWEST_TRAFFIC + random() * 8, lane: x });
  }
}

function addSegment(run: RaceRun, random: Random): void {
  // Counted up first: a new run starts at -1, so its first segment is 0.
  run.lastChunkGenerated += 1;
  const index = run.lastChunkGenerated;
  const centre = index * SEGMENT_LENGTH;
  addWalkers(run, index, centre, random);
  // The start and the finish stay clear.
  if (index > 1 && index < LAST_SEGMENT_INDEX) addPlayObjects(run, index, centre, random);
}

export function layOutStart(run: RaceRun, random: Random): void {
  while (run.lastChunkGenerated < SEGMENTS_AT_START - 1) addSegment(run, random);
}

/** Adds the next segment when it comes into view, and drops what lies behind. */
export function extendStreet(run: RaceRun, random: Random): void {
  const { distanceCovered } = run.stats;
  // At 140 m the player enters the third stretch: 2 + 3 = 5 is more than 4, so segment 5 is added.
  const isDue = Math.floor(distanceCovered / SEGMENT_LENGTH) + SEGMENTS_AHEAD > run.lastChunkGenerated;
  // Dropping is tied to adding. Between segments, and once the last one exists, the lists stay as
  // they are.
  if (!isDue || run.lastChunkGenerated >= LAST_SEGMENT_INDEX) return;
  const isNear = ({ z }: { z: number }) => z > distanceCovered - VIEW_BEHIND;
  run.pedestrians = run.pedestrians.filter(isNear);
  run.pickups = run.pickups.filter(isNear);
  run.hazards = run.hazards.filter(isNear);
  run.trafficVehicles = run.trafficVehicles.filter(isNear);
  addSegment(run, random);
}

/*
 * Checks the rules of the race without a scene, sound or store. One test drives each chassis from
 * start to goal on a seeded street, so its exact pickup counts are repeatable. The others set up
 * an empty road with `runAt`, place a few records on it by hand, play a short time in frames of a
 * sixtieth of a second and compare the stats or events. Their expected numbers follow from the
 * constants in the rules and change with them.
 */
import { expect, test } from 'vitest';
import { autopilot, IDLE, seededRandom } from '../testing/autopilot.ts';
import { advanceRun, startHop } from './advance.ts';
import { type Chassis, GOAL_DISTANCE, newRun, type PickupRecord, type RaceInput, type RaceRun } from './run.ts';
import { layOutStart } from './street.ts';

const FRAME = 1 / 60;

/** An empty road at 20 m/s. */
function runAt({ x = 0, z = 0, speed = 20, health = 100, fuel = 50, magnetActiveTime = 0 } = {}): RaceRun {
  const run = newRun('hover_danfo');
  run.x = x;
  run.physics.speed = speed;
  Object.assign(run.stats, { distanceCovered: z, health, fuel, magnetActiveTime });
  // Marks the last segment as already built, so `extendStreet` returns early. Nothing is added to
  // the road or dropped from it, and the random source passed by `drive` has no effect.
  run.lastChunkGenerated = 45;
  return run;
}

/**
 * Plays whole frames and gathers their events in order. Half a second makes 30 frames.
 */
function drive(run: RaceRun, input: RaceInput, seconds: number) {
  const events = [];
  for (let frame = 0; frame < seconds / FRAME; frame += 1) events.push(...advanceRun(run, input, FRAME, Math.random));
  return events;
}

test.each<[Chassis, number]>([
  ['hover_danfo', 38],
  ['hover_keke', 30],
  ['hover_speeder', 44],
])('a careful driver reaches the sanctuary in the %s', (chassis, topSpeed) => {
  const run = newRun(chassis);
  const random = seededRandom(11);
  layOutStart(run, random);
  // The first objects belong to segment 2, centred on z = 140. Its first coin lies 30 m before
  // that, at 110, and nothing else can come nearer.
  for (const { z } of [...run.pickups, ...run.hazards, ...run.trafficVehicles]) expect(z).toBeGreaterThan(105);

  // Keyed by id, because the run drops pickups that are far behind and a final look at its list
  // would miss them.
  const seen = new Map<string, PickupRecord>();
  let fastest = 0;
  while (!run.outcome) {
    advanceRun(run, autopilot(run), FRAME, random);
    fastest = Math.max(fastest, run.physics.speed);
    for (const pickup of run.pickups) seen.set(pickup.id, pickup);
  }
  expect(run.outcome).toBe('victory');
  expect(run.stats.distanceCovered).toBeGreaterThanOrEqual(GOAL_DISTANCE);
  // Exact equality works because `drive` clamps the speed to `maxSpeed`.
  expect(fastest).toBe(topSpeed);
  expect(run.stats.cashCollected).toBeGreaterThan(202);

  // Segments 2 to 44 carry objects: 43 × 4 coins make 172, the multiples of 4 up to 44 give 11
  // magnets, and the multiples of 6 up to 42 give 7 repairs.
  const count = (type: PickupRecord['type']) => [...seen.values()].filter((pickup) => pickup.type === type).length;
  expect([count('coin'), count('magnet'), count('vulcanizer')]).toEqual([172, 11, 7]);
  // Records of the street behind are dropped.
  expect(run.pickups.length).toBeLessThan(40);
});

/**
 * Shared between cases, so each use spreads it into a new object. The rules write `hit` and
 * positions into the records.
 */
const pothole = { id: 'hole', type: 'pothole', x: 0, z: 4 } as const;
const vehicle = { id: 'keke', type: 'hover_keke', x: 2, z: 8, lane: 2, speed: 16 } as const;

// Each row holds a name, the options for `runAt`, the records to put on the road and the part of
// the result to check. A coin at x = 6, z = 12 is about 13.4 m away, inside the magnet's 15 m. At
// 3 m/s with no fuel, coasting brings the speed below 1 after half a second.
test.each<[string, Parameters<typeof runAt>[0], Partial<RaceRun>, object]>([
  ['a pothole costs 15 health, once', {}, { hazards: [{ ...pothole }] }, { health: 85 }],
  ['the last health ends the run', { health: 10 }, { hazards: [{ ...pothole }] }, { health: 0, outcome: 'game_over' }],
  [
    'losing the last health at the goal is no victory',
    { health: 15, z: 2999.5 },
    { hazards: [{ ...pothole, z: 3000 }] },
    { health: 0, outcome: 'game_over' },
  ],
  ['another vehicle costs 20 health, once', { speed: 30, x: 1 }, { trafficVehicles: [{ ...vehicle }] }, { health: 80 }],
  ['a vehicle in the next lane passes', { speed: 30, x: -2 }, { trafficVehicles: [{ ...vehicle }] }, { health: 100 }],
  ['a fuel can gives no more than a full tank', { fuel: 90 }, { pickups: [{ id: 'can', type: 'fuel', x: 1, z: 4 }] }, { fuel: 100 }],
  [
    'a repair gives no more than full health',
    { health: 80 },
    { pickups: [{ id: 'fix', type: 'vulcanizer', x: 1, z: 4 }] },
    { health: 100 },
  ],
  ['a coin out of reach stays', {}, { pickups: [{ id: 'coin', type: 'coin', x: 6, z: 12 }] }, { cashCollected: 202 }],
  ['a magnet draws it in', { magnetActiveTime: 5 }, { pickups: [{ id: 'coin', type: 'coin', x: 6, z: 12 }] }, { cashCollected: 212 }],
  ['an empty tank ends the run once the vehicle stands', { fuel: 0, speed: 3 }, {}, { outcome: 'game_over' }],
])('%s', (_, start, street, expected) => {
  const run = Object.assign(runAt(start), street);
  drive(run, IDLE, 1);
  expect({ ...run.stats, outcome: run.outcome }).toMatchObject(expected);
});

test('a hop clears a pothole and another vehicle, and lands once', () => {
  const run = Object.assign(runAt(), { hazards: [{ ...pothole }], trafficVehicles: [{ ...vehicle, x: 0, lane: 0, z: 6, speed: 16 }] });
  expect([startHop(run), startHop(run)]).toEqual([true, false]);
  // A hop lasts about 2 × 8.5 / 24 = 0.7 seconds, so after 0.6 the vehicle is still in the air and
  // the landing falls into the next second.
  expect(drive(run, IDLE, 0.6)).toEqual([]);
  run.trafficVehicles = [];
  expect(drive(run, IDLE, 1)).toEqual(['landed']);
  expect(run.stats.health).toBe(100);
});

// Half a second of gas adds 11 m/s, the brake takes 16 and coasting takes 2. A drift takes 5 on
// top of the coasting, hence 13. Steering would cover 9.5 m, but the edge of the road stops it at
// 7.2.
test.each<[string, Partial<RaceInput>, number, number]>([
  ['gas wins over the brake', { throttle: true, brake: true }, 31, 0],
  ['the brake', { brake: true }, 4, 0],
  ['left is +x', { steerLeft: true }, 18, 7.2],
  ['both sides cancel out', { steerLeft: true, steerRight: true }, 18, 0],
  ['the handbrake alone does nothing', { handbrake: true }, 18, 0],
  ['a drift slows down', { handbrake: true, steerRight: true }, 13, -7.2],
])('after half a second at 20 m/s: %s', (_, held, speed, x) => {
  const run = runAt();
  drive(run, { ...IDLE, ...held }, 0.5);
  expect(run.physics.speed).toBeCloseTo(speed, 0);
  expect(run.x).toBeCloseTo(x, 5);
});

test('traffic queues behind a stopped player', () => {
  const run = Object.assign(runAt({ speed: 0, x: 2 }), { trafficVehicles: [{ ...vehicle, z: -30 }] });
  expect(drive(run, IDLE, 5)).toEqual([]);
  // Vehicles touch within 4 m along the road. This one stops roughly 9 m behind the player, at the
  // safe distance.
  expect(run.trafficVehicles[0]?.z).toBeLessThan(-4);
});

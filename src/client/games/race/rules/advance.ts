/*
 * Advances a run by one frame and reports what happened as a list of events. The frame is cut into
 * equal short steps; in each, the player moves first, then pickups, potholes and traffic are
 * tested against the new position, and last the outcome is decided. All of these functions change
 * the run in place and share one event list. The street is extended once, after the steps.
 * Randomness enters only there, through the `random` argument, so the same input, frame times and
 * seed give the same run.
 */
import {
  GOAL_DISTANCE,
  HOVER_HEIGHT,
  LANE_CENTRES,
  type PickupRecord,
  type RaceInput,
  type RaceRun,
  ROAD_WIDTH,
  type TrafficRecord,
} from './run.ts';
import { extendStreet, type Random, SAFE_DISTANCE, SLOWEST_TRAFFIC } from './street.ts';

/** What happened in a step, for the sounds and the effects. */
export type RaceEvent = 'landed' | 'pothole' | 'crash' | PickupRecord['type'];

/** At top speed, a longer step could pass a pothole without touching it. */
const LONGEST_STEP = 1 / 30;
const GRAVITY = 24;
/**
 * With this gravity the hop peaks at about 8.5² / 48 = 1.5 m.
 */
const HOP_VELOCITY = 8.5;
/**
 * A full tank of 100 lasts 62.5 seconds of gas. Coasting and braking use none.
 */
const FUEL_PER_SECOND = 1.6;
const COASTING = 4;
const STEERING_SPEED = 19;
const DRIFT_FROM_SPEED = 10;
const DRIFT_BRAKING = 10;
const LARGEST_ROLL = 0.22;
const MAGNET_SECONDS = 12;
const MAGNET_RANGE = 15;
/** Half the width and half the length of the player's vehicle and another one together, less a little mercy. */
const TOUCHING = { x: 2.2, z: 4 };

/**
 * Returns false in mid-air and leaves the hop as it is, so repeated presses cannot stack. The
 * height changes only with the next step.
 */
export function startHop({ physics }: RaceRun): boolean {
  if (physics.isHopping) return false;
  physics.isHopping = true;
  physics.hopVelocity = HOP_VELOCITY;
  return true;
}

function hover({ physics }: RaceRun, seconds: number, events: RaceEvent[]): void {
  physics.hoverBob += 4.5 * seconds;
  if (!physics.isHopping) return;
  physics.hopY += physics.hopVelocity * seconds;
  physics.hopVelocity -= GRAVITY * seconds;
  if (physics.hopY > 0) return;
  // The last step usually ends below the road, so the height is set back to exactly 0 before the
  // next hop.
  physics.hopY = 0;
  physics.hopVelocity = 0;
  physics.isHopping = false;
  events.push('landed');
}

function drive(run: RaceRun, input: RaceInput, seconds: number): void {
  const { physics, stats } = run;
  const steering = Number(input.steerLeft) - Number(input.steerRight);

  // Gas takes precedence over the brake. With an empty tank the gas is ignored, and the vehicle
  // brakes or coasts.
  if (input.throttle && stats.fuel > 0) {
    physics.speed += physics.acceleration * seconds;
    stats.fuel = Math.max(0, stats.fuel - FUEL_PER_SECOND * seconds);
  } else {
    physics.speed -= (input.brake ? physics.braking : COASTING) * seconds;
  }
  // Decided from the speed after this step's gas or brake, and ended as soon as the speed is down
  // to 10 or the steering is released or cancels out.
  physics.isDrifting = input.handbrake && steering !== 0 && physics.speed > DRIFT_FROM_SPEED;
  if (physics.isDrifting) physics.speed -= DRIFT_BRAKING * seconds;
  physics.speed = Math.min(physics.maxSpeed, Math.max(0, physics.speed));

  // A tenth of the way per frame at 60 frames a second, and the same on any other screen.
  physics.bodyRoll += (LARGEST_ROLL * steering - physics.bodyRoll) * (1 - 0.9 ** (60 * seconds));
  // Keeps the vehicle's centre 0.8 m inside the edge: 16 / 2 - 0.8 = 7.2 to either side.
  const reach = ROAD_WIDTH / 2 - 0.8;
  const sideways = STEERING_SPEED * steering * (physics.isDrifting ? 1.3 : 1) * seconds;
  run.x = Math.min(reach, Math.max(-reach, run.x + sideways));
  run.y = HOVER_HEIGHT + 0.08 * Math.sin(physics.hoverBob) + physics.hopY;
  stats.distanceCovered += physics.speed * seconds;
  stats.distanceToSanctuary = Math.max(0, GOAL_DISTANCE - stats.distanceCovered);
  stats.magnetActiveTime = Math.max(0, stats.magnetActiveTime - seconds);
}

function walk(run: RaceRun, seconds: number): void {
  for (const walker of run.pedestrians) {
    walker.walkCycle += 6.5 * seconds;
    walker.z += walker.speed * walker.dir * seconds;
  }
}

function collect(run: RaceRun, seconds: number, events: RaceEvent[]): void {
  const { stats } = run;
  for (const pickup of run.pickups) {
    if (pickup.collected) continue;
    const gapX = run.x - pickup.x;
    const gapZ = stats.distanceCovered - pickup.z;
    // The magnet pulls a coin by a share of the gap, so it slows as it nears: in a step of 1/60 s
    // a gap of 6 m shrinks by 0.85. The reach test below must measure again, since the coin has
    // just moved.
    if (pickup.type === 'coin' && stats.magnetActiveTime > 0 && Math.hypot(gapX, gapZ) < MAGNET_RANGE) {
      pickup.x += gapX * 8.5 * seconds;
      pickup.z += gapZ * 8.5 * seconds;
    }
    if (Math.abs(run.x - pickup.x) > 1.4 || Math.abs(stats.distanceCovered - pickup.z) > 1.8) continue;
    pickup.collected = true;
    events.push(pickup.type);
    if (pickup.type === 'coin') stats.cashCollected += 10;
    else if (pickup.type === 'fuel') stats.fuel = Math.min(100, stats.fuel + 40);
    else if (pickup.type === 'magnet') stats.magnetActiveTime = MAGNET_SECONDS;
    else stats.health = Math.min(100, stats.health + 30);
  }
}

function strikePotholes({ x, physics, stats, hazards }: RaceRun, events: RaceEvent[]): void {
  // Potholes passed in the air stay unmarked, and can still be struck if the vehicle lands within
  // reach.
  if (physics.isHopping) return;
  for (const hazard of hazards) {
    if (hazard.hit || Math.abs(x - hazard.x) > 1.3 || Math.abs(stats.distanceCovered - hazard.z) > 1.3) continue;
    // The vehicle stays within reach for several steps, and without the mark each would cost
    // another 15 health.
    hazard.hit = true;
    physics.speed *= 0.65;
    stats.health = Math.max(0, stats.health - 15);
    events.push('pothole');
  }
}

/** The lane beside the struck vehicle, away from the player where the road allows it. */
function laneAside(lane: number, playerX: number): number {
  // Lanes are 4 m apart. A vehicle in lane 2 struck from x = 1 goes to 6. In lane 6, struck from x
  // = 5, it would go to 10, which is no lane, so it is mirrored to 2.
  const away = lane + (lane >= playerX ? 4 : -4);
  return LANE_CENTRES.includes(away) ? away : 2 * lane - away;
}

/** A vehicle that catches up with another one falls in behind it. */
function keepDistance(vehicle: TrafficRecord, others: { x: number; z: number; speed: number }[], seconds: number): void {
  // The strict comparison of z also keeps the vehicle itself out of the list, as it is among the
  // others.
  const ahead = others.filter(({ x, z }) => z > vehicle.z && z - vehicle.z < SAFE_DISTANCE && Math.abs(x - vehicle.x) < 2);
  // A vehicle that was held up gains 6 m/s each second, but only up to 16. One that is already
  // faster keeps its speed.
  const free = Math.max(vehicle.speed, Math.min(SLOWEST_TRAFFIC, vehicle.speed + 6 * seconds));
  // With nobody ahead the spread is empty and `free` stands.
  vehicle.speed = Math.min(free, ...ahead.map(({ speed }) => speed));
}

function moveTraffic(run: RaceRun, seconds: number, events: RaceEvent[]): void {
  const { physics, stats, trafficVehicles } = run;
  // A copy from before the loop, so a crash halves the player's speed without changing what the
  // remaining vehicles follow in this step.
  const player = { x: run.x, z: stats.distanceCovered, speed: physics.speed };
  const everyone = [...trafficVehicles, player];
  for (const vehicle of trafficVehicles) {
    keepDistance(vehicle, everyone, seconds);
    vehicle.z += vehicle.speed * seconds;
    // The cap at 1 keeps a long step from overshooting the lane.
    vehicle.x += (vehicle.lane - vehicle.x) * Math.min(1, 7 * seconds);

    const isTouched = Math.abs(player.x - vehicle.x) < TOUCHING.x && Math.abs(player.z - vehicle.z) < TOUCHING.z;
    if (!isTouched || vehicle.hit || physics.isHopping) continue;
    vehicle.hit = true;
    // It makes way, or the player would have to drive through it.
    vehicle.lane = laneAside(vehicle.lane, player.x);
    physics.speed *= 0.5;
    stats.health = Math.max(0, stats.health - 20);
    events.push('crash');
  }
}

function endRun(run: RaceRun): void {
  const { physics, stats } = run;
  // The loss is tested second and overwrites a victory, so reaching the goal with no health left
  // counts as game over.
  if (stats.distanceCovered >= GOAL_DISTANCE) run.outcome = 'victory';
  if (stats.health <= 0 || (stats.fuel <= 0 && physics.speed < 1)) run.outcome = 'game_over';
}

/** Plays one frame. Does nothing once the run has an `outcome`. */
export function advanceRun(run: RaceRun, input: RaceInput, seconds: number, random: Random): RaceEvent[] {
  const events: RaceEvent[] = [];
  // A frame of 0.05 s becomes two steps of 0.025. At 44 m/s the longest step covers 1.47 m, less
  // than the 2.6 m over which a pothole can be touched. Zero seconds give zero steps, so the
  // division below never runs.
  const steps = Math.ceil(seconds / LONGEST_STEP);
  for (let step = 0; step < steps && !run.outcome; step += 1) {
    const part = seconds / steps;
    hover(run, part, events);
    drive(run, input, part);
    walk(run, part);
    collect(run, part, events);
    strikePotholes(run, events);
    moveTraffic(run, part, events);
    endRun(run);
  }
  // Runs after the steps because it replaces the run's lists with filtered ones.
  extendStreet(run, random);
  return events;
}

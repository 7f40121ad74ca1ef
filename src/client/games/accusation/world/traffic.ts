/*
 * Builds the vehicles and moves them along the road that runs in x. Models are made facing +x
 * around their own origin, merged, and only then placed and turned, so one heading of 1 or -1
 * decides lane, direction and rotation. The frame loop is expected to pass the same array to
 * drive, which changes speeds and positions in place. Each vehicle in turn looks ahead, eases its
 * speed, moves, and jumps back to the other end of the road once it is past the turning point.
 */
import type { Group } from 'three';
import { merge } from '../../story/merge.ts';
import { box, column, glow } from '../../story/shapes.ts';

const TYRE = '#1c1521';

const wheels = (along: readonly number[], beside: number, radius: number) =>
  along.flatMap((x) =>
    [-beside, beside].map((z) => {
      // The tyre is laid on its side about its own middle. Starting it half its width of 0.22
      // below the radius puts that middle exactly one radius up, so the wheel touches the ground.
      const wheel = column(TYRE, radius, 0.22, x, radius - 0.11, z, 1, 10);
      wheel.rotation.x = Math.PI / 2;
      return wheel;
    }),
  );

/** A yellow minibus, driving towards +x. */
const danfo = (load: string) => [
  box('#f7b51d', 4, 1.15, 1.75, 0, 0.4, 0),
  box('#f7b51d', 3.3, 0.75, 1.65, -0.25, 1.5, 0),
  box(TYRE, 4.04, 0.12, 1.79, 0, 0.85, 0),
  box(TYRE, 4.04, 0.12, 1.79, 0, 1.1, 0),
  box(glow('#ffdf9e'), 2.9, 0.42, 1.7, -0.3, 1.66, 0),
  box('#8fd3e8', 0.1, 0.5, 1.4, 1.42, 1.6, 0),
  box('#b07a1a', 2.4, 0.12, 1.3, -0.4, 2.26, 0),
  box(load, 1.1, 0.4, 0.9, -0.8, 2.38, 0),
  box('#8a5a35', 0.8, 0.3, 0.8, 0.3, 2.38, 0.1),
  ...[-0.6, 0.6].flatMap((z) => [box(glow('#fff6d6'), 0.06, 0.24, 0.3, 2, 0.62, z), box(glow('#ff3b3b'), 0.06, 0.2, 0.24, -2, 0.66, z)]),
  ...wheels([-1.2, 1.2], 0.85, 0.36),
];

/** A motor tricycle. */
const keke = () => [
  box('#f7b51d', 2, 0.5, 1.2, 0, 0.35, 0),
  box('#2f9e44', 1.9, 0.14, 1.24, 0, 0.6, 0),
  box('#f7b51d', 1.7, 0.1, 1.25, -0.1, 1.75, 0),
  ...[-0.8, 0.55].flatMap((x) => [-0.55, 0.55].map((z) => box(TYRE, 0.06, 0.95, 0.06, x, 0.85, z))),
  box('#7a1f12', 0.7, 0.4, 1, -0.5, 0.85, 0),
  box(glow('#fff6d6'), 0.06, 0.2, 0.22, 1, 0.6, 0),
  ...wheels([-0.6], 0.55, 0.28),
  ...wheels([0.75], 0.08, 0.28),
];

/** The associate's car, parked. */
export function buildParkedCar(): Group {
  const car = merge([
    box('#2c2942', 4, 0.85, 1.8, 0, 0.4, 0),
    box('#2c2942', 2.6, 0.8, 1.65, -0.4, 1.2, 0),
    box('#4b5f86', 2.3, 0.45, 1.7, -0.4, 1.4, 0),
    box('#fbbf24', 4.04, 0.07, 1.84, 0, 0.72, 0),
    ...[-0.6, 0.6].map((z) => box(glow('#dbeafe'), 0.06, 0.2, 0.34, 2, 0.85, z)),
    ...wheels([-1.25, 1.25], 0.88, 0.42),
  ]);
  // Placed after merging, so the car turns about its own middle.
  car.position.set(-11, 0, 7.6);
  car.rotation.y = 0.35;
  return car;
}

export interface Vehicle {
  group: Group;
  /** 1 drives east, -1 west. */
  heading: 1 | -1;
  topSpeed: number;
  /**
   * The current speed, which drive changes; it approaches the top speed or zero.
   */
  speed: number;
}

/** Beyond the last piece of road that the camera shows. */
const TURNING_POINT = 46;
/**
 * Opposite lanes end up 3 apart, outside the sideways reach of 1.5 in drive, so oncoming traffic
 * doesn't cause braking.
 */
const LANE = 1.5;

export function buildTraffic(): Vehicle[] {
  const models = [danfo('#2563eb'), keke(), danfo('#db2777'), danfo('#f5f5f4')];
  return models.map((parts, index) => {
    const heading = index % 2 ? -1 : 1;
    const group = merge(parts);
    // Starts at x -38, -17, 4 and 25, with even ones heading east at z 1.5 and odd ones west at
    // -1.5.
    group.position.set(index * 21 - 38, 0.05, heading * LANE);
    group.rotation.y = heading > 0 ? 0 : Math.PI;
    return { group, heading, topSpeed: 5 + index * 0.4, speed: 5 };
  });
}

/** Vehicles drive on the right, and brake for the player and for each other. */
export function drive(traffic: readonly Vehicle[], player: { x: number; z: number }, seconds: number): void {
  for (const vehicle of traffic) {
    const { position } = vehicle.group;
    const isInTheWay = ({ x, z }: { x: number; z: number }) => {
      // Positive in the driving direction: heading west at x 10, a player at 6 is 4 ahead. A
      // vehicle is 0 ahead of itself, so the strict comparison keeps it from blocking itself.
      const ahead = (x - position.x) * vehicle.heading;
      return Math.abs(z - position.z) < 1.5 && ahead > 0 && ahead < 6;
    };
    const isBlocked = isInTheWay(player) || traffic.some((other) => isInTheWay(other.group.position));
    // Closes part of the gap to the wanted speed, five times faster when braking. In a sixtieth of
    // a second, braking from 5 gives 4.5. The limit of 1 keeps a long frame from overshooting into
    // reverse.
    vehicle.speed += ((isBlocked ? 0 : vehicle.topSpeed) - vehicle.speed) * Math.min(1, seconds * (isBlocked ? 6 : 1.2));
    position.x += vehicle.speed * vehicle.heading * seconds;
    if (position.x * vehicle.heading > TURNING_POINT) position.x = -TURNING_POINT * vehicle.heading;
  }
}

/*
 * Scatters small props over the open ground by hand-placed coordinates. Each helper turns a spot
 * into a flat list of objects, and buildOddments spreads those lists into one array, which the
 * caller has to add or merge itself. Nothing is random: variation comes from the index of a part,
 * so the district looks the same each time it is built. Heights are measured from the ground at
 * zero, and flat things lie slightly above it to stay clear of the paving.
 */
import type { Object3D } from 'three';
import { ball, box, column, cone, glow } from '../../story/shapes.ts';

const INK = '#2a2430';

/** Rain from the afternoon, with the evening sky in it. */
const puddle = (x: number, z: number, radius: number): Object3D[] =>
  ['#3d2a5c', '#573566', '#784871'].map((color, index) => {
    // Three discs of shrinking radius, at 1, 0.7 and 0.4 times the full size. Each lies 0.01
    // higher than the one before, since discs at the same height would flicker against each other.
    const water = column(
      glow(color),
      radius * (1 - index * 0.3),
      0.01,
      x + index * 0.12,
      0.06 + index * 0.01,
      z - radius * index * 0.16,
      1,
      14,
    );
    // Squeezes the round disc into an oval. Multiplying keeps any scale that the disc already has.
    water.scale.z *= 0.62;
    return water;
  });

const tuft = (x: number, z: number): Object3D[] =>
  ['#4f9156', '#3f7d4e', '#6ba353'].map((color, index) =>
    cone(color, 0.13, 0.42 + index * 0.12, x + index * 0.2 - 0.2, 0, z + (index % 2) * 0.16),
  );

const bush = (x: number, z: number): Object3D[] => [
  ball('#35694a', 0.7, x, 0.3, z, 0.8),
  ball('#4f9156', 0.5, x + 0.7, 0.25, z + 0.2, 0.8),
  ball('#db2777', 0.1, x + 0.15, 0.8, z + 0.25),
  ball('#db2777', 0.1, x + 0.65, 0.6, z + 0.45),
];

/**
 * The second crate starts at 0.45, the height of the first, and is turned a little the other way.
 */
const crates = (x: number, z: number): Object3D[] => [
  box('#c92a2a', 0.75, 0.45, 0.55, x, 0, z, 0.1),
  box('#e8a13a', 0.75, 0.45, 0.55, x + 0.06, 0.45, z, -0.12),
  box('#2f7d4a', 0.75, 0.45, 0.55, x + 0.95, 0, z + 0.1, 0.4),
];

/**
 * The height also sets the lean: the top tyre at 0.48 is shifted by 0.096. The disc on top starts
 * at 0.68, where that tyre ends.
 */
const tyres = (x: number, z: number): Object3D[] => [
  ...[0, 0.24, 0.48].map((y) => column('#1c1521', 0.45, 0.2, x + y * 0.2, y, z, 1, 10)),
  column('#3a3346', 0.24, 0.03, x + 0.1, 0.68, z),
];

function goat(x: number, z: number, turn: number, coat: string): Object3D {
  // Head, face and legs become children of this box, so they turn with it and take on its size. A
  // leg of height 1 is therefore 0.36 tall, and its offset of -1.45 comes to about 0.52, the
  // height of the body's middle, which brings the foot to the ground. A change to the body's size
  // stretches them all.
  const body = box(coat, 0.34, 0.36, 0.8, x, 0.34, z, turn);
  // In fractions of the body's size.
  body.add(
    box(coat, 0.7, 0.9, 0.4, 0, 0.4, 0.6),
    box(INK, 0.5, 0.4, 0.08, 0, 0.55, 0.83),
    ...[-0.35, 0.35].flatMap((side) => [box(INK, 0.25, 1, 0.12, side, -1.45, -0.38), box(INK, 0.25, 1, 0.12, side, -1.45, 0.36)]),
  );
  return body;
}

/**
 * The head goes towards +x for side 1 and the tail the opposite way; -1 mirrors the bird.
 */
const hen = (x: number, z: number, side: 1 | -1): Object3D[] => [
  ball('#e9d5b5', 0.17, x, 0.2, z, 0.9),
  ball('#e9d5b5', 0.09, x + side * 0.16, 0.38, z),
  box('#c92a2a', 0.06, 0.08, 0.04, x + side * 0.16, 0.45, z),
  cone('#7a4a2c', 0.1, 0.24, x - side * 0.18, 0.2, z),
];

/** Stepping stones from one place to another. */
function path(fromX: number, fromZ: number, toX: number, toZ: number): Object3D[] {
  // Rounds to whole gaps of about 0.95, then sets one stone more than there are gaps, so both ends
  // get one. From x 14 to 6 the distance of 8 gives eight gaps and nine stones. The two places
  // must be at least half a unit apart, because zero gaps would make the division below yield NaN.
  const count = Math.round(Math.hypot(toX - fromX, toZ - fromZ) / 0.95);
  return Array.from({ length: count + 1 }, (_, index) => {
    const part = index / count;
    // Staggers the stones left and right along x, whichever way the path runs.
    const aside = index % 2 ? 0.14 : -0.14;
    return column('#c4ad9c', 0.42, 0.07, fromX + (toX - fromX) * part + aside, 0, fromZ + (toZ - fromZ) * part, 0.92, 7);
  });
}

/** Water sachets, bottle tops and paper, where people eat and wait. */
const litter = (x: number, z: number, radius: number): Object3D[] =>
  Array.from({ length: 9 }, (_, index) => {
    // Steps of 2.4 radians, about 137.5 degrees, keep neighbouring pieces from lining up. The same
    // angle turns the piece itself.
    const angle = index * 2.4;
    // The square root spreads the pieces evenly over the area instead of crowding the middle: the
    // first lies at a third of the radius and the ninth at the full radius.
    const away = radius * Math.sqrt((index + 1) / 9);
    const color = ['#e7e2da', '#7cc4e8', '#f2b632'][index % 3] as string;
    return box(color, 0.2, 0.02, 0.14, x + Math.cos(angle) * away, 0.05, z + Math.sin(angle) * away, angle);
  });

/** A drain at the kerb. */
const drain = (x: number, z: number): Object3D[] => [
  box('#17121d', 0.9, 0.015, 0.5, x, 0.05, z),
  ...[-0.3, -0.1, 0.1, 0.3].map((along) => box('#6b6478', 0.07, 0.02, 0.5, x + along, 0.055, z)),
];

/** The small things that make the open ground look lived on. */
export const buildOddments = (): Object3D[] => [
  ...[-17, -8.5, 9, 18].flatMap((x) => [...drain(x, -2.7), ...drain(x + 2, 2.7)]),
  ...puddle(-1.9, 8.5, 0.8),
  ...puddle(11.5, 1.9, 0.9),
  ...puddle(-13.5, -1.6, 0.7),
  ...puddle(18.6, -7.6, 1.1),
  ...puddle(-24, -14, 1),
  ...puddle(-6.8, 16.4, 0.9),

  ...path(-14.6, -11.2, -19.2, -5.8),
  ...path(-20.6, -15, -22.4, -5.8),
  ...path(16, -10.8, 16, -5.8),
  ...path(22.5, -16, 22, -5.8),
  ...path(14, 19, 6, 19),
  ...path(-9, 26, -5.8, 26),

  ...litter(-15.5, 14.6, 3.4),
  ...litter(-9, 24.6, 2.4),
  ...litter(-21, -16, 2.4),
  ...litter(22.5, -16.8, 2.4),
  ...litter(-7, -4.4, 1.8),
  ...crates(-22.3, 13),
  ...crates(-12.4, 20.8),
  ...crates(-23.9, -18.4),
  ...crates(19.2, -18.6),
  ...tyres(-17.6, -19),
  ...tyres(25.6, -18.2),
  ...tyres(-6.2, 12.4),

  goat(-22.5, 18.5, 0.7, '#efe3d0'),
  goat(-24, 20.2, 2.2, '#8a5a3c'),
  goat(24.6, 8.4, -0.9, '#efe3d0'),
  goat(23.2, -11.4, 1.2, '#8a5a3c'),
  ...hen(-19, 21.6, 1),
  ...hen(-17.8, 22.2, -1),
  ...hen(-24.4, -9.4, 1),
  ...hen(-23.4, -8.8, -1),

  ...[
    [-26, -12],
    [-25.5, 7.2],
    [-15, 27],
    [7, 14.4],
    [20.6, 6.8],
    [26, 13],
    [24.5, -25],
    [8, -22],
    [-7, -22],
    [-14, -25],
  ].flatMap(([x = 0, z = 0]) => [...bush(x, z), ...tuft(x - 1.3, z + 0.6), ...tuft(x + 1.9, z - 0.7)]),
];

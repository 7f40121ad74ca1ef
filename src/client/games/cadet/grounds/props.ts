/*
 * Builds the fixed objects that stand on the grounds as plain lists of three.js objects: hurdles,
 * boundary wall, obstacles, trucks, tents, goals and lines of stones. The helpers lay their parts
 * out around a local origin and let `group` move and turn the result, or compute ground positions
 * directly. `buildProps` gathers all of it in one flat list and owns the single seeded generator,
 * which it hands first to the obstacles and then to each line of stones.
 */
import type { Object3D } from 'three';
import { ball, box, column } from '../../story/shapes.ts';
import { seededRandom } from './random.ts';
import { group } from './shapes.ts';
import { PITCH } from './terrain.ts';

/** The hurdles on the way from the first checkpoint to the second. */
export const HURDLES = { x: -14, width: 3.4, height: 0.55, z: [-4.5, 0.5, 5.5] };

/**
 * Five bars of 3.4 / 5 = 0.68 have their centres from -1.36 to 1.36, so together they span exactly
 * `HURDLES.width`. Even indexes are red, which puts red at both ends.
 */
const hurdle = (z: number): Object3D =>
  group(
    [
      ...[-1, 1].map((side) => box('#3b3f42', 0.12, HURDLES.height, 0.7, side * 1.6, 0, 0)),
      ...[0, 1, 2, 3, 4].map((index) =>
        box(index % 2 ? '#f4efe2' : '#d8481f', HURDLES.width / 5, 0.2, 0.12, (index - 2) * (HURDLES.width / 5), HURDLES.height - 0.16, 0),
      ),
    ],
    [HURDLES.x, 0, z],
  );

/** Whitewashed stones along a path. */
function stones(from: [number, number], to: [number, number], random: () => number): Object3D[] {
  // The spacing is stretched or squeezed so that a stone lies on both ends: a path of 2.6 gives
  // 2.6 / 0.95 = 2.74, rounded to 3 gaps and 4 stones. A path shorter than about 0.47 would round
  // to 0 gaps, and `way` would be 0 / 0.
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const count = Math.round(length / 0.95);
  return Array.from({ length: count + 1 }, (_, index) => {
    const way = index / count;
    const size = 0.34 + random() * 0.12;
    return ball('#f3eddf', size / 2, from[0] + (to[0] - from[0]) * way, 0.1, from[1] + (to[1] - from[1]) * way, 0.8);
  });
}

function wall(): Object3D[] {
  const parts: Object3D[] = [];
  for (const side of [-1, 1]) {
    parts.push(box('#d9c9a6', 0.4, 1.5, 62, side * 31, 0, 0), box('#b4552f', 0.56, 0.16, 62, side * 31, 1.5, 0));
    for (let at = -30; at <= 30; at += 6)
      parts.push(box('#efe3c8', 0.7, 1.95, 0.7, side * 31, 0, at), box('#efe3c8', 0.7, 1.95, 0.7, at, 0, -31));
  }
  // The back wall at z -31 closes the two side walls, which run from z -31 to 31. The side towards
  // positive z has no wall.
  parts.push(box('#d9c9a6', 62, 1.5, 0.4, 0, 0, -31), box('#b4552f', 62, 0.16, 0.56, 0, 1.5, -31));
  return parts;
}

/** A wall to climb, a log bridge and tyres, beside the lane. */
function obstacles(random: () => number): Object3D[] {
  // Two columns of five: the lowest bit of the index picks the column, the rest the row. Index 7
  // is column 1, row 3, so x is -18.45 and z starts at -0.15, plus up to 0.1 of jitter.
  const tyres = Array.from({ length: 10 }, (_, index) =>
    column(
      index % 3 ? '#26282a' : '#303336',
      0.42,
      0.26,
      -19.4 + (index % 2) * 0.95,
      0.02,
      -3 + (index >> 1) * 0.95 + random() * 0.1,
      1,
      9,
    ),
  );
  const planks = [0, 1, 2, 3, 4].map((index) => box(index % 2 ? '#80603c' : '#8e6b43', 3.2, 0.5, 0.22, 0, index * 0.52, 0));
  return [
    ...tyres,
    group([...planks, ...[-1, 1].map((side) => column('#5d452b', 0.16, 3, side * 1.6, 0, 0, 1, 6))], [-19, 0, 5.2], 0.5),
    // Sandbags, three on four.
    ...Array.from({ length: 7 }, (_, index) =>
      ball(index % 2 ? '#c2a06b' : '#b4925f', 0.5, -10 + (index % 4) * 0.85 + (index > 3 ? 0.42 : 0), index > 3 ? 0.62 : 0.22, -10.4, 0.5),
    ),
  ];
}

function football(): Object3D[] {
  // The goals stand at x -8 ± 8.15. The inset of 0.35 matches the end lines painted by `pitch` in
  // terrain.ts, so change both together.
  const goals = [-1, 1].map((side) =>
    group(
      [
        ...[-1.2, 1.2].map((at) => column('#f4efe2', 0.07, 1.5, 0, 0, at, 1, 6)),
        box('#f4efe2', 0.13, 0.13, 2.5, 0, 1.45, 0),
        box('#d8d2c2', 0.05, 0.9, 2.4, side * 0.7, 0, 0),
      ],
      [PITCH.x + side * (PITCH.width / 2 - 0.35), 0, PITCH.z],
    ),
  );
  return [...goals, ball('#fffaf0', 0.22, PITCH.x + 3.4, 0.28, PITCH.z - 1.2)];
}

/** A canvas tent, open towards the camera. */
function tent(x: number, z: number): Object3D {
  const canvas = column('#a9a06a', 1, 3.2, 0, -1.6, 0, 1, 3);
  // Scale works on the column's own axes before the turn: 3.2 stretches its length, which the
  // quarter turn lays along z, and 1.5 becomes the height.
  canvas.scale.set(1.9, 3.2, 1.5);
  canvas.rotation.set(-Math.PI / 2, 0, 0);
  canvas.position.set(0, 0.72, 0);
  return group([canvas, box('#3a3626', 0.9, 1.1, 0.06, 0, 0, 1.6), box('#c9b98a', 0.07, 1.3, 0.1, 0, 0, 1.64)], [x, 0, z]);
}

function truck(x: number, z: number, turn: number): Object3D {
  const wheels = [-1, 1].flatMap((side) => [-1.7, 1, 2].map((at) => box('#1c1e1f', 0.3, 0.8, 0.8, side * 0.85, 0, at)));
  return group(
    [
      ...wheels,
      box('#4f5b33', 1.9, 0.35, 5.2, 0, 0.6, 0),
      box('#5d6b3b', 1.9, 1.3, 1.5, 0, 0.9, -1.9),
      box('#222b2c', 1.7, 0.55, 0.1, 0, 1.5, -1.12),
      box('#8a8355', 2, 1.7, 3.3, 0, 0.95, 0.8),
      box('#96905f', 1.5, 0.25, 3.3, 0, 2.65, 0.8),
    ],
    [x, 0, z],
    turn,
  );
}

export function buildProps(): Object3D[] {
  // Each tyre and each stone draws one value, so adding, removing or reordering them changes the
  // jitter and sizes of whatever is built after.
  const random = seededRandom(3);
  return [
    ...HURDLES.z.map(hurdle),
    ...wall(),
    ...obstacles(random),
    truck(24, -1.5, 0.25),
    truck(17.5, 25, 0.12),
    truck(21.5, 24.6, 0.12),
    ...[-10, -5, 0, 5].map((x) => tent(x, -26)),
    ...football(),
    ...stones([3.4, 7.4], [3.4, 10], random),
    ...stones([-10.8, -7.5], [2.8, -7.5], random),
    ...stones([-10.8, 7.5], [2.8, 7.5], random),
    ...stones([6.3, -6.2], [12.4, -6.2], random),
  ];
}

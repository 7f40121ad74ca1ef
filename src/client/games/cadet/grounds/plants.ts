/*
 * Plants the woods around the grounds, the single trees inside and a few palms at chosen places.
 * Random candidates come from a fixed seed, so the result is the same on each load. Inside the
 * grounds they are thinned out and have to pass isFree, which keeps buildings, track, pitch,
 * stations and drill checkpoints clear.
 */
import type { Object3D } from 'three';
import { ball, box, column } from '../../story/shapes.ts';
import { DRILL_CHECKPOINTS, distance } from '../rules/drill.ts';
import { STATIONS } from '../rules/places.ts';
import { pick, seededRandom } from './random.ts';
import { group } from './shapes.ts';
import { PITCH, TRACK } from './terrain.ts';

const TRUNK = '#8a6a4a';
/** Trunks on a base are painted white to shoulder height. */
const WHITEWASH = '#efe8d8';
const LEAVES = ['#47652c', '#54742f', '#3c5a2c', '#637d35'] as const;

function tree(x: number, z: number, size: number, random: () => number): Object3D {
  // Three overlapping balls a third of a circle apart, each shifted by up to one radian so that no
  // two crowns look alike.
  const crown = [0, 1, 2].map((index) => {
    const angle = (index / 3) * Math.PI * 2 + random();
    const width = size * (1.5 + random() * 0.6);
    const color = pick(LEAVES, random);
    return ball(color, width / 2, Math.cos(angle) * size * 0.55, size * (1.75 + random() * 0.5), Math.sin(angle) * size * 0.55, 0.75);
  });
  return group([column(WHITEWASH, 0.2, 0.9, 0, 0, 0, 0.9, 6), column(TRUNK, 0.18, size * 1.5, 0, 0.9, 0, 0.72, 6), ...crown], [x, 0, z]);
}

function palm(x: number, z: number, height: number, random: () => number): Object3D {
  const fronds = Array.from({ length: 8 }, (_, index) => {
    // The tip starts near the blade's outer end and hangs in the blade's group, so its bend adds
    // to that of the blade and the frond curves downwards.
    const tip = group([box(pick(LEAVES, random), 0.34, 0.06, 1.3, 0, 0, 0.6)], [0, 0, 1.6]);
    tip.rotation.x = 0.7;
    const blade = group([box(pick(LEAVES, random), 0.42, 0.07, 1.7, 0, 0, 0.85), tip]);
    blade.rotation.x = 0.12 + random() * 0.25;
    return group([blade], [0, height, 0], (index / 8) * Math.PI * 2 + random() * 0.3);
  });
  return group(
    [column(WHITEWASH, 0.26, 1, 0, 0, 0, 0.85, 7), column('#9a7a55', 0.21, height - 1, 0, 1, 0, 0.67, 7), ...fronds],
    [x, 0, z],
    random() * 6,
  );
}

/**
 * The circles around (-18, -16) and (-25.5, -9) belong to the barracks and the water tower in
 * buildings.ts. Change both files together.
 */
const isFree = (x: number, z: number): boolean =>
  distance({ x, z }, TRACK) > TRACK.outer + 1.6 &&
  // The buildings, and the way from the sprint zone to the gate.
  !(x > 4 && x < 24 && z > -18 && z < 19) &&
  distance({ x, z }, { x: -18, z: -16 }) > 7.5 &&
  distance({ x, z }, { x: -25.5, z: -9 }) > 3 &&
  // The tents and the football pitch.
  z > -22 &&
  distance({ x, z }, PITCH) > 11 &&
  [...Object.values(STATIONS), ...DRILL_CHECKPOINTS].every((spot) => distance({ x, z }, spot) > 4);

/** Woods around the grounds, and single trees inside. Low towards the camera, which must see the cadet. */
export function buildPlants(): Object3D[] {
  const random = seededRandom(5);
  const plants: Object3D[] = [];
  // These are attempts, not trees: refused candidates are dropped and not replaced.
  for (let i = 0; i < 260; i++) {
    const [x, z] = [(random() - 0.5) * 104, random() * 86 - 56];
    const isInside = Math.abs(x) < 30 && z > -30;
    // Inside, only every fifth candidate has a chance, and none beyond z = 22. Outside, a strip
    // two units wide along the edge stays empty: x = 31, z = 0 is refused, while x = 33 is kept.
    if (isInside ? i % 5 > 0 || !isFree(x, z) || z > 22 : Math.abs(x) < 32 && z > -32) continue;
    plants.push(random() < 0.3 ? palm(x, z, 4.2 + random() * 1.8, random) : tree(x, z, (isInside ? 1.1 : 1.5) + random() * 0.9, random));
  }
  // These skip isFree on purpose of their position: (6.4, -7), for one, lies in the block around
  // the buildings that it rules out.
  for (const [x, z] of [
    [6.4, -7],
    [6.4, -13.5],
    [23.4, -6.6],
    [10.6, 21.6],
    [23.6, 18],
    [24, 5.6],
  ] as const)
    plants.push(palm(x, z, 4.6 + random(), random));
  return plants;
}

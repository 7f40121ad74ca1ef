/*
 * Lays the flat district out of thin boxes, all centred on the crossing of two roads. buildGround
 * merges the base slab, four quarters of paving, both roads, their markings and kerbs, and the
 * glints beyond the edge, then puts the lagoon beside them in one group as a separate merge.
 * Layers share a height and differ in thickness, from 0.03 for the joints to 0.07 for the crossing
 * stripes, so the thicker one shows wherever two overlap.
 */
import { Group, type Object3D } from 'three';
import { merge } from '../../story/merge.ts';
import { box, glow } from '../../story/shapes.ts';

/** Half the district's length. */
export const EDGE = 30;
const ROAD = 6;
const ASPHALT = '#3a3346';
const KERBS = ['#f2b632', '#2a2430'];

/**
 * Leaves out the end, and rounds the count up when the step doesn't fit: from -2.4 to 2.6 by 0.96
 * gives six values, the last being 2.4.
 */
const range = (from: number, to: number, step: number) =>
  Array.from({ length: Math.ceil((to - from) / step) }, (_, index) => from + index * step);

function kerbs(): Object3D[] {
  // Stops short of the junction on both sides. The index runs on across the gap, so the colours
  // keep alternating.
  const places = [...range(-EDGE, -3.5, 1.2), ...range(4.1, EDGE, 1.2)];
  return places.flatMap((along, index) =>
    [-3.1, 3.1].flatMap((beside) => [
      box(KERBS[index % 2] as string, 1.2, 0.14, 0.2, along, 0, beside),
      box(KERBS[index % 2] as string, 0.2, 0.14, 1.2, beside, 0, along),
    ]),
  );
}

const PAVEMENT = '#8a7a74';

/** One quarter: slabs that differ slightly, and a pavement along both roads. */
function paving(x: number, z: number, joints: string, shades: readonly string[]): Object3D[] {
  // Centre of a quarter that runs from the road's edge at 3 to 30, which is 16.5.
  const middle = (EDGE + ROAD / 2) / 2;
  // Ten by ten slabs, 2.7 apart but 2.62 wide, so the joints show through gaps of 0.08. The last
  // centre is 28.65, which keeps the slab within the edge.
  const slabs = range(0, 100, 1).map((index) => {
    const column = index % 10;
    const row = Math.floor(index / 10);
    const shade = shades[(column * 5 + row * 3 + column * row) % shades.length] as string;
    return box(shade, 2.62, 0.04, 2.62, x * (4.35 + column * 2.7), 0, z * (4.35 + row * 2.7));
  });
  const kerbstones = range(4.35, EDGE, 1.8).flatMap((along) => [
    box(PAVEMENT, 1.74, 0.06, 2.2, x * along, 0, z * 4.3),
    box(PAVEMENT, 2.2, 0.06, 1.74, x * 4.3, 0, z * along),
  ]);
  return [...slabs, ...kerbstones, box(joints, EDGE - ROAD / 2, 0.03, EDGE - ROAD / 2, x * middle, 0, z * middle)];
}

export function buildGround(): Group {
  // Drops -4, -1 and 2, which would lie in the junction.
  const dashes = range(-28, 30, 3).filter((along) => Math.abs(along) > 4.5);
  // Even ones lie at z -31.5 and odd ones at -44.5, both past the district's edge.
  const glints = range(0, 70, 1).map((index) =>
    box(glow(index % 3 ? '#b8577a' : '#f0935e'), 1.5 + (index % 4), 0.02, 0.12, ((index * 37) % 110) - 55, -1, -31.5 - ((index * 13) % 26)),
  );
  const ground = merge([
    box('#54406b', 2 * EDGE, 1.5, 2 * EDGE, 0, -1.5, 0),
    ...paving(-1, -1, '#8f5f4b', ['#b07a5e', '#a87258', '#b98366']),
    ...paving(1, -1, '#6f597a', ['#8d7396', '#866c8f', '#957b9d']),
    ...paving(1, 1, '#667148', ['#7f8a5a', '#778253', '#869161']),
    ...paving(-1, 1, '#94713f', ['#b98a52', '#b1824b', '#c2935b']),
    // The roads run on as causeways over the lagoon.
    box(ASPHALT, 110, 0.05, ROAD, 0, 0, 0),
    box(ASPHALT, ROAD, 0.05, 110, 0, 0, 0),
    ...dashes.flatMap((along) => [box('#e9c46a', 1.5, 0.06, 0.16, along, 0, 0), box('#e9c46a', 0.16, 0.06, 1.5, 0, 0, along)]),
    ...[-3.8, 3.8].flatMap((z) => range(-2.4, 2.6, 0.96).map((x) => box('#f6ead6', 0.52, 0.07, 1.3, x, 0, z))),
    ...kerbs(),
    ...glints,
  ]);
  const lagoon = merge([box('#3d2f63', 220, 0.1, 220, 0, -1.1, 0)]);
  return new Group().add(ground, lagoon);
}

/*
 * Furnishes the space between the buildings: trees, lamps, stalls, kiosks, a pitch and café
 * tables. Each helper returns a flat list of objects around a given spot, and buildStreet spreads
 * them, together with the oddments, into one merge. Signs and light pools are built apart, because
 * they need materials of their own, and come back beside the merged models. Their coordinates are
 * written by hand to match the models, so moving a stall, kiosk or lamp means moving its sign and
 * its pool too.
 */
import { type Group, type Mesh, type Object3D, Vector3 } from 'three';
import { merge } from '../../story/merge.ts';
import { ball, box, column, cone, glow } from '../../story/shapes.ts';
import { buildLightPools } from './glows.ts';
import { EDGE } from './ground.ts';
import { buildOddments } from './oddments.ts';
import { buildSigns } from './signs.ts';

const LEAVES = ['#3f7d4e', '#4f9156', '#35694a'];

/**
 * The turn shifts which green goes to which ball: 1 gives the second, third and first. It must be
 * a whole number from zero up, since a negative one would index outside the list.
 */
const tree = (x: number, z: number, turn: number): Object3D[] => [
  column('#5d3b2a', 0.26, 2.3, x, 0, z, 0.6),
  ball(LEAVES[turn % 3] as string, 1.35, x, 3.1, z, 0.72),
  ball(LEAVES[(turn + 1) % 3] as string, 0.95, x + 0.8, 2.7, z + 0.4, 0.7),
  ball(LEAVES[(turn + 2) % 3] as string, 0.9, x - 0.75, 2.8, z - 0.3, 0.7),
  column('#d9c3a0', 0.7, 0.22, x, 0, z),
];

function palm(x: number, z: number, height: number): Object3D[] {
  const leaves = Array.from({ length: 7 }, (_, index) => {
    // Seven leaves share the full circle. Adding x turns palms at different places differently,
    // without chance.
    const angle = (index / 7) * 2 * Math.PI + x;
    // Sine for x and cosine for z match the direction in which the same angle turns a box that is
    // long in z. The leaf's middle lies 0.85 out and half its length is 1, so its inner end
    // overlaps the trunk.
    const leaf = box(LEAVES[index % 3] as string, 0.42, 0.08, 2, x + Math.sin(angle) * 0.85, height - 0.25, z + Math.cos(angle) * 0.85);
    // This order tilts the leaf along its own length before turning it, so the outer ends of all
    // leaves droop. With the default order they would tilt about one fixed axis, and those on the
    // far side would point up.
    leaf.rotation.set(0.42, angle, 0, 'YXZ');
    return leaf;
  });
  return [column('#7a5638', 0.2, height, x, 0, z, 0.6, 6), ball('#5d3b2a', 0.22, x, height - 0.15, z), ...leaves];
}

/**
 * Used twice, for the lamps themselves and for the light beneath them.
 */
const LAMPS = [-21, -13, -6, 6, 13, 21].flatMap((along) => [
  { x: along, z: -4.1 },
  { x: along, z: 4.1 },
]);

const lamp = ({ x, z }: { x: number; z: number }): Object3D[] => {
  // Points the arm towards the road from either side, so a lamp at z 4.1 holds its bulb at 3.6.
  const reach = z > 0 ? -0.5 : 0.5;
  return [
    column('#2a2430', 0.07, 3.5, x, 0, z),
    box('#2a2430', 0.07, 0.07, 0.6, x, 3.45, z + reach / 2),
    ball(glow('#ffe3a3'), 0.22, x, 3.28, z + reach),
    cone('#2a2430', 0.19, 0.16, x, 3.42, z + reach),
  ];
};

/** Bulbs on a wire that sags between two points. */
function bulbs(from: Vector3, to: Vector3, count: number): Object3D[] {
  return Array.from({ length: count }, (_, index) => {
    // Runs from 0 to 1 with a bulb on both ends, so there must be at least two bulbs; a single one
    // would divide zero by zero.
    const part = index / (count - 1);
    // Cloned first, because lerp changes the vector it is called on and the next bulb needs the
    // start again.
    const { x, y, z } = from.clone().lerp(to, part);
    // The sine is zero at both ends and one halfway. On a wire from 3.2 to 3.4 the middle of 13
    // bulbs would hang at 3.3, and sags by 0.6 to 2.7.
    return ball(glow(['#ffd166', '#ff8c5a', '#fff1c9'][index % 3] as string), 0.1, x, y - Math.sin(part * Math.PI) * 0.6, z);
  });
}

/**
 * The upper cone starts inside the lower one and ends just above its tip, as 0.26 + 0.34 is more
 * than 0.55.
 */
function parasol(x: number, z: number, colors: readonly [string, string], height = 2.3): Object3D[] {
  return [
    column('#f5f5f4', 0.05, height, x, 0, z),
    cone(colors[0], 1.35, 0.55, x, height, z),
    cone(colors[1], 0.75, 0.34, x, height + 0.26, z),
  ];
}

/**
 * The top rests on a leg of 0.75 and is 0.08 thick, which puts the cup at 0.83.
 */
const table = (x: number, z: number): Object3D[] => [
  column('#7a4a2c', 0.5, 0.08, x, 0.75, z, 1, 10),
  column('#2a2430', 0.07, 0.75, x, 0, z),
  column('#fff3dd', 0.08, 0.14, x + 0.15, 0.83, z),
  ...[-0.85, 0.85].map((side) => column('#e8590c', 0.24, 0.45, x + side, 0, z + 0.1)),
];

function stall(x: number, z: number, awning: string, goods: readonly string[]): Object3D[] {
  const roof = box(awning, 3, 0.1, 2, x, 2.25, z);
  // Lowers the edge towards +z, the front, which is why the front posts are 2.1 high and the back
  // ones 2.3.
  roof.rotation.x = 0.16;
  // Each kind of goods is a heap of three balls: two side by side and the third on top. Four heaps
  // reach from -1 to 0.98 on a counter that ends at 1.3; a fifth would hang at 1.64, beyond it.
  const heaps = goods.flatMap((color, heap) =>
    [-0.16, 0.16, 0].map((shift, index) =>
      ball(color, 0.16, x - 1 + heap * 0.66 + shift, index === 2 ? 1.22 : 0.98, z + 0.35 + (index === 2 ? 0 : 0.05)),
    ),
  );
  return [
    box('#8a5a35', 2.6, 0.85, 1.1, x, 0, z + 0.3),
    ...[-1.3, 1.3].flatMap((side) => [
      column('#5d3620', 0.06, 2.3, x + side, 0, z - 0.8),
      column('#5d3620', 0.06, 2.1, x + side, 0, z + 0.8),
    ]),
    roof,
    ball(glow('#ffe3a3'), 0.13, x, 1.9, z + 0.3),
    ...heaps,
  ];
}

/**
 * Stacked from the ground up: drum to 0.8, embers on it, then the grate at 0.95 with three strips
 * at 1.
 */
const barrel = (x: number, z: number): Object3D[] => [
  column('#3a3346', 0.45, 0.8, x, 0, z),
  column(glow('#ff7a2f'), 0.38, 0.05, x, 0.8, z),
  box('#2a2430', 1.1, 0.04, 0.7, x, 0.95, z),
  ...[-0.3, 0, 0.3].map((side) => box('#8f3f2a', 0.12, 0.08, 0.6, x + side, 1, z)),
];

/** A five-a-side pitch, 12 by 7. */
const pitch = (x: number, z: number): Object3D[] => [
  box('#5f8a45', 13, 0.05, 8, x, 0, z),
  ...[-3.5, 3.5].map((side) => box('#f6ead6', 12, 0.07, 0.14, x, 0, z + side)),
  ...[-6, 0, 6].map((along) => box('#f6ead6', 0.14, 0.07, 7, x + along, 0, z)),
  ...[-6, 6].flatMap((along) => [
    box('#f5f5f4', 0.1, 1.3, 0.1, x + along, 0, z - 1.1),
    box('#f5f5f4', 0.1, 1.3, 0.1, x + along, 0, z + 1.1),
    box('#f5f5f4', 0.1, 0.1, 2.3, x + along, 1.25, z),
  ]),
  ball('#f5f5f4', 0.2, x + 1.6, 0.25, z + 0.9),
];

/**
 * The front faces +z, with the lit hatch, counter, awning and two benches on that side. The roof
 * ends at 2.86, so a sign centred at 3.2 and 0.6 high clears it.
 */
function kiosk(x: number, z: number, wall: string, awning: string): Object3D[] {
  const shade = box(awning, 4.2, 0.1, 1.5, x, 2.3, z + 1.9);
  // Slopes the awning down, away from the wall.
  shade.rotation.x = 0.3;
  return [
    box(wall, 4, 2.7, 2.4, x, 0, z),
    box('#f4e3c3', 4.3, 0.16, 2.7, x, 2.7, z),
    box(glow('#ffcf80'), 2.8, 1, 0.06, x, 1.05, z + 1.2),
    box('#8a5a35', 3.4, 0.12, 0.6, x, 0.95, z + 1.4),
    shade,
    ...[-1.2, 1.2].flatMap((side) => [
      box('#7a4a2c', 1.9, 0.1, 0.5, x + side, 0.45, z + 3),
      box('#2a2430', 0.1, 0.45, 0.4, x + side - 0.7, 0, z + 3),
      box('#2a2430', 0.1, 0.45, 0.4, x + side + 0.7, 0, z + 3),
    ]),
  ];
}

/** Everything between the buildings that does not move. */
export function buildStreet(): [Group, Mesh, Mesh] {
  // Palms line the two edges at -28.4 and 28.4. The index varies their height, from 4.6 to 6.6 on
  // the first edge, and the gaps between the positions are uneven.
  const edge = [-27, -19, -10, 9, 18, 27];
  // Everything in here is fixed once merged. Anything that has to move, or be found again later,
  // needs to be built outside this list.
  const models = merge([
    ...tree(5, 6, 0),
    ...tree(-5, 6, 1),
    ...tree(5, -6, 2),
    ...tree(-5, -6, 3),
    ...edge.flatMap((along, index) => [...palm(along, -EDGE + 1.6, 4.6 + (index % 3)), ...palm(along + 3, EDGE - 1.6, 3.6 + (index % 2))]),
    ...[-22, -8, 8, 22].flatMap((along) => [...palm(-EDGE + 1.6, along, 5), ...palm(EDGE - 1.6, along + 2, 4.4)]),
    ...LAMPS.flatMap(lamp),

    // The café's terrace, with the barista's counter.
    box('#7a4a2c', 2.6, 1, 0.6, -9, 0, -7),
    box('#fff3dd', 2.8, 0.08, 0.8, -9, 1, -7),
    box('#b8bcc8', 0.7, 0.6, 0.45, -9.7, 1.08, -7),
    column('#fff3dd', 0.1, 0.16, -8.5, 1.08, -6.9),
    column('#fff3dd', 0.1, 0.16, -8.2, 1.08, -7.1),
    ...table(-10.4, -4.9),
    ...table(-7.2, -5),
    ...parasol(-10.4, -4.9, ['#e8590c', '#fff3dd']),
    ...bulbs(new Vector3(-12, 3.2, -6.5), new Vector3(-6, 3.4, -6.2), 13),
    ...bulbs(new Vector3(-12, 3.2, -4.2), new Vector3(-6, 3.4, -4.1), 13),

    // The evening market.
    ...stall(-14.5, 12.5, '#d6336c', ['#f97316', '#fde047', '#ef4444', '#84cc16']),
    ...stall(-18.5, 12.5, '#1c7ed6', ['#a3e635', '#f97316', '#fbbf24', '#ef4444']),
    ...stall(-16.5, 17.5, '#f59f00', ['#ef4444', '#ef4444', '#84cc16', '#fde047']),
    ...barrel(-12, 15.6),
    ...parasol(-21, 8, ['#fcc419', '#2a2430']),
    box('#fcc419', 1.1, 0.9, 0.7, -21, 0, 8.3),
    ...bulbs(new Vector3(-20.5, 3, 15), new Vector3(-10.5, 3, 15), 19),

    ...kiosk(-9, 22, '#1f8a7f', '#e8590c'),
    ...kiosk(-21, -19, '#3f5fa8', '#fcc419'),
    ...kiosk(22.5, -20, '#a8435a', '#8be9ff'),
    ...pitch(16, 23.5),

    // The lawn before the chambers.
    ...[7.4, 12.4].flatMap((x) => [column('#d9c3a0', 0.45, 0.5, x, 0, 6.4, 1.2), ball('#4f9156', 0.5, x, 0.8, 6.4)]),
    box('#7a4a2c', 2.2, 0.12, 0.6, 13.8, 0.45, 9.6),
    box('#2a2430', 0.1, 0.45, 0.5, 13, 0, 9.6),
    box('#2a2430', 0.1, 0.45, 0.5, 14.6, 0, 9.6),
    column('#2a2430', 0.07, 2.1, 5.6, 0, 10.9),
    column('#2a2430', 0.07, 2.1, 8.8, 0, 10.9),

    ...buildOddments(),

    // Before the studio: a light on a stand and a camera.
    column('#2a2430', 0.05, 2.3, 10.2, 0, -9.6),
    box(glow('#fff6e0'), 0.8, 0.5, 0.08, 10.2, 2.2, -9.6, -0.7),
    column('#2a2430', 0.05, 1.3, 6, 0, -7.6),
    box('#2a2430', 0.3, 0.3, 0.5, 6, 1.3, -7.6, 0.8),
  ]);
  // Each board stands a little in front of what carries it. The one at z 8.68 belongs to a box
  // whose front is at 8.65; at equal depth the two would flicker.
  const signs = buildSigns([
    { text: 'SUYA · HOT HOT', board: '#7a1f12', ink: '#ffd08a', width: 2.6, height: 0.6, x: -12, y: 2.1, z: 15, tilt: 0.3 },
    { text: 'POS · CASH HERE', board: '#fcc419', ink: '#2a2430', width: 1.6, height: 0.42, x: -21, y: 0.5, z: 8.68 },
    { text: 'MAMA PUT', board: '#5b1f2a', ink: '#ffe2a8', width: 3, height: 0.6, x: -9, y: 3.2, z: 23, tilt: 0.3 },
    { text: 'PHONE DOCTOR', board: '#17142e', ink: '#fcc419', width: 3.4, height: 0.6, x: -21, y: 3.2, z: -18, tilt: 0.3 },
    { text: 'BEATS & BATTERIES', board: '#17142e', ink: '#8be9ff', width: 3.8, height: 0.6, x: 22.5, y: 3.2, z: -19, tilt: 0.3 },
    { text: 'LEGAL CHAMBERS', board: '#14314f', ink: '#ffe2a8', width: 3.7, height: 0.8, x: 7.2, y: 2, z: 11, tilt: 0.4 },
  ]);
  // Scaling a lamp's z by 0.88 turns 4.1 into about 3.6, which is right under the bulb. A
  // different arm length in the lamp needs a different factor here.
  const pools = buildLightPools([
    ...LAMPS.map(({ x, z }) => ({ x, z: z * 0.88, radius: 2.6, color: '#ffb45e' })),
    { x: -9, z: -6, radius: 4.4, color: '#ff9d4a' },
    { x: -15, z: -2.6, radius: 3, color: '#ff9d4a' },
    { x: -11, z: -10.6, radius: 2.2, color: '#7fd6ff' },
    { x: -15, z: 14, radius: 5, color: '#ff9d4a' },
    { x: -9, z: 24.4, radius: 3, color: '#ff9d4a' },
    { x: -21, z: -16.6, radius: 3, color: '#ffb45e' },
    { x: 22.5, z: -17.6, radius: 3, color: '#5fb8d8' },
    { x: 16, z: -10, radius: 3.4, color: '#ff4fa3' },
    { x: 8.4, z: -8.6, radius: 2.6, color: '#ffe3b0' },
    { x: 10, z: 8.6, radius: 3, color: '#ffc46b' },
  ]);
  // The order is part of the return type: models, then signs, then pools.
  return [models, signs, pools];
}

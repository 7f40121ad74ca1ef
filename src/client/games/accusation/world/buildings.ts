/*
 * Builds the four buildings that can be visited and the skyline behind them from simple coloured
 * shapes. Each building function sets a centre x and z and the z of its facade, places its parts
 * around them, and hands parts and signs to a common helper that turns them into one group.
 * Positions are world coordinates, with facades towards greater z, where the camera is. Heights
 * are stacked by hand: a part's y is mostly the top of the part below it, so changing one height
 * means moving what stands on it.
 */
import type { Group, Object3D } from 'three';
import { merge } from '../../story/merge.ts';
import { ball, box, column, cone, glow } from '../../story/shapes.ts';
import { buildSigns, type Sign } from './signs.ts';

const LAMPLIGHT = '#ffc46b';
const UNLIT = '#3b3350';

/**
 * A regular grid of windows on one facade, with one height in floors for each row.
 */
interface Grid {
  /** The centre of the facade, which faces the camera. */
  x: number;
  z: number;
  columns: number;
  gap: number;
  floors: readonly number[];
  width: number;
  height: number;
  /** Every how many windows one is dark. */
  dark: number;
  light?: string;
}

/**
 * Centres the columns on x: three columns with a gap of 3.3 stand at -3.3, 0 and 3.3 from it.
 */
const windows = ({ x, z, columns, gap, floors, width, height, dark, light = LAMPLIGHT }: Grid): Object3D[] =>
  floors.flatMap((y, floor) =>
    Array.from({ length: columns }, (_, index) => {
      // The floor shifts the pattern by two, so dark windows do not line up. With dark at 4 and
      // three columns, index 1 is dark on the lower floor, while the upper floor gives 2, 3 and 0
      // and stays lit. A value of 1 would darken none, as the remainder is then 0.
      const isDark = (index + floor * 2) % dark === 1;
      return box(isDark ? UNLIT : glow(light), width, height, 0.08, x + (index - (columns - 1) / 2) * gap, y, z);
    }),
  );

/** The black plastic tanks on every roof. */
const waterTank = (x: number, y: number, z: number) => [
  box('#6b7280', 1.1, 0.5, 1.1, x, y, z),
  column('#1c1a24', 0.55, 0.85, x, y + 0.5, z),
  column('#1c1a24', 0.35, 0.16, x, y + 1.35, z),
];

const airConditioner = (x: number, y: number, z: number) => [
  box('#e7e2da', 0.62, 0.42, 0.3, x, y, z),
  column('#8b8795', 0.15, 0.02, x, y + 0.2, z + 0.16),
];

/**
 * The signs are added after the merge and so stay separate children of the group.
 */
function building(parts: readonly Object3D[], signs: readonly Sign[]): Group {
  return merge(parts).add(buildSigns(signs));
}

/**
 * The house follows x, z and front, but the porch with the desk is written in plain world
 * coordinates. Moving the house means moving the porch too, and the DESK spot that offers the
 * search is set elsewhere again.
 */
function apartment(): Group {
  const [x, z, front] = [-12, -14.4, -12];
  // The side offsets repeat the window gap of 3.3, and each slab lies 0.2 below its row of
  // windows: 2.9 - 0.3 = 2.6 under 2.8.
  const balconies = [2.9, 5].flatMap((y) =>
    [-3.3, 0, 3.3].flatMap((side) => [
      box('#f3dcb4', 2.2, 0.12, 0.8, x + side, y - 0.3, front + 0.4),
      box('#8f3f3a', 2.2, 0.42, 0.06, x + side, y - 0.2, front + 0.78),
    ]),
  );
  // Five pieces, 0.66 apart, run from x - 0.6 to x + 2.04 and so hang between the two roof poles
  // at x - 1 and x + 2.5.
  const laundry = ['#e11d48', '#fde68a', '#38bdf8', '#f97316', '#f5f5f4'].map((color, index) =>
    box(color, 0.5, 0.7, 0.04, x - 0.6 + index * 0.66, 7.05, z + 0.6),
  );
  return building(
    [
      box('#d9954f', 10, 6.4, 4.6, x, 0, z),
      box('#8f3f3a', 10.1, 0.9, 4.7, x, 0, z),
      box('#f3dcb4', 10.6, 0.3, 5.2, x, 6.4, z),
      ...windows({ x, z: front, columns: 3, gap: 3.3, floors: [2.8, 4.9], width: 1.2, height: 1.2, dark: 4 }),
      ...balconies,
      ...waterTank(x - 3.8, 6.7, z - 1),
      ...waterTank(x - 2.4, 6.7, z - 1),
      ...airConditioner(x - 1.7, 3.3, front + 0.15),
      ...airConditioner(x + 1.7, 5.3, front + 0.15),
      column('#d4d4d8', 0.05, 1.2, x - 1, 6.7, z + 0.6),
      column('#d4d4d8', 0.05, 1.2, x + 2.5, 6.7, z + 0.6),
      ...laundry,
      box('#4a2b2b', 1.3, 2, 0.1, x - 2.6, 0, front),
      // The porch with the desk.
      box('#7a4a2c', 2.3, 0.1, 1, -11, 0.85, -11.2),
      box('#5d3620', 0.14, 0.85, 0.9, -12, 0, -11.2),
      box('#5d3620', 0.14, 0.85, 0.9, -10, 0, -11.2),
      box('#2a2430', 0.8, 0.04, 0.5, -11.1, 0.95, -11.1),
      box(glow('#9fe8ff'), 0.76, 0.5, 0.04, -11.1, 0.98, -11.36),
      box('#f5f5f4', 0.36, 0.05, 0.46, -10.4, 0.95, -11.1, 0.3),
      column('#f5f5f4', 0.1, 0.2, -11.85, 0.95, -11),
    ],
    [{ text: 'HARMONY COURT', board: '#5b1f2a', ink: '#ffe2a8', width: 5.4, height: 0.9, x: x + 0.6, y: 2, z: front + 0.1 }],
  );
}

function cafe(): Group {
  const [x, z, front] = [-15, -5.3, -3.7];
  // Ten stripes of 0.62 cover the 6.2 of the wall. The first centre is half a stripe in from the
  // edge: -3.1 + 0.31 = -2.79.
  const awning = Array.from({ length: 10 }, (_, index) => {
    const stripe = box(index % 2 ? '#fff3dd' : '#e8590c', 0.62, 0.07, 1.1, x - 2.79 + index * 0.62, 2.35, front + 0.45);
    // A positive turn about x lowers the edge with the greater z, so the awning slopes down to the
    // street.
    stripe.rotation.x = 0.42;
    return stripe;
  });
  // The cup is stacked from the roof's top at 3 + 0.26 = 3.26: the saucer ends at 3.4 and the cup
  // at 4.75. The coffee reaches 4.77, just above the rim, or the cup's own top would cover it.
  return building(
    [
      box('#1f8a7f', 6.2, 3, 3.2, x, 0, z),
      box('#14605c', 6.3, 0.5, 3.3, x, 0, z),
      box('#f4e3c3', 6.6, 0.26, 3.6, x, 3, z),
      box(glow('#ffcf80'), 3.6, 1.3, 0.08, x - 0.9, 0.7, front),
      box('#3b2417', 1, 1.9, 0.1, x + 2.1, 0, front),
      box(glow('#ffcf80'), 0.7, 0.9, 0.12, x + 2.1, 0.85, front),
      ...awning,
      // The cup on the roof, a landmark.
      column('#fff3dd', 1.5, 0.14, x - 1.3, 3.26, z, 1, 14),
      column('#e8590c', 0.75, 1.35, x - 1.3, 3.4, z, 1.35, 14),
      column('#3b2417', 0.9, 0.04, x - 1.3, 4.73, z, 1, 14),
      box('#e8590c', 0.5, 0.16, 0.2, x - 0.2, 4.3, z),
      box('#e8590c', 0.16, 0.7, 0.2, x + 0.05, 3.76, z),
      ...airConditioner(x + 2.2, 3.26, z - 0.6),
    ],
    [
      {
        text: 'BUKA BREW CAFÉ',
        board: '#3b1d0e',
        ink: '#ffd08a',
        width: 4.4,
        height: 0.8,
        x: x + 0.7,
        y: 3.75,
        z: front + 0.05,
        tilt: 0.3,
      },
    ],
  );
}

function studio(): Group {
  const [x, z, front] = [14, -14, -11.5];
  // The windows are centred 2.6 to the left to leave room for the dark screen on the right. That
  // screen's face is at front + 0.15, so its two signs sit at front + 0.17 to stay visible.
  return building(
    [
      box('#3f3a72', 9, 5.6, 5, x, 0, z),
      box('#2a2552', 9.1, 0.7, 5.1, x, 0, z),
      box('#5a54a0', 9.4, 0.3, 5.4, x, 5.6, z),
      ...windows({ x: x - 2.6, z: front, columns: 3, gap: 1.15, floors: [1.1, 3.9], width: 0.95, height: 1.2, dark: 5, light: '#8be9ff' }),
      box(glow('#ff4fa3'), 9.1, 0.1, 0.1, x, 5.35, front + 0.02),
      box(glow('#ff4fa3'), 0.1, 5.2, 0.1, x + 4.5, 0.2, front + 0.02),
      box('#17142e', 4.2, 2.5, 0.2, x + 2, 2.75, front + 0.05),
      box(glow('#ffcf80'), 1.7, 2, 0.08, x + 2, 0, front),
      // The mast and the dish, a landmark.
      column('#d4d4d8', 0.14, 4.6, x + 3.2, 5.9, z - 1, 0.4),
      box('#d4d4d8', 1.3, 0.08, 0.08, x + 3.2, 8.4, z - 1),
      box('#d4d4d8', 0.9, 0.08, 0.08, x + 3.2, 9.4, z - 1),
      ball(glow('#ff3b3b'), 0.2, x + 3.2, 10.6, z - 1),
      column('#8b8795', 0.16, 0.9, x - 2.2, 5.9, z),
      dish(x - 2.2, 7.3, z + 0.3),
    ],
    [
      { text: '#WhereIsTola', board: '#c81e4e', ink: '#ffffff', width: 4, height: 1.1, x: x + 2, y: 4.6, z: front + 0.17 },
      { text: 'TRENDING No. 1', board: '#17142e', ink: '#8be9ff', width: 4, height: 0.9, x: x + 2, y: 3.4, z: front + 0.17 },
      {
        text: 'LOUD & CLEAR MEDIA',
        board: '#1c1840',
        ink: '#ffd6ec',
        width: 6,
        height: 0.95,
        x: x - 0.6,
        y: 6.4,
        z: front - 0.1,
        tilt: 0.3,
      },
    ],
  );
}

function dish(x: number, y: number, z: number): Object3D {
  const bowl = cone('#efeaf7', 1.3, 0.6, x, y - 0.3, z);
  // Tips the cone a little past a quarter turn, so its point faces away from the camera and its
  // open base looks forward and slightly up.
  bowl.rotation.x = -1.9;
  // The hollow and the receiver, in fractions of the bowl's size.
  bowl.add(column('#9c8fb5', 0.8, 0.04, 0, -0.54, 0, 1, 7), column('#4a4560', 0.06, 0.9, 0, -1.4, 0), ball('#4a4560', 0.1, 0, -1.4, 0, 2));
  return bowl;
}

function chambers(): Group {
  const [x, z, front] = [14, 14, 16.4];
  // The columns stand on the 0.3 base and end at 0.3 + 2.7 = 3, where the beam across them begins.
  const columns = [-3.3, -1.1, 1.1, 3.3].map((side) => column('#fff7e6', 0.26, 2.7, x + side, 0.3, front + 0.7));
  // Two slopes of six rows each, -1 for the back and 1 for the front, mirrored about the ridge.
  const roof = [-1, 1].flatMap((side) =>
    Array.from({ length: 6 }, (_, row) => {
      // Distance along the slope from its middle, from -1.45 at the ridge to 1.45 at the eaves.
      // Rows are 0.58 apart but 0.62 deep, so they overlap without gaps.
      const down = (row - 2.5) * 0.58;
      const tiles = box(row % 2 ? '#8f5a48' : '#7f4c3d', 9.4, 0.2, 0.62, x, 3.9 - down * 0.41, z + side * (1.5 + down * 0.91));
      // The sign of the side makes both slopes fall away from the ridge.
      tiles.rotation.x = side * 0.5;
      return tiles;
    }),
  );
  // In the scales, the rods start at 5.7 and reach the beam at 6.6, and the pans hang at their
  // lower ends.
  return building(
    [
      box('#ead7b5', 8.6, 3.2, 4.8, x, 0.2, z),
      box('#c9b48d', 9.4, 0.3, 6.8, x, 0, z + 0.6),
      ...columns,
      box('#fff7e6', 9, 0.34, 1.5, x, 3, front + 0.4),
      ...roof,
      ...windows({ x, z: front, columns: 4, gap: 2.2, floors: [1.2], width: 0.9, height: 1.3, dark: 9 }),
      // The scales on the ridge, a landmark.
      column('#f2b632', 0.12, 2.3, x, 4.6, z),
      box('#f2b632', 2.6, 0.12, 0.12, x, 6.6, z),
      ...[-1.25, 1.25].flatMap((side) => [
        column('#f2b632', 0.03, 0.9, x + side, 5.7, z),
        column('#f2b632', 0.3, 0.16, x + side, 5.56, z, 1.7, 10),
      ]),
    ],
    [{ text: 'FESTUS OJO & CO.', board: '#14314f', ink: '#ffe2a8', width: 5.6, height: 0.8, x, y: 3.3, z: front + 1.2, tilt: 0.3 }],
  );
}

export const buildBuildings = (): Group[] => [apartment(), cafe(), studio(), chambers()];

/** The city across the lagoon. */
export function buildSkyline(): Group {
  // Remainders of the index stand in for chance, so the towers look irregular but are the same on
  // every run. Heights go from 5 to 15, and z from -50 to -58.
  const towers = Array.from({ length: 18 }, (_, index) => {
    const x = index * 7 - 60 + ((index * 5) % 3);
    const height = 5 + ((index * 7) % 11);
    const z = -50 - ((index * 11) % 9);
    // The lowest tower is 5 high, so the divisor for a light's height is at least 4 and never
    // zero. At z + 2.1 the lights stand just in front of the wall, which ends at z + 2.
    const lights = Array.from({ length: 4 }, (_, light) =>
      box(glow('#e9a15b'), 0.5, 0.4, 0.1, x - 1.5 + ((light * 7 + index) % 4), 1 + ((light * 5 + index) % Math.floor(height - 1)), z + 2.1),
    );
    return [box('#4a2f5e', 5, height, 4, x, -1, z), ...lights];
  });
  return merge(towers.flat());
}

/*
 * Puts together the fixed scenery of one stretch of road as a single Model, centred on x = 0 and z
 * = 0. The index is reduced to a kind from 0 to 11, and ground, houses and roadside are added in
 * turn to the same model. Nothing is random: variety comes from remainders of the kind, so the
 * same index gives the same street again. The traffic looks towards +z.
 */
import { PlaneGeometry } from 'three';
import { ROAD_WIDTH, SEGMENT_LENGTH } from '../rules/run.ts';
import { buildBuilding, buildShopHouse } from './buildings.ts';
import { SHOP_NAMES } from './lettering.ts';
import { road } from './materials.ts';
import { Model, type Triple } from './model.ts';
import {
  addBoard,
  buildBillboard,
  buildBunting,
  buildFoodStall,
  buildFootbridge,
  buildPalm,
  buildParkedCar,
  buildPowerPole,
  buildStreetSign,
  buildUmbrella,
} from './roadside.ts';

/** What a segment shows repeats after so many. */
export const SEGMENT_KINDS = 12;

const QUARTER = Math.PI / 2;
const FLAT: Triple = [-QUARTER, 0, 0];
const EDGE = ROAD_WIDTH / 2;
const RADIO_ADVERTS = [
  ['KELUMI STREET BEAT', '#7c2d12'],
  ['FUJI EXPRESS 105.5', '#134e4a'],
  ['OJUELEGBA DRILL 99.1', '#7f1d1d'],
] as const;
const UMBRELLAS = ['#facc15', '#16a34a', '#e11d48', '#2563eb', '#f97316'];

const slab = new PlaneGeometry();

function addGround(street: Model): void {
  street.add(road, slab, { turn: FLAT, size: [ROAD_WIDTH, SEGMENT_LENGTH, 1] });
  street
    .box('#f59e0b', [0.8, 0.35, SEGMENT_LENGTH], [-EDGE - 0.4, 0.175, 0])
    .box('#e4e4e7', [0.8, 0.35, SEGMENT_LENGTH], [EDGE + 0.4, 0.175, 0]);
  // Flat layers differ by a centimetre or more in height, or they would flicker: earth at -0.02,
  // road at 0, paving at 0.02, joints at 0.03. The marks are laid out for a segment 70 long, which
  // steps of 5 and 7 both divide, so the pattern runs on into the next one.
  for (const side of [-1, 1]) {
    street
      .pane('#d4d4d8', 6, SEGMENT_LENGTH, [side * 11.8, 0.02, 0], FLAT)
      .pane('#7c2d12', 28, SEGMENT_LENGTH, [side * 26, -0.02, 0], FLAT)
      .pane({ glow: '#facc15' }, 0.14, SEGMENT_LENGTH, [side * (EDGE - 0.25), 0.012, 0], FLAT);
    // Joints between the paving stones, which pass by and show the speed.
    for (let z = -32; z < 35; z += 5) street.pane('#a8a29e', 6, 0.12, [side * 11.8, 0.03, z], FLAT);
    // Black paint on the kerb.
    for (let z = -33.5; z < 35; z += 7) street.box('#27272a', [0.82, 0.37, 3.5], [side * (EDGE + 0.4), 0.175, z]);
  }
  for (const x of [-4, 0, 4]) {
    // The last dash is at 31 and the next segment's first at 38, again 7 apart.
    for (let z = -32; z <= 31; z += 7) street.pane({ glow: '#ffffff' }, 0.2, 3.5, [x, 0.015, z], FLAT);
  }
}

/** On both sides, facing the road. */
function addHouses(street: Model, kind: number): void {
  const isTall = kind % 4 === 0;
  street.place(buildBuilding(isTall ? 28 : 16, 10, isTall, kind), [-21, 0, 0], [0, QUARTER, 0]);
  street.place(buildBuilding(14, 9, false, kind + 5), [21, 0, 15], [0, -QUARTER, 0]);
  // The gaps in these rows, around z = 0 on the left and z = 15 on the right, belong to the two
  // larger buildings above.
  const slots: [side: number, z: number][] = [
    [-1, -27],
    [-1, -15],
    [-1, 14],
    [-1, 27],
    [1, -29],
    [1, -17],
    [1, -4],
    [1, 29],
  ];
  for (const [index, [side, z]] of slots.entries()) {
    // Spreads sizes without chance: kind 2 and index 3 give seed 19, and so the sizes 10 and 8.
    const seed = kind * 5 + index * 3;
    street.place(buildShopHouse(9 + (seed % 3), 4.4 + (seed % 4) * 1.2, seed), [side * 20, 0, z], [0, -side * QUARTER, 0]);
  }
}

function addRoadside(street: Model, kind: number): void {
  if (kind % 3 === 0) {
    const isAbuja = kind % 6 === 0;
    street.place(buildStreetSign(isAbuja ? 'ABUJA STR' : 'BROAD STR', isAbuja ? '4TH AVE' : 'MARINA WAY'), [-9.2, 0, -18]);
    // Only kinds 0, 3, 6 and 9 get here, so the division gives the whole numbers 0 to 3, one for
    // each car colour.
    street.place(buildParkedCar(kind / 3), [10.2, 0, -10]);
  }
  // The pole's twin, 24.7 further along x, comes to stand at 12.2 on the other pavement.
  if (kind % 2 === 0) street.place(buildFoodStall(), [11.8, 0, 8]).place(buildPowerPole(), [-12.5, 0, 0]);
  else {
    street.place(buildUmbrella(UMBRELLAS[kind % UMBRELLAS.length] as string), [-12.6, 0, 12]);
    street.place(buildUmbrella(UMBRELLAS[(kind + 2) % UMBRELLAS.length] as string), [12.8, 0, -14]);
  }
  street.place(buildPalm(0.06), [13.9, 0, 22], [0, kind, 0]).place(buildPalm(0.09), [-14, 0, -21], [0, kind * 2, 0]);
  // Signs that stick out over the pavement, for those who drive by.
  for (const [index, [side, z]] of (
    [
      [1, 0],
      [-1, 20],
      [1, -24],
      [-1, -8],
    ] as const
  ).entries()) {
    // Steps of 5 through twelve names never repeat within a segment: kind 1 shows numbers 4, 9, 2
    // and 7.
    const name = SHOP_NAMES[(kind * 4 + index * 5) % SHOP_NAMES.length] as string;
    street.box('#3f3f46', [3.9, 0.66, 0.1], [side * 14.2, 4.7 + index * 0.3, z]);
    addBoard(street, name, 0.52, [side * 14.2, 4.7 + index * 0.3, z - 0.06], [0, Math.PI, 0]);
  }
  if (kind % 4 === 1) {
    // Kinds 1, 5 and 9 pick adverts 0, 1 and 2. More than 12 kinds would need more adverts.
    const [text, color] = RADIO_ADVERTS[Math.floor(kind / 4)] as (typeof RADIO_ADVERTS)[number];
    street.place(buildBillboard(text, color), [kind % 8 === 1 ? 12.2 : -12.2, 0, 33]);
  }
  if (kind % 4 === 3) street.place(buildBunting(), [0, 0, -26]);
  if (kind === 6) street.place(buildFootbridge('NO SHAKING LAGOS'), [0, 0, 26]);
}

/** Everything in a segment that never moves, around its centre. */
export function buildRoadSegment(index: number): Model {
  // Index 14 looks like index 2. The index must not be negative.
  const kind = index % SEGMENT_KINDS;
  const street = new Model();
  addGround(street);
  addHouses(street, kind);
  addRoadside(street, kind);
  return street;
}

/*
 * Builds the houses beside the road from boxes, tubes and panes. Both builders return a Model that
 * stands on y = 0 with its front on +z, so whoever places it must turn it to the road. Variety
 * comes from the seed alone, without random numbers: the same arguments give the same house.
 */
import { SHOP_NAMES } from './lettering.ts';
import { Model } from './model.ts';
import { addBoard } from './roadside.ts';

/**
 * Half a turn in radians. Divided by 2 below, it makes the quarter turn that points a side wall's
 * windows outwards.
 */
const HALF = Math.PI;
const DEPTH = 10;

/** Rows of panes on the +z face of a block. Some are lit for the evening. */
function addWindows(building: Model, height: number, width: number, front: number, seed: number): void {
  // Counts on across the rows. As 7 and 5 share no factor, exactly every fifth pane is lit; with
  // seed 0 these are 5, 10 and so on.
  let pane = seed;
  // For a height of 14 the rows are at 3, 5.5, 8 and 10.5.
  for (let y = 3; y < height - 2; y += 2.5) {
    for (let x = -width / 2 + 1.5; x < width / 2 - 1; x += 2.2) {
      pane += 1;
      const isLit = (pane * 7 + seed) % 5 === 0;
      building.box('#f5f5f4', [1.6, 0.14, 0.16], [x, y - 0.7, front + 0.06]);
      building.pane(isLit ? { glow: '#fde08a' } : '#0284c7', 1.4, 1.2, [x, y, front + 0.03]);
    }
  }
}

/** A tall block. Its front, on +z, belongs towards the road. */
export function buildBuilding(height = 14, width = 8, withBanner = false, seed = 0): Model {
  const wall = withBanner ? '#f8fafc' : '#b91c1c';
  const building = new Model()
    .box(wall, [width, height, DEPTH], [0, height / 2, 0])
    .box('#d6d3d1', [width + 0.5, 0.4, DEPTH + 0.5], [0, height, 0])
    .box(withBanner ? '#e7e5e4' : '#991b1b', [width + 0.2, 2, DEPTH + 0.2], [0, 1, 0])
    .tube('#1d4ed8', 0.9, 1.6, [width / 4, height + 1, 1.5], { sides: 10 })
    .tube('#18181b', 0.8, 1.5, [-width / 4, height + 0.9, -2], { sides: 10 });
  // Stands out 0.06 from the wall on each side, as faces in the same plane would flicker.
  if (withBanner) building.box('#b91c1c', [width + 0.12, 1.8, DEPTH + 0.12], [0, height - 1.6, 0]);
  addWindows(building, height, width, DEPTH / 2, seed);
  // The side that oncoming drivers see.
  for (const turn of [-1, 1]) {
    const side = new Model();
    // Seen from the side, DEPTH is the width, and the wall lies width / 2 from the middle.
    addWindows(side, height, DEPTH, width / 2, seed + 3);
    building.place(side, [0, 0, 0], [0, (turn * HALF) / 2, 0]);
  }
  return building;
}

const WALLS = ['#f4b183', '#8ecae6', '#f9e2ae', '#a7c957', '#e07a5f', '#f2cc8f', '#81b29a', '#ffb4a2'];
const ROOFS = ['#9a3412', '#7c5a43', '#64748b', '#a84a22'];
const AWNINGS = ['#dc2626', '#0f766e', '#1d4ed8', '#f59e0b', '#7c3aed'];

/** A low shop house under a roof of corrugated iron. Its front is on +z. */
export function buildShopHouse(width: number, height: number, seed: number): Model {
  // Wraps round the list. The seed has to be a whole number from 0 up, or the result is undefined
  // despite the cast.
  const pick = (list: string[], shift = 0) => list[(seed + shift) % list.length] as string;
  const house = new Model()
    .box(pick(WALLS), [width, height, 8], [0, height / 2, 0])
    .box(pick(ROOFS), [width + 0.9, 0.18, 5], [0, height + 0.62, 2.2], [0.26, 0, 0])
    .box(pick(ROOFS, 1), [width + 0.9, 0.18, 5], [0, height + 0.62, -2.2], [-0.26, 0, 0])
    .box(pick(WALLS, 3), [width + 0.06, 0.5, 8.06], [0, 0.25, 0])
    .box('#3f2a1d', [1.5, 2.3, 0.1], [-width / 4, 1.15, 4.02])
    .box({ glow: '#ffd27a' }, [width * 0.36, 1.3, 0.08], [width / 5, 1.5, 4.02])
    .box(pick(AWNINGS), [width * 0.96, 0.1, 1.7], [0, 2.75, 4.75], [0.3, 0, 0]);
  addBoard(house, pick(SHOP_NAMES), 0.72, [0, 3.5, 4.1]);
  // Only taller houses have room for a row of windows above the name board.
  if (height > 5.5) {
    for (let x = -width / 2 + 1.4; x < width / 2 - 0.8; x += 2.4) {
      house.pane((seed + Math.round(x)) % 3 === 0 ? { glow: '#fde08a' } : '#155e75', 1.1, 1.2, [x, height - 1.5, 4.03]);
    }
  }
  // A remainder of 2 leaves the roof bare.
  if (seed % 3 === 0) house.tube('#e7e5e4', 0.6, 0.12, [width / 4, height + 1.5, 1], { turn: [1, 0, 0.4], sides: 10 });
  if (seed % 3 === 1) house.tube('#18181b', 0.7, 1.3, [-width / 4, height + 1.6, 0], { sides: 10 });
  return house;
}

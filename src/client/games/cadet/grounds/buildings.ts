/*
 * Builds the fixed structures of the grounds from boxes, columns and tiled roofs. Small helpers
 * make roofs, ventilators and rows of windows, and one function per building puts them together.
 * Headquarters and pavilion use coordinates of the grounds directly, while the others are built
 * around their own origin and then placed as a group. The positions are plain numbers, and
 * plants.ts repeats several of them to keep trees away.
 */
import { Color, CylinderGeometry, Mesh, type Object3D } from 'three';
import { box, column, glow, matte } from '../../story/shapes.ts';
import { group } from './shapes.ts';

const CREAM = '#ead9b8';
const STONE = '#b9a98c';
const SHADE = '#31403f';
const LAMP = glow('#ff9a2e');

/** Rows of tiles on a roof. Each is narrower than the one below it. */
const COURSES = Array.from({ length: 6 }, (_, index) => {
  // Four-sided and turned by 45 degrees, a course with radius √½ is a square of side 1. The six
  // courses thus fill a unit cube that roof can scale to any size. The extra 0.008 lets each lower
  // edge stick out over the course beneath.
  const radius = (row: number) => Math.SQRT1_2 - row * 0.064;
  return new CylinderGeometry(radius(index + 1), radius(index) + 0.008, 1 / 6, 4).rotateY(Math.PI / 4).translate(0, (index + 0.5) / 6, 0);
});

/** A roof that slopes on all four sides, with an overhang. */
function roof(color: string, [width, height, depth]: [number, number, number], at: [number, number, number]): Object3D {
  const shaded = `#${new Color(color).offsetHSL(0, 0, -0.025).getHexString()}`;
  const tiles = group(
    COURSES.map((course, index) => new Mesh(course, matte(index % 2 ? shaded : color))),
    at,
  );
  // The added 1 is the overhang, half a unit on each side. Callers pass the size of the walls.
  tiles.scale.set(width + 1, height, depth + 1);
  return tiles;
}

/** Lets the hot air out at the top of a roof. */
const ventilator = (color: string, [x, y, z]: [number, number, number]): Object3D =>
  group([box(CREAM, 2.6, 0.7, 1.2, x, y, z), box(SHADE, 2.2, 0.35, 1.24, x, y + 0.2, z), roof(color, [2.2, 0.5, 0.9], [x, y + 0.7, z])]);

/** Shuttered windows in a row along a wall that faces +z. */
function windows(count: number, width: number, [x, y, z]: [number, number, number], lit: readonly number[] = []): Object3D[] {
  return Array.from({ length: count }, (_, index) => {
    // Centres the row on x with half a gap at both ends. Four windows over a width of 8 sit at -3,
    // -1, 1 and 3 from the middle.
    const at = x + ((index + 0.5) / count - 0.5) * width;
    return group([
      box(CREAM, 1.15, 0.14, 0.24, at, y - 0.16, z + 0.1),
      box(lit.includes(index) ? LAMP : SHADE, 0.8, 1.15, 0.1, at, y, z + 0.02),
    ]);
  });
}

/** An L around the forecourt where the commandant stands. */
function headquarters(): Object3D {
  const columns = [0, 1, 2, 3].map((index) => column('#f6ead1', 0.2, 2.9, 13.1 + index * 2.45, 0.2, -7.1, 0.85));
  // Windows need the z of the wall's front, which is its centre plus half its depth: -12.5 + 3.5 =
  // -9 for the main wing and -14.2 + 1.8 = -12.4 for the side wing. Move them along with the
  // walls.
  return group([
    box(STONE, 9.4, 0.35, 9.6, 16.6, 0, -11.6),
    box(CREAM, 8.4, 6, 7, 16.8, 0, -12.5),
    box(CREAM, 4.2, 4.6, 3.6, 10.9, 0, -14.2),
    roof('#d9612a', [8.4, 1.7, 7], [16.8, 6, -12.5]),
    ventilator('#d9612a', [16.8, 7.5, -12.5]),
    roof('#d9612a', [4.2, 1.2, 3.6], [10.9, 4.6, -14.2]),
    ...windows(4, 8, [16.8, 4.1, -9], [1]),
    ...windows(4, 8, [16.8, 1.3, -9], [0, 3]),
    ...windows(2, 3.6, [10.7, 2, -12.4], [0]),
    // The veranda.
    box('#c4552a', 9, 0.18, 2.3, 16.8, 3.1, -7.9),
    ...columns,
  ]);
}

/** The exhibits stand on its forecourt. */
function pavilion(): Object3D {
  const columns = [0, 1, 2, 3, 4].map((index) => column('#eef0ea', 0.22, 3.8, 12.6 + index * 2.2, 0.2, 15.9, 0.82));
  return group([
    box(STONE, 11.2, 0.3, 9, 16.8, 0, 12.2),
    box('#dfd6c4', 10, 5, 6.6, 17, 0, 11.3),
    roof('#3f83b5', [10.2, 1.3, 8], [17, 5, 12]),
    ventilator('#3f83b5', [17, 6.1, 12]),
    ...columns,
    ...windows(4, 9, [17, 1.2, 14.6], [0, 1, 2, 3]),
  ]);
}

function barracks(): Object3D {
  return group(
    [
      box('#8fa38c', 10, 4.5, 6, 0, 0, 0),
      box('#f0e6cf', 10.04, 0.5, 6.04, 0, 0, 0),
      roof('#8c9ba0', [10, 1.4, 6], [0, 4.5, 0]),
      ...windows(5, 9.4, [0, 1.7, 3], [2]),
    ],
    [-18, 0, -16],
    // Along the running track.
    Math.atan2(12, 16),
  );
}

/** The finish gate stands across the way from the sprint zone. */
function finishGate(): Object3D {
  // Two squares per column, one dark and one light. The column number is added to the index to
  // pick the row, which flips the order in every other column and gives a chequered band: index 0
  // is dark and low, index 2 is dark and high.
  const squares = Array.from({ length: 20 }, (_, index) =>
    box(index % 2 ? '#f4efe2' : '#1d1d1f', 0.5, 0.42, 0.5, -2.25 + (index >> 1) * 0.5, 3 + ((index + (index >> 1)) % 2) * 0.42, 0),
  );
  // The inner sides are at 2.5 from the middle, where the band of squares ends.
  const towers = [-1, 1].map((side) => box('#e06a1f', 0.6, 4, 0.7, side * 2.8, 0, 0));
  return group([...squares, ...towers], [14, 0, 0], Math.PI / 4);
}

/**
 * The parts are stacked by hand: legs to 5, platform to 5.2, tank to 7.2, then the lid. A change
 * to one height has to be carried upwards.
 */
function waterTower(): Object3D {
  const legs = [-1, 1].flatMap((x) => [-1, 1].map((z) => column('#7d4b34', 0.14, 5, x * 1.1, 0, z * 1.1, 1, 5)));
  return group(
    [
      ...legs,
      box('#7d4b34', 3, 0.2, 3, 0, 5, 0),
      column('#202326', 1.25, 2, 0, 5.2, 0, 1, 12),
      column('#2a2e31', 1.2, 0.4, 0, 7.2, 0, 0.33, 12),
    ],
    [-25.5, 0, -9],
  );
}

function watchtower(x: number, z: number): Object3D {
  const legs = [-1, 1].flatMap((dx) => [-1, 1].map((dz) => column('#5f4630', 0.16, 4.4, dx, 0, dz, 0.81, 5)));
  return group(
    [
      ...legs,
      box('#7a5b3d', 2.8, 0.2, 2.8, 0, 4.4, 0),
      box('#6d7a44', 2.6, 0.9, 2.6, 0, 4.6, 0),
      roof('#4d5a33', [2.6, 1, 2.6], [0, 6.3, 0]),
      ...[-1, 1].map((side) => column('#5f4630', 0.08, 1, side * 1.2, 5.4, 1.2, 1, 5)),
    ],
    [x, 0, z],
  );
}

export const buildBuildings = (): Object3D[] => [
  headquarters(),
  pavilion(),
  barracks(),
  finishGate(),
  waterTower(),
  watchtower(26, -26),
  watchtower(-26, 24),
];

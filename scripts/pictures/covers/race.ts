/*
 * Builds two street scenes as plain Shot data: a flying minibus chased at dusk, and a market with
 * sellers. Small builders return single models or lists of parts; the lists are spread into
 * merge(), and at() then puts the finished models in place. Layout comes from index arithmetic
 * with remainders instead of random numbers, so the arrangement is the same on each call. Glowing
 * beams, signs and light pools stay outside the merged bodies and join the scene as models of
 * their own.
 */
import {
  AdditiveBlending,
  Color,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
} from 'three';
import { buildLightPools } from '../../../src/client/games/accusation/world/glows.ts';
import { face } from '../../../src/client/games/accusation/world/people.ts';
import { buildSigns } from '../../../src/client/games/accusation/world/signs.ts';
import { buildFigure } from '../../../src/client/games/story/figures.ts';
import { merge } from '../../../src/client/games/story/merge.ts';
import { ball, box, column, cone, glow } from '../../../src/client/games/story/shapes.ts';
import { at, INK, type Place, range, type Shot, SKINS } from './shot.ts';

/** A cone of light that fades from its tip, which is at the given place. */
function beam(color: string, radius: number, length: number, [x, y, z]: Place): Mesh {
  // The cylinder is open at both ends and is centred on its origin at first. Moving it down by
  // half its length puts the narrow end at y = 0, so placing the mesh places the tip.
  const shape = new CylinderGeometry(radius * 0.3, radius, length, 24, 1, true).translate(0, -length / 2, 0);
  const heights = shape.getAttribute('position');
  const bright = new Color(color).toArray();
  // With one height segment the vertices lie at y = 0 or y = -length, so comparing with the middle
  // separates the two rings. The lower ring is black, which adds nothing under additive blending,
  // and the colour between the rings fades out smoothly.
  const colors = range(heights.count).flatMap((index) => (heights.getY(index) > -length / 2 ? bright : [0, 0, 0]));
  shape.setAttribute('color', new Float32BufferAttribute(colors, 3));
  // Fog would mix its own colour into the dark end, and additive blending would then make that end
  // shine. Without depth writes the beam does not hide what is drawn behind it, and both sides are
  // needed because the cone is hollow.
  const material = new MeshBasicMaterial({
    vertexColors: true,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    fog: false,
  });
  return at(new Mesh(shape, material), x, y, z) as Mesh;
}

/** The minibus of the race, driving towards +z. It has jets for wheels. */
function hoverMinibus(): Group {
  const yellow = '#f7b51d';
  // Two sides times two z positions give four jets of four parts. The flames below repeat the
  // offsets 1.36 and 1.35, so move both together.
  const jets = [-1, 1].flatMap((side) =>
    [-1.35, 1.35].flatMap((z) => [
      box('#3f3a4d', 0.3, 0.18, 0.5, side * 1.12, 0.2, z),
      column('#2b2735', 0.44, 0.42, side * 1.36, -0.02, z, 0.72, 12),
      column('#8b8797', 0.47, 0.09, side * 1.36, 0.02, z, 1, 12),
      column(glow('#9ff3ff'), 0.34, 0.06, side * 1.36, -0.06, z, 1, 12),
    ]),
  );
  const screen = box('#7cc4dd', 1.74, 0.78, 0.1, 0, 1.4, 1.72);
  // Leans the top of the windscreen back by about 15 degrees, away from the +z front. The turn has
  // to be set before the screen goes into merge() with the rest.
  screen.rotation.x = -0.26;
  const body = merge([
    box(yellow, 2.1, 1.15, 4.3, 0, 0.25, 0),
    box(yellow, 1.9, 0.95, 3.55, 0, 1.35, -0.25),
    box('#d99a10', 2.16, 0.16, 4.36, 0, 0.2, 0),
    ...[0.78, 1.06].map((y) => box(INK, 2.13, 0.14, 4.33, 0, y, 0)),
    screen,
    box(INK, 0.06, 0.8, 0.06, 0, 1.42, 1.76),
    ...[-1, 1].flatMap((side) => range(3).map((index) => box(glow('#ffd58a'), 0.04, 0.52, 0.86, side * 0.96, 1.52, 0.75 - index * 1.05))),
    box(INK, 1.5, 0.3, 0.08, 0, 0.42, 2.15),
    ...range(5).map((index) => box('#9b97a8', 0.05, 0.24, 0.1, -0.6 + index * 0.3, 0.45, 2.17)),
    box('#e7e2da', 2.2, 0.16, 0.2, 0, 0.16, 2.18),
    ...[-1, 1].flatMap((side) => [
      box(glow('#fff6d6'), 0.34, 0.26, 0.08, side * 0.8, 0.62, 2.14),
      box(glow('#ff9d2e'), 0.16, 0.12, 0.08, side * 0.98, 0.36, 2.16),
      box(INK, 0.3, 0.2, 0.08, side * 1.14, 1.5, 1.6),
    ]),
    // The roof: a rack with luggage, and the big jet at the back.
    ...[-0.75, 0.75].map((x) => box(INK, 0.06, 0.14, 2.6, x, 2.36, -0.4)),
    box('#2563eb', 0.8, 0.44, 0.7, -0.3, 2.42, -0.2),
    box('#db2777', 0.62, 0.34, 0.9, 0.42, 2.42, -0.5),
    ball('#e7d3a8', 0.36, -0.3, 2.6, -1.05),
    column('#16a34a', 0.3, 0.4, 0.34, 2.42, 0.5, 0.8),
    ...jets,
  ]);
  const sign = buildSigns([{ text: 'SANCTUARY', board: INK, ink: '#ffd166', width: 1.5, height: 0.3, x: 0, y: 2.42, z: 1.56 }]);
  // The beams bring their own additive material, so they are added to the group next to the body
  // and not merged into it.
  const flames = [-1, 1].flatMap((side) => [-1.35, 1.35].map((z) => beam('#1d7fae', 0.6, 1.9, [side * 1.36, -0.04, z])));
  return new Group().add(body, sign, ...flames);
}

/** A block of flats with shops, seen along the street. Its front faces the middle. */
function terrace(side: number, z: number, color: string, height: number, shade: string): Object3D[] {
  // `side` is -1 or 1 and mirrors the house across the street. The house is 4.6 wide around 7.6,
  // so its street wall lies at 7.6 - 2.3 = 5.3, which is `front`; the thin window boxes are
  // centred on that plane and stick out by 0.04.
  const x = side * 7.6;
  const front = side * 5.3;
  // The lowest 3 units belong to the shop, and each further 1.7 gives a row of three windows:
  // height 6 gives one row, height 12 gives five. Two windows in three are lit, and the rounded
  // height shifts that pattern between houses.
  return [
    box(color, 4.6, height, 6.4, x, 0, z),
    box('#f0d9b5', 5, 0.24, 6.7, x, height, z),
    box(shade, 1.5, 0.1, 5.6, side * 4.9, 2.1, z),
    box(glow('#ffcf80'), 0.08, 1.3, 4.6, front, 0.5, z),
    ...range(Math.floor((height - 3) / 1.7)).flatMap((floor) =>
      range(3).map((index) =>
        box(
          (floor + index + Math.round(height)) % 3 ? glow('#ffc46b') : '#33294a',
          0.08,
          0.95,
          1,
          front,
          3 + floor * 1.7,
          z - 1.9 + index * 1.9,
        ),
      ),
    ),
  ];
}

export function chase(): Shot {
  const colors = ['#c8653b', '#7a4b9c', '#2c8c86', '#d99545', '#a8435a', '#4c5fae'];
  // The road reaches z = -75, about 85 units from the camera and beyond the fog limit of 62, so
  // its far end dissolves into the sky colour.
  const street = merge([
    box('#3a2f4b', 11, 0.1, 90, 0, -0.1, -30),
    ...range(14).map((index) => box('#f2c14e', 0.2, 0.03, 2.2, 0, 0, 6 - index * 4.6)),
    ...range(7).flatMap((index) =>
      [-1, 1].flatMap((side) => {
        // Numbers the houses, even on the left and odd on the right. House 7 gets colour 7 % 6 =
        // 1, height 6 + 35 % 7 = 6 and awning colour 9 % 6 = 3. The awning is two colours further
        // on, so it differs from its wall.
        const place = index * 2 + (side > 0 ? 1 : 0);
        return terrace(side, 2 - index * 6.8, colors[place % 6] as string, 6 + ((place * 5) % 7), colors[(place + 2) % 6] as string);
      }),
    ),
    // Cables, and lamps on them.
    ...range(5).flatMap((index) => [
      box(INK, 10.6, 0.04, 0.04, 0, 6 - (index % 2) * 0.5, -4 - index * 7),
      ...range(6).map((bulb) => ball(glow('#ffd98a'), 0.12, -4 + bulb * 1.6, 5.85 - (index % 2) * 0.5, -4 - index * 7)),
    ]),
  ]);
  // The multipliers scatter the streaks without visible order. Streak 1 is 3.6 long and lands at x
  // = 3.7 - 4.5 = -0.8, y = 2 and z = -6. The z values stay between -3 and -28, behind the bus.
  const streaks = merge(
    range(26).map((index) =>
      box(
        glow(index % 3 ? '#ffb45e' : '#6fe3ff'),
        0.03,
        0.03,
        2.6 + (index % 4),
        ((index * 37) % 90) / 10 - 4.5,
        0.3 + ((index * 17) % 50) / 10,
        -3 - ((index * 29) % 26),
      ),
    ),
  );
  const pursuer = merge([
    box('#14121c', 1.9, 0.7, 3.6, 0, 0.4, 0),
    box('#14121c', 1.5, 0.55, 1.8, 0, 1.1, -0.2),
    ...[-0.65, 0.65].map((x) => box(glow('#ff3b3b'), 0.42, 0.16, 0.06, x, 0.78, 1.8)),
    box(glow('#ff3b3b'), 1.1, 0.08, 0.06, 0, 1.3, 0.72),
  ]);
  // Turning the nose towards +x shows the flank as well as the front to the camera, which stands
  // on the left.
  const bus = at(hoverMinibus(), 0.25, 1.25, 0, 0.42);
  // at() sets the turn about y and nothing else of the rotation, so the sideways lean is added
  // here.
  bus.rotation.z = 0.1;
  // The second pursuer is a clone because a three.js object can have one parent at a time; adding
  // the same object twice would leave a single car.
  return {
    models: [
      street,
      streaks,
      bus,
      at(pursuer, -2.7, 0.9, -11, 0.1),
      at(pursuer.clone(), 2.3, 1.3, -15, -0.1),
      buildLightPools([
        { x: 0.3, z: 0, radius: 3.6, color: '#39c8ff' },
        { x: -2.7, z: -10, radius: 3, color: '#ff3b3b' },
      ]),
    ],
    sky: ['#2a1550', '#a23b66', '#ff9a4d', '#ffd58a'],
    fog: [14, 62],
    sun: { from: [-7, 10, 14], color: '#ffd0a0', strength: 3.2 },
    ambient: ['#b795e8', '#7a3f58', 2.4],
    lamps: [{ at: [0.3, 0.3, 1], color: '#39c8ff', strength: 30 }],
    camera: { at: [-3.1, 1.5, 9.6], to: [0.05, 0.95, 0], angle: 52 },
  };
}

/** A seller with a tray on the head. */
function seller(clothes: string, wrap: string, goods: string, skin = 0): Group {
  // `skin` is an index into SKINS and must be 0, 1 or 2. Six goods lie in a ring, 1.05 radians or
  // about 60 degrees apart, with a seventh on top in the middle.
  return buildFigure({ clothes, skin: SKINS[skin], trousers: wrap }, [
    column(clothes, 0.5, 0.75, 0, 0.12, 0, 0.8, 9),
    column(wrap, 0.36, 0.26, 0, 1.9, -0.02, 1.1),
    column('#c9ccd6', 0.66, 0.12, 0, 2.18, 0, 1.12, 12),
    ...range(6).map((index) => ball(goods, 0.2, 0.36 * Math.cos(index * 1.05), 2.4, 0.36 * Math.sin(index * 1.05))),
    ball(goods, 0.22, 0, 2.62, 0),
    ...face(),
  ]).group;
}

const parasol = (x: number, z: number, one: string, other: string) => [
  column('#e7e2da', 0.05, 3.1, x, 0, z),
  cone(one, 1.9, 0.7, x, 3, z),
  cone(other, 1.05, 0.42, x, 3.34, z),
];

function heap(color: string, x: number, y: number, z: number): Object3D[] {
  // Stacks 9, 4 and 1 balls. The middle layer is shifted by 0.13, half the spacing of 0.26, so its
  // balls sit in the hollows between the lower ones.
  const row = [-0.26, 0, 0.26];
  return [
    ...row.flatMap((shift) => row.map((back) => ball(color, 0.16, x + shift, y + 0.1, z + back))),
    ...[-0.13, 0.13].flatMap((shift) => [-0.13, 0.13].map((back) => ball(color, 0.16, x + shift, y + 0.34, z + back))),
    ball(color, 0.16, x, y + 0.56, z),
  ];
}

export function hawkers(): Shot {
  const table = [
    box('#8a5a35', 5.2, 0.16, 1.3, 0, 1, 1.2),
    ...[-2.4, 2.4].map((x) => box('#5d3620', 0.16, 1, 1, x, 0, 1.2)),
    box('#d6336c', 5.24, 0.5, 0.04, 0, 0.66, 1.86),
  ];
  // The height 1.16 is the table top: the board starts at 1 and is 0.16 thick. Change it together
  // with the table.
  const goods = ['#f97316', '#ef4444', '#84cc16', '#fde047', '#a855f7'].flatMap((color, index) => heap(color, -2 + index, 1.16, 1.2));
  const grill = [
    column('#39333f', 0.62, 0.95, 3.5, 0, 0.6, 1, 12),
    column(glow('#ff6a1f'), 0.54, 0.05, 3.5, 0.95, 0.6, 1, 12),
    ...range(5).map((index) => box('#8f3f2a', 0.1, 0.1, 0.9, 3.1 + index * 0.2, 1.05, 0.6)),
  ];
  // The puffs grow from radius 0.14 to 0.56 as they rise from 1.5 to 4.02, and the sine shifts
  // them up to 0.2 sideways so the column is not straight.
  const smoke = range(7).map((index) =>
    ball(glow(['#b98aa0', '#a87896'][index % 2] as string), 0.14 + index * 0.07, 3.5 + Math.sin(index) * 0.2, 1.5 + index * 0.42, 0.3),
  );
  const stage = merge([
    box('#3d2c4a', 40, 0.1, 40, 0, -0.1, 0),
    ...table,
    ...goods,
    ...grill,
    ...smoke,
    ...parasol(-2.5, 0.2, '#f59f00', '#fff3dd'),
    ...parasol(1.3, -1.4, '#0f9b8e', '#fff3dd'),
    ...parasol(4.6, -2.2, '#e0387a', '#ffe08a'),
    ...parasol(-5.2, -3, '#3b5bdb', '#fff3dd'),
    ...range(8).flatMap((index) => {
      const x = index * 3.4 - 12;
      const height = 4 + ((index * 7) % 5);
      // Windows go two to a row, counted down from the roof: number 3 is in the right column of
      // the second row, at height - 2.6. Their z of -7.48 is just in front of the wall at -7.5, so
      // the wall does not swallow them.
      return [
        box(['#a8435a', '#7a4b9c', '#c8653b', '#2c8c86'][index % 4] as string, 3.1, height, 3, x, 0, -9),
        ...range(4).map((window) =>
          box(glow('#ffc46b'), 0.6, 0.7, 0.06, x - 0.7 + (window % 2) * 1.4, height - 1.3 - Math.floor(window / 2) * 1.3, -7.48),
        ),
      ];
    }),
    ...range(15).map((index) =>
      ball(
        glow(['#ffd166', '#ff8c5a', '#fff1c9'][index % 3] as string),
        0.1,
        index * 0.8 - 5.6,
        4.35 - Math.sin((index / 14) * Math.PI) * 0.7,
        -0.4,
      ),
    ),
  ]);
  return {
    models: [
      stage,
      at(seller('#7c3aed', '#f59e0b', '#f97316', 1), -0.8, 0, 2.5, 0.15),
      at(seller('#0d9488', '#db2777', '#fde047', 0), 1.15, 0, 1.9, -0.2),
      at(buildFigure({ clothes: '#f5f5f4', skin: SKINS[2], trousers: '#334155', cap: '#dc2626' }, face()).group, 3.1, 0, -0.6, -0.2),
      at(seller('#e11d48', '#1e3a8a', '#84cc16', 2), -2.9, 0, -1.4, 0.4),
      buildLightPools([{ x: 0, z: 2.4, radius: 3.6, color: '#b5642f' }]),
    ],
    sky: ['#3a1a5c', '#c04a62', '#ffad5c'],
    fog: [9, 30],
    sun: { from: [-8, 6, 10], color: '#ffc185', strength: 3.2 },
    ambient: ['#c59be0', '#c07a66', 2.2],
    lamps: [{ at: [0.4, 1.5, 5.4], color: '#ffb45e', strength: 16 }],
    camera: { at: [-0.3, 1.75, 8.4], to: [0.15, 1.35, 0], angle: 45 },
  };
}

/*
 * Builds the covers that show people: a crowd filming one figure, cadets on a parade ground, and
 * close portraits of story characters. Figures and street models come from the game's own
 * builders, while the extra props are made here from simple shapes. Each exported function returns
 * a complete Shot, with models, light, fog and a camera chosen to fit one another. Moving a figure
 * therefore often means checking the camera and the light pools too.
 */
import { STORY_NPCS, type StoryNpc } from '../../../src/client/games/accusation/rules/cast.ts';
import { buildBuildings, buildSkyline } from '../../../src/client/games/accusation/world/buildings.ts';
import { buildLightPools } from '../../../src/client/games/accusation/world/glows.ts';
import { buildGround } from '../../../src/client/games/accusation/world/ground.ts';
import { buildCharacter, buildPlayer, face } from '../../../src/client/games/accusation/world/people.ts';
import { buildSigns } from '../../../src/client/games/accusation/world/signs.ts';
import { buildStreet } from '../../../src/client/games/accusation/world/street.ts';
import { buildFigure } from '../../../src/client/games/story/figures.ts';
import { merge } from '../../../src/client/games/story/merge.ts';
import { ball, box, column, glow } from '../../../src/client/games/story/shapes.ts';
import { at, INK, range, type Shot, SKINS } from './shot.ts';

/** Someone who films. */
const onlooker = (clothes: string, skin: number) =>
  buildFigure({ clothes, skin: SKINS[skin % 3], trousers: '#1f2340' }, [
    ball(INK, 0.35, 0, 1.82, -0.06, 0.85),
    box(SKINS[skin % 3] as string, 0.14, 0.14, 0.6, 0.3, 1.32, 0.4),
    box(INK, 0.3, 0.5, 0.05, 0.3, 1.32, 0.72),
    box(glow('#bff1ff'), 0.25, 0.43, 0.02, 0.3, 1.355, 0.69),
    ball(glow('#ffffff'), 0.075, 0.38, 1.72, 0.76),
    ...face(),
  ]).group;

export function accused(): Shot {
  // Ten colours give ten onlookers, in pairs to the left and right of the middle. The index also
  // picks the skin, wrapped by the remainder to the three entries of SKINS.
  const crowd = ['#2563eb', '#db2777', '#0d9488', '#7c3aed', '#ca8a04', '#e5e7eb', '#16a34a', '#dc2626', '#6366f1', '#f59e0b'].map(
    (color, index) => {
      // Onlooker 5 stands on the right in row 2, at x = 2 + 2.1 = 4.1 and z = 1.2 - 1.1 = 0.1. Odd
      // rows come forward by 0.5, which breaks up the straight lines.
      const side = index % 2 ? 1 : -1;
      const row = Math.floor(index / 2);
      const x = side * (2 + row * 1.05);
      const z = 1.2 - row * 0.55 + (row % 2) * 0.5;
      // Turns the onlooker towards (0, 1.6), where the player figure stands. The 1.6 is repeated
      // for the figure and its light pool below, so change them together.
      return at(onlooker(color, index), x, 0, z, Math.atan2(-x, 1.6 - z));
    },
  );
  const { group: tola } = buildPlayer();
  // The sign spans x from -3.5 to 3.9 and its posts stand 0.1 inside those edges. They are 0.1
  // further back than the sign, so they do not cut through the lettering.
  return {
    models: [
      buildGround(),
      buildSkyline(),
      ...buildStreet(),
      ...buildBuildings(),
      ...crowd,
      at(tola, 0, 0, 1.6, 0),
      buildLightPools([{ x: 0, z: 1.6, radius: 2.4, color: '#c98f4f' }]),
      buildSigns([{ text: '#WhereIsTola', board: '#c81e4e', ink: '#ffffff', width: 7.4, height: 1.5, x: 0.2, y: 4.5, z: -9 }]),
      merge([-3.4, 3.8].map((x) => column(INK, 0.12, 4, x, 0, -9.1))),
    ],
    sky: ['#1f1240', '#5a2a6b', '#e0705a'],
    fog: [16, 70],
    sun: { from: [-12, 11, 10], color: '#ffb36b', strength: 2.4 },
    ambient: ['#9a86e0', '#9a5f62', 1.9],
    lamps: [{ at: [0, 2, 4.4], color: '#ffc27a', strength: 18 }],
    camera: { at: [0.9, 1.25, 9], to: [0.1, 1.15, 0], angle: 33 },
  };
}

const cadet = (skin: number) =>
  buildFigure({ clothes: '#3f6b3a', skin: SKINS[skin % 3], trousers: '#2c4a2b' }, [
    column('#7a1f2b', 0.38, 0.16, 0.04, 1.94, 0, 1.08, 10),
    box('#f2b632', 0.1, 0.12, 0.04, -0.16, 1.97, 0.35),
    box('#1d2b1c', 0.9, 0.12, 0.66, 0, 0.72, 0),
    box('#f2b632', 0.14, 0.12, 0.04, 0, 0.72, 0.34),
    ...face(),
  ]).group;

export function parade(): Shot {
  // Three ranks of five: cadet 7 is in column 2 of the second rank, at x = 3.7 and z = -1.7. The
  // ranks turn slightly to the left and the officer to the right, so they half face each other.
  const ranks = range(15).map((index) => at(cadet(index), 1 + (index % 5) * 1.35, 0, -Math.floor(index / 5) * 1.7, -0.25));
  const officer = buildFigure({ clothes: '#c9b179', skin: SKINS[1], trousers: '#8d7a4c' }, [
    column('#6b1420', 0.46, 0.1, 0, 1.98, 0.02, 1, 12),
    column('#c9b179', 0.4, 0.18, 0, 2.04, 0, 1.2, 12),
    box('#f2b632', 0.34, 0.05, 0.3, 0, 1.94, 0.34),
    column('#8f1d2c', 0.42, 0.12, 0, 0.82, 0, 0.97),
    box('#f2b632', 0.22, 0.08, 0.3, -0.42, 1.3, 0),
    box('#f2b632', 0.22, 0.08, 0.3, 0.42, 1.3, 0),
    ...face(),
  ]).group;
  // Nine strips, three for each band of colour. They are 0.3 wide but 0.29 apart, and this small
  // overlap closes the gaps along the cloth. The sine moves the strips in depth, and less strongly
  // in height, to suggest wind.
  const flag = range(9).map((index) => {
    const wave = Math.sin(index * 0.8) * 0.16;
    return box(index < 3 || index > 5 ? '#128a4a' : '#f5f5f4', 0.3, 1.35, 0.06, -4.3 + index * 0.29, 3.05 + wave * 0.4, -4 + wave);
  });
  const field = merge([
    box('#8a7a45', 120, 0.1, 120, 0, -0.1, -20),
    box('#b99a62', 15, 0.04, 9, 2, 0, -1),
    ...range(9).map((index) => box('#f6ead6', 0.12, 0.06, 8.6, -4 + index * 1.6, 0, -1)),
    column('#e7e2da', 0.07, 4.5, -4.5, 0, -4),
    ball('#f2b632', 0.14, -4.5, 4.55, -4),
    column('#e7e2da', 0.6, 0.3, -4.5, 0, -4, 0.8),
    ...flag,
    // Barracks.
    ...[-13, -5, 5, 13].flatMap((x, index) => [
      box('#d8c08d', 6.4, 2.3, 3, x, 0, -13 - (index % 2)),
      box('#7c3b2a', 7, 0.5, 3.6, x, 2.3, -13 - (index % 2)),
      ...range(4).map((window) => box(glow('#ffd98a'), 0.7, 0.8, 0.06, x - 2.2 + window * 1.45, 0.9, -11.48 - (index % 2))),
    ]),
    // An obstacle course.
    ...[-7.4, -9.4].flatMap((x) => [column('#7a4a2c', 0.13, 3.4, x, 0, -5)]),
    box('#7a4a2c', 2.3, 0.2, 0.24, -8.4, 3.3, -5),
    ...range(5).map((index) => box('#d9c3a0', 1.9, 0.05, 0.05, -8.4, 0.6 + index * 0.55, -5)),
    ...range(5).map((index) => box('#d9c3a0', 0.05, 2.9, 0.05, -9.2 + index * 0.4, 0.4, -5)),
    // Hills.
    ...range(11).map((index) =>
      ball(['#5f7a45', '#4c6b48', '#74834b'][index % 3] as string, 9 + (index % 4) * 2, index * 9 - 45, -2, -34 - (index % 2) * 9, 0.62),
    ),
  ]);
  return {
    models: [field, ...ranks, at(officer, -1.7, 0, 1.3, 0.5)],
    sky: ['#2f6fb0', '#eba79a', '#ffcf8a'],
    fog: [20, 78],
    sun: { from: [-14, 9, 8], color: '#ffd39a', strength: 3.6 },
    ambient: ['#a9c4e8', '#8a6a3c', 1.7],
    camera: { at: [-2.6, 1.45, 8], to: [0.7, 1.2, -1], angle: 34 },
  };
}

export function portrait(id: StoryNpc['id']): Shot {
  // The cast assures the compiler that the character exists. An id that STORY_NPCS lacks would
  // give undefined here, and building the shot would throw.
  const npc = STORY_NPCS.find((one) => one.id === id) as StoryNpc;
  const { group, marker } = buildCharacter(npc);
  marker.visible = false;
  // The figure is about 5.4 units from the camera and the fog starts at 50, so it stays clear of
  // fog. At that distance an angle of 16 degrees shows about 1.5 units of height, centred near
  // 1.78, which frames the upper part of the figure.
  return {
    models: [at(group, 0, 0, 0, 0.3)],
    sky: [npc.color, '#2a1550'],
    fog: [50, 60],
    // Low enough to shine under the brim of a hat.
    sun: { from: [-4, 3, 9], color: '#ffd9ae', strength: 3.2 },
    ambient: ['#c9b5f0', '#8a4a4f', 2.2],
    camera: { at: [0, 1.8, 5.4], to: [0, 1.78, 0], angle: 16 },
  };
}

/*
 * Dresses figures from one shared builder as the story's characters, the player and the
 * passers-by. Each gets clothes colours plus extra parts placed in the figure's own coordinates,
 * where the face looks towards +z. Characters carry a marker and stand where the rules put them,
 * the player gets an outline for when something hides it, and walkers are merged and handed out
 * with the numbers that describe their route.
 */
import { GreaterDepth, type Group, Mesh, MeshBasicMaterial, SphereGeometry } from 'three';
import { buildFigure, type Figure } from '../../story/figures.ts';
import { merge } from '../../story/merge.ts';
import { ball, box, column, cone, glow } from '../../story/shapes.ts';
import type { StoryNpc } from '../rules/cast.ts';

const INK = '#1c1521';

/** Eyes, brows and a mouth. */
export const face = (): Mesh[] => [
  ...[-0.12, 0.12].flatMap((x) => [ball(INK, 0.042, x, 1.74, 0.315, 1.35), box(INK, 0.12, 0.025, 0.04, x, 1.85, 0.3)]),
  box('#4a1f1a', 0.13, 0.03, 0.04, 0, 1.575, 0.32),
];

/** What makes each character known from afar: an apron, a head wrap, a wig and gown, a gold chain. */
const LOOKS: Record<StoryNpc['id'], (color: string) => Figure> = {
  barista: (clothes) =>
    buildFigure({ clothes, skin: '#7a4a32', trousers: '#4a2b1c', cap: '#3b2417' }, [
      ...face(),
      box('#fff3dd', 0.55, 0.7, 0.1, 0, 0.5, 0.33),
      box('#3b2417', 0.5, 0.05, 0.3, 0, 1.86, 0.36),
    ]),
  strategist: (clothes) =>
    buildFigure({ clothes, skin: '#9a6242', trousers: '#14532d' }, [
      ...face(),
      column('#fbbf24', 0.36, 0.42, 0, 1.86, -0.04, 1.35),
      ball('#f59e0b', 0.26, 0.3, 2.24, 0.05),
      ball('#f59e0b', 0.22, -0.22, 2.32, -0.05),
      box(glow('#9fe8ff'), 0.18, 0.3, 0.04, 0.5, 0.98, 0.3),
    ]),
  counsel: (clothes) =>
    buildFigure({ clothes, skin: '#87543a', trousers: '#111827' }, [
      ...face(),
      ball('#f5f0e6', 0.37, 0, 1.86, -0.05, 0.85),
      ball('#f5f0e6', 0.17, -0.32, 1.6, -0.02, 1.3),
      ball('#f5f0e6', 0.17, 0.32, 1.6, -0.02, 1.3),
      box('#ffffff', 0.2, 0.34, 0.06, 0, 1.06, 0.34),
      column(INK, 0.56, 0.8, 0, 0.3, -0.1, 0.6),
    ]),
  associate: (clothes) =>
    buildFigure({ clothes, skin: '#7a4a32', trousers: '#f5f5f4' }, [
      ...face(),
      box(INK, 0.56, 0.14, 0.12, 0, 1.68, 0.28),
      column(INK, 0.34, 0.24, 0, 1.9, 0, 0.95),
      box('#fbbf24', 0.36, 0.08, 0.06, 0, 1.2, 0.33),
      box('#fbbf24', 0.16, 0.16, 0.06, 0, 1.06, 0.36),
      box('#2a2430', 0.46, 0.36, 0.14, -0.62, 0.36, 0),
    ]),
};

/**
 * Ties a character's data to its model, with the marker within reach so that it needn't be looked
 * up among the group's children.
 */
export interface Character {
  npc: StoryNpc;
  group: Group;
  marker: Mesh;
}

/**
 * One geometry serves all markers, so disposing of it for one character would affect the others.
 */
const MARKER = new SphereGeometry(0.17, 14, 10);

export function buildCharacter(npc: StoryNpc): Character {
  // The table must have an entry for each id in the cast, so this needs no fallback, and a new id
  // doesn't compile until it has a look.
  const { group } = LOOKS[npc.id](npc.color);
  // A material of its own lets one marker change colour without the rest.
  const marker = new Mesh(MARKER, new MeshBasicMaterial({ color: '#ffffff' }));
  // As a child it moves with the group. It starts at the group's origin, at foot level.
  group.add(marker);
  group.position.set(npc.x, 0, npc.z);
  return { npc, group, marker };
}

export function buildPlayer(): Figure {
  // The last two boxes have a negative z, so they sit on the back.
  const player = buildFigure({ clothes: '#ff7a0a', skin: '#9a6242', trousers: '#27314f' }, [
    ball(INK, 0.36, 0, 1.84, -0.06, 0.85),
    box('#8be9ff', 0.5, 0.15, 0.12, 0, 1.72, 0.29),
    box('#fff3dd', 0.52, 0.56, 0.22, 0, 0.72, -0.4),
    box('#ff7a0a', 0.4, 0.2, 0.1, 0, 0.78, -0.52),
  ]);
  // Drawn before the player and only where something is in front, so that a tree never hides where the player is.
  const outline = new Mesh(
    (player.group.children[0] as Mesh).geometry,
    new MeshBasicMaterial({ color: '#d9601c', depthFunc: GreaterDepth, depthWrite: false }),
  );
  // The outline passes the depth test only where something nearer has already been drawn. It
  // therefore comes after the scenery, which has order 0 by default, and before the player, whose
  // own surface would otherwise count as something in front. It borrows the geometry of the
  // group's first child, which must be a mesh.
  outline.renderOrder = 1;
  // Runs before the outline joins the group, or the outline would get order 2 as well.
  for (const part of player.group.children) part.renderOrder = 2;
  player.group.add(outline);
  return player;
}

/**
 * Entries without a cap get hair instead, and a load adds a tray with a heap on the head.
 */
const CROWD: readonly { clothes: string; trousers: string; cap?: string; load?: string }[] = [
  { clothes: '#2563eb', trousers: '#1e3a8a', cap: '#2563eb' },
  { clothes: '#db2777', trousers: '#9d174d', load: '#fde047' },
  { clothes: '#fef3c7', trousers: '#fde68a', cap: '#7f1d1d' },
  { clothes: '#7c3aed', trousers: '#4c1d95' },
  { clothes: '#0d9488', trousers: '#134e4a', load: '#f97316' },
  { clothes: '#e5e7eb', trousers: '#334155' },
  { clothes: '#ca8a04', trousers: '#713f12', cap: '#f5f5f4' },
];

export interface Walker {
  group: Group;
  /** The path along a pavement, walked to and fro. */
  isAcross: boolean;
  /**
   * Signed distance from the middle of the road. The values run from 4.7 to 5.3 on either side,
   * which is on the pavement.
   */
  beside: number;
  speed: number;
  offset: number;
}

/** People on their way home. Each is a single mesh. */
export const buildCrowd = (): Walker[] =>
  CROWD.map(({ load, ...colours }, index) => {
    // The load is taken out beforehand and so never reaches the figure's colours.
    const { group } = buildFigure({ ...colours, skin: ['#7a4a32', '#9a6242', '#6b3f2b'][index % 3] }, [
      ...face(),
      ...(colours.cap ? [] : [ball(INK, 0.35, 0, 1.8, -0.05, 0.85)]),
      ...(load ? [column('#b8bcc8', 0.5, 0.1, 0, 2.06, 0, 1.15, 10), cone(load, 0.42, 0.4, 0, 2.14, 0)] : []),
    ]);
    // Only the merged group is kept, so limbs can't be animated one by one as a whole figure's
    // could.
    return {
      group: merge([group]),
      isAcross: index % 3 === 2,
      beside: (index % 2 ? 1 : -1) * (4.7 + (index % 3) * 0.3),
      speed: 1.1 + (index % 4) * 0.2,
      offset: index * 13,
    };
  });

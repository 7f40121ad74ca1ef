/*
 * Builds simple people from a few shapes. All parts but the feet go through `merge` into one
 * group, and the feet are added afterwards as meshes of their own, so a caller can move them
 * without touching the body.
 */
import type { Group, Mesh, Object3D } from 'three';
import { merge } from './merge.ts';
import { ball, box, column } from './shapes.ts';

interface FigureColours {
  clothes: string;
  skin?: string;
  trousers?: string;
  cap?: string;
}

export interface Figure {
  group: Group;
  feet: [Mesh, Mesh];
}

function arm(clothes: string, skin: string, side: number): Object3D {
  const sleeve = column(clothes, 0.13, 0.62, side * 0.45, 0.78, 0, 0.85, 6);
  sleeve.rotation.z = side * 0.24;
  // The hand is a child of the sleeve and takes on its scale: 0.13 wide and 0.62 * 0.2 = 0.124
  // high, so it looks almost round. It also follows the sleeve's tilt.
  return sleeve.add(ball(skin, 1, 0, -0.55, 0, 0.2));
}

/** A person, about 2 units tall, facing +z. `details` are merged with the body. */
export function buildFigure(
  { clothes, skin = '#6b4226', trousers = '#1f2937', cap }: FigureColours,
  details: readonly Object3D[] = [],
): Figure {
  // They reach up to 0.52 and the body starts at 0.48, so the overlap hides the joint.
  const feet: [Mesh, Mesh] = [box(trousers, 0.24, 0.52, 0.34, -0.17, 0, 0), box(trousers, 0.24, 0.52, 0.34, 0.17, 0, 0)];
  const group = merge([
    column(clothes, 0.42, 0.92, 0, 0.48, 0, 0.72),
    arm(clothes, skin, -1),
    arm(clothes, skin, 1),
    column(skin, 0.12, 0.16, 0, 1.36, 0),
    ball(skin, 0.33, 0, 1.72, 0, 1.08),
    ...(cap ? [column(cap, 0.35, 0.2, 0, 1.86, 0, 0.85)] : []),
    ...details,
  ]);
  return { group: group.add(...feet), feet };
}

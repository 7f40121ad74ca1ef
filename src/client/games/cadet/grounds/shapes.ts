import { BufferAttribute, Group, Mesh, MeshLambertMaterial, type Object3D } from 'three';
import { merge } from '../../story/merge.ts';

/** Parts that are placed and turned together. */
export function group(parts: readonly Object3D[], [x, y, z]: readonly [number, number, number] = [0, 0, 0], turn = 0): Group {
  const result = new Group().add(...parts);
  result.position.set(x, y, z);
  result.rotation.y = turn;
  return result;
}

/** How dark a surface gets where it meets the ground, and up to which height. */
const FOOT_SHADE = 0.3;
const FOOT_HEIGHT = 1.6;

function shadeFoot({ attributes: { position, color } }: Mesh['geometry']): void {
  if (!position || !(color instanceof BufferAttribute)) return;
  for (let i = 0; i < position.count; i++) {
    const light = 1 - FOOT_SHADE * Math.max(0, 1 - position.getY(i) / FOOT_HEIGHT);
    color.setXYZ(i, color.getX(i) * light, color.getY(i) * light, color.getZ(i) * light);
  }
}

/** Merges the parts, and darkens them towards the ground, which keeps most of the sky's light from them. */
export function solid(parts: readonly Object3D[]): Group {
  const model = merge(parts);
  for (const mesh of model.children) {
    if (mesh instanceof Mesh && mesh.material instanceof MeshLambertMaterial) shadeFoot(mesh.geometry);
  }
  return model;
}

/** Like `solid`, for parts of which none glows: a single mesh. */
export const solidMesh = (parts: readonly Object3D[]) => solid(parts).children[0] as Mesh<Mesh['geometry'], MeshLambertMaterial>;

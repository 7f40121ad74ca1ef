/*
 * Floats a small octahedron over each officer and each station, all as instances of one mesh. In
 * every frame, show turns and bobs them, and it recolours them when the list of completed exhibits
 * is replaced. An entry's index in SPOTS is also its instance number.
 */
import { Color, InstancedMesh, Matrix4, MeshBasicMaterial, OctahedronGeometry } from 'three';
import { COMMANDANT, INSTRUCTOR, STATIONS } from '../rules/places.ts';

const SPOTS = [
  { id: 'commandant', ...COMMANDANT, height: 2.9 },
  { id: 'instructor', ...INSTRUCTOR, height: 2.9 },
  ...Object.entries(STATIONS).map(([id, { x, z }]) => ({ id, x, z, height: id === 'ex_signals' ? 4.2 : 3.1 })),
];
const OPEN = new Color('#ffb020');
const DONE = new Color('#5fd07a');

/** Floating markers over everything that the cadet can talk to or inspect. Reviewed exhibits turn green. */
export function buildGuides() {
  const guides = new InstancedMesh(new OctahedronGeometry(0.24), new MeshBasicMaterial({ fog: false, toneMapped: false }), SPOTS.length);
  guides.frustumCulled = false;
  const matrix = new Matrix4();
  let shown: readonly string[] | undefined;
  return {
    guides,
    show(completedExhibits: readonly string[], time: number) {
      for (const [index, { x, z, height }] of SPOTS.entries()) {
        // Adding the index shifts the phase, so that the markers do not bob in step.
        matrix.makeRotationY(time * 1.6).setPosition(x, height + Math.sin(time * 2.4 + index) * 0.12, z);
        guides.setMatrixAt(index, matrix);
      }
      guides.instanceMatrix.needsUpdate = true;
      // Compares the array itself, not its contents, so progress must arrive as a new array to
      // change the colours. The first call always gets past this, because shown is still
      // undefined.
      if (shown === completedExhibits) return;
      shown = completedExhibits;
      for (const [index, { id }] of SPOTS.entries()) guides.setColorAt(index, completedExhibits.includes(id) ? DONE : OPEN);
      if (guides.instanceColor) guides.instanceColor.needsUpdate = true;
    },
  };
}

/*
 * Lists the flags of the grounds and builds their poles and cloths. The poles are fixed objects,
 * while the cloths are instances of a single small grid, each with its own place, size and colour.
 * Calling wave with the running time bends that grid, and every flag moves with it.
 */
import { Color, DoubleSide, InstancedMesh, Matrix4, MeshLambertMaterial, type Object3D, PlaneGeometry, Vector3 } from 'three';
import { box, column } from '../../story/shapes.ts';
import { group } from './shapes.ts';

interface Flag {
  x: number;
  z: number;
  height: number;
  width: number;
  color: string;
}

/** Beside the origin, where a cadet starts. */
const MAIN: Flag = { x: -1.7, z: -2, height: 10, width: 3.4, color: '#ff7a1a' };

const FLAGS: readonly Flag[] = [
  MAIN,
  ...['#2f9e57', '#f4efe2', '#2f7fb8', '#e9b93a'].map((color, index) => ({
    x: -9.4 + index * 3.6,
    z: -8.6,
    height: 4.2,
    width: 1.5,
    color,
  })),
  { x: 7, z: -6.8, height: 5, width: 1.7, color: '#d8341f' },
  { x: 11.2, z: 17.4, height: 5, width: 1.7, color: '#2f7fb8' },
];

const RATIO = 0.6;

const pole = ({ x, z, height }: Flag): Object3D =>
  group([column('#f1ede1', 0.1, height, 0, 0, 0, 0.6, 7), box('#e9b93a', 0.2, 0.2, 0.2, 0, height, 0)], [x, 0, z]);

export const buildFlagpoles = (): Object3D[] => [
  ...FLAGS.map(pole),
  column('#e9e2d0', 1, 0.22, MAIN.x, 0.05, MAIN.z, 0.9),
  column('#d9612a', 0.6, 0.22, MAIN.x, 0.27, MAIN.z, 0.83),
];

/** All flags share one cloth, since they fly in one wind. */
export function buildFlags() {
  // Puts the upper corner at the pole on the origin, so that the cloth runs from x = 0 to 1 and
  // hangs from y = 0 down to -1.
  const cloth = new PlaneGeometry(1, 1, 9, 4).translate(0.5, -0.5, 0);
  const position = cloth.getAttribute('position');
  // Each wave is worked out from this flat copy. Starting from the bent cloth would add up the
  // shifts frame after frame.
  const rest = position.clone();
  const flags = new InstancedMesh(cloth, new MeshLambertMaterial({ flatShading: true, side: DoubleSide }), FLAGS.length);
  flags.castShadow = true;
  flags.frustumCulled = false;
  for (const [index, { x, z, height, width, color }] of FLAGS.entries()) {
    // Turned a little, so that the camera sees the waves.
    const matrix = new Matrix4().makeRotationY(-0.25).scale(new Vector3(width, width * RATIO, width));
    // Set after the scaling, so the position itself is not scaled. The main flag is 3.4 wide and
    // 2.04 high, and its top edge is at 9.9.
    flags.setMatrixAt(index, matrix.setPosition(x, height - 0.1, z));
    flags.setColorAt(index, new Color(color));
  }

  return {
    flags,
    wave(time: number) {
      for (let i = 0; i < position.count; i++) {
        const [x, y] = [rest.getX(i), rest.getY(i)];
        // The factor x keeps the edge at the pole still and lets the free end swing the most, by
        // up to 0.12 of the flag's width.
        const swing = Math.sin(x * 7 - time * 5 + y * 1.5) * 0.12 * x;
        position.setXYZ(i, x * 0.96, y - x * x * 0.14 + swing * 0.2, swing);
      }
      position.needsUpdate = true;
    },
  };
}

/*
 * Scatters 900 tufts and 180 flowers over the lawns as two instanced meshes, which keeps the
 * number of draw calls small. Random spots are drawn from a fixed seed and tested against the
 * track, the sprint zone and a list of bare rectangles. Spots that pass get a tuft with a random
 * turn, size and tint, and every fifth one also gets a flower beside it.
 */
import { Color, InstancedMesh, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { column } from '../../story/shapes.ts';
import { distance } from '../rules/drill.ts';
import { pick, seededRandom } from './random.ts';
import { solidMesh } from './shapes.ts';
import { PITCH, TRACK } from './terrain.ts';

const COUNT = 900;
/** Every so many tufts, a flower. */
const FLOWERS_EVERY = 5;

/**
 * These tints are multiplied with the colours of the shape, so white leaves a tuft as it is.
 */
const TUFT_COLORS = [new Color('#ffffff'), new Color('#e8f0c8'), new Color('#f4e2b0')] as const;
const FLOWER_COLORS = [new Color('#ffd166'), new Color('#fff4dc'), new Color('#ff9f7a')] as const;

/** Left, right, back and front edges of everything that is paved or built on. */
const BARE: readonly (readonly [number, number, number, number])[] = [
  [-11.5, 3.5, -8, 8],
  [-16.5, -11.5, -9.5, 9.5],
  [5.8, 22, -17, -6],
  [0.5, 23, 7, 19.5],
  [-25, -11, -22, -10],
  [PITCH.x - PITCH.width / 2, PITCH.x + PITCH.width / 2, PITCH.z - PITCH.depth / 2, PITCH.z + PITCH.depth / 2],
];

function isGrass(x: number, z: number): boolean {
  const fromTrack = distance({ x, z }, TRACK);
  // A ring around the track's centre, widened by 0.4 on both edges so that no tuft leans over the
  // track.
  const isOnTrack = fromTrack > TRACK.inner - 0.4 && fromTrack < TRACK.outer + 0.4;
  // The sprint zone runs diagonally.
  const isInSprintZone = Math.abs(x + z - 14) < 3.2 && x > 0 && x < 14;
  return !isOnTrack && !isInSprintZone && !BARE.some(([left, right, back, front]) => x > left && x < right && z > back && z < front);
}

const blade = (x: number, z: number, height: number, lean: number): Object3D => {
  const mesh = column('#8fa04c', 0.1, height, x, 0, z, 0, 3);
  mesh.rotation.set(lean * 0.5, 0, lean);
  return mesh;
};

/** Tufts and flowers that break up the lawns. */
export function buildGrass(): InstancedMesh[] {
  // Every draw moves the sequence on, so one more or one fewer call of random changes all the
  // spots after it.
  const random = seededRandom(23);
  const tuft = solidMesh([blade(-0.1, 0, 0.4, 0.35), blade(0.1, 0.05, 0.5, -0.25), blade(0, -0.1, 0.45, 0.05)]);
  const flower = solidMesh([column('#7c9444', 0.04, 0.4, 0, 0, 0, 0.5, 3), column('#ffffff', 0.08, 0.1, 0, 0.38, 0, 1.5, 5)]);
  const tufts = new InstancedMesh(tuft.geometry, tuft.material, COUNT);
  const flowers = new InstancedMesh(flower.geometry, flower.material, COUNT / FLOWERS_EVERY);
  const upright = new Vector3(0, 1, 0);
  const place = (mesh: InstancedMesh, index: number, x: number, z: number, colors: readonly [Color, ...Color[]]) => {
    const turn = new Quaternion().setFromAxisAngle(upright, random() * 6);
    const size = 0.8 + random() * 0.7;
    mesh.setMatrixAt(index, new Matrix4().compose(new Vector3(x, 0, z), turn, new Vector3(size, size, size)));
    mesh.setColorAt(index, pick(colors, random));
  };
  // The count rises only when a spot is accepted, so that every instance gets a matrix. The loop
  // would not end if isGrass refused the whole square from -30 to 30.
  for (let placed = 0; placed < COUNT; ) {
    const [x, z] = [(random() - 0.5) * 60, (random() - 0.5) * 60];
    if (!isGrass(x, z)) continue;
    place(tufts, placed, x, z, TUFT_COLORS);
    // Tufts 0, 5, 10 and so on fill flower slots 0, 1, 2, up to tuft 895 and slot 179. COUNT must
    // stay a multiple of FLOWERS_EVERY.
    if (placed % FLOWERS_EVERY === 0) place(flowers, placed / FLOWERS_EVERY, x + 0.4, z + 0.3, FLOWER_COLORS);
    placed++;
  }
  for (const mesh of [tufts, flowers]) mesh.receiveShadow = true;
  return [tufts, flowers];
}

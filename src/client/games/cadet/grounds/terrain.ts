/*
 * Builds the ground mesh with its hills and worn colours, and the flat markings painted on it:
 * track, parade square, sprint zone, pitch, hurdles lane and forecourts. The markings are thin
 * slabs, rings and discs, merged into one group, and small differences in height decide which of
 * them shows where they overlap. `TRACK` and `PITCH` hold the shared positions, and props.ts
 * places its goals by `PITCH` as well. `buildTerrain` returns the ground and the paint as separate
 * objects.
 */
import { BufferAttribute, CircleGeometry, Color, type Group, Mesh, MeshLambertMaterial, PlaneGeometry, RingGeometry } from 'three';
import { merge } from '../../story/merge.ts';
import { box, matte } from '../../story/shapes.ts';
import { pick, seededRandom } from './random.ts';
import { group } from './shapes.ts';

/** The running track's ring. */
export const TRACK = { x: -6, z: 0, inner: 12, outer: 17 };

/** Where off-duty cadets play football. */
export const PITCH = { x: -8, z: 23.6, width: 17, depth: 8 };

/**
 * 150 over 75 cells gives cells of 2 by 2.
 */
const SIZE = 150;
const CELLS = 75;
/** Half the width of the level ground; hills rise beyond it. */
const LEVEL = 35;

/**
 * `as const` keeps these lists as tuples, which `pick` needs, because it accepts only lists that
 * are known to have a first item.
 */
const GRASS = [new Color('#7d8c42'), new Color('#869246'), new Color('#8d964a'), new Color('#76873f')] as const;
const DRY = [new Color('#a08d4a'), new Color('#988344'), new Color('#a9904f')] as const;
const EARTH = [new Color('#b0784a'), new Color('#a87045'), new Color('#b98253')] as const;

/** Grass that dries out towards worn patches of red earth, one flat colour per triangle. */
function buildGround(): Mesh {
  const random = seededRandom(11);
  const plane = new PlaneGeometry(SIZE, SIZE, CELLS, CELLS).rotateX(-Math.PI / 2);
  const corners = plane.getAttribute('position');
  for (let i = 0; i < corners.count; i++) {
    const [x, z] = [corners.getX(i), corners.getZ(i)];
    // The ground stays level up to 35 on both sides and at the back, but up to 35 / 0.6 = 58.3
    // towards positive z. At x 45, `beyond` is 10, the base height 3.5, and the random factor
    // makes it 1.75 to 5.25.
    const beyond = Math.max(Math.abs(x), -z, z * 0.6) - LEVEL;
    if (beyond > 0) corners.setY(i, Math.min(9, beyond * 0.35) * (0.5 + random()));
  }
  // Splits the shared corners so that each triangle can have its own colour. This has to follow
  // the heights: given random heights after the split, neighbouring triangles would no longer
  // meet.
  const geometry = plane.toNonIndexed();
  const position = geometry.getAttribute('position');
  const colors = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i += 3) {
    const [x, z] = [position.getX(i), position.getZ(i)];
    // The waves make broad patches and the noise frays their edges. A wave value of 0.6 with a
    // draw of 0.5 gives 0.68, dry grass; a draw of 0.95 gives 0.752, bare earth.
    const wear = Math.sin(x * 0.21 + 1.3) * Math.cos(z * 0.17 - x * 0.08) + random() * 0.16;
    const { r, g, b } = pick(wear > 0.74 ? EARTH : wear > 0.5 ? DRY : GRASS, random);
    colors.set([r, g, b, r, g, b, r, g, b], i * 3);
  }
  geometry.setAttribute('color', new BufferAttribute(colors, 3));
  const ground = new Mesh(geometry, new MeshLambertMaterial({ vertexColors: true, flatShading: true }));
  ground.receiveShadow = true;
  return ground;
}

/**
 * Rings and circles are built upright in the x-y plane, so a quarter turn lays them down facing
 * up.
 */
const flat = (mesh: Mesh, x: number, y: number, z: number): Mesh => {
  mesh.rotation.x = -Math.PI / 2;
  mesh.position.set(x, y, z);
  return mesh;
};

const ring = (color: string, inner: number, outer: number, y: number): Mesh =>
  flat(new Mesh(new RingGeometry(inner, outer, 72), matte(color)), TRACK.x, y, TRACK.z);

/**
 * Overlapping slabs need different values of y, or their surfaces would flicker against each
 * other. Joints and lines therefore lie above the default of 0.03.
 */
const slab = (color: string, width: number, depth: number, x: number, z: number, y = 0.03): Mesh => box(color, width, 0.02, depth, x, y, z);

const WHITE = '#e9e2d0';
const CONCRETE = '#a2978a';

/** The parade square's joints and its painted edge. */
function paradeSquare() {
  // Both directions use the offsets -4.5, -1 and 2.5 from the square's centre at x -4, z 0, hence
  // `at - 4.5` for x and `at - 0.5` for z.
  const joints = [-4, -0.5, 3].flatMap((at) => [
    slab('#867c70', 14, 0.07, -4, at - 0.5, 0.05),
    slab('#867c70', 0.07, 14, at - 4.5, 0, 0.05),
  ]);
  const edge = [-1, 1].flatMap((side) => [
    slab(WHITE, 13.4, 0.16, -4, side * 6.6, 0.06),
    slab(WHITE, 0.16, 13.4, -4 + side * 6.6, 0, 0.06),
  ]);
  return [slab(CONCRETE, 14, 14, -4, 0), ...joints, ...edge];
}

/** Arrows that lead through the sprint zone to the finish gate. */
function sprintZone() {
  const arrows = [0, 1, 2, 3, 4].map((step) => {
    // Two stripes turned in opposite directions meet in a tip that points along positive x. The
    // outer group then turns that tip towards positive x and negative z.
    const stripes = [-1, 1].map((side) => group([slab(WHITE, 1.5, 0.3, 0, 0, 0.07)], [0, 0, side * 0.48], side * 0.7));
    // Every arrow keeps x + z = 14, the line between the checkpoints Charlie (0, 14) and Delta
    // (14, 0). Step 2 lies at 7.2, 6.8.
    return group(stripes, [3.2 + step * 2, 0, 10.8 - step * 2], Math.PI / 4);
  });
  return [group([slab('#9c5534', 17, 3.4, 0, 0, 0.05)], [7, 0, 7], Math.PI / 4), ...arrows];
}

function pitch() {
  const { x, z, width, depth } = PITCH;
  // The outer lines lie 0.35 inside the edge of the pitch, and the short ones 2.2 in front of each
  // end.
  const lines = [-1, 1].flatMap((side) => [
    slab(WHITE, width - 0.6, 0.1, x, z + side * (depth / 2 - 0.35), 0.05),
    slab(WHITE, 0.1, depth - 0.6, x + side * (width / 2 - 0.35), z, 0.05),
    slab(WHITE, 0.1, 4, x + side * (width / 2 - 2.2), z, 0.05),
  ]);
  const circle = flat(new Mesh(new RingGeometry(1.4, 1.5, 24), matte(WHITE)), x, 0.075, z);
  return [slab('#b9794a', width, depth, x, z), slab(WHITE, 0.1, depth - 0.6, x, z, 0.05), circle, ...lines];
}

export function buildTerrain(): (Mesh | Group)[] {
  const lanes = [12.15, 13.75, 15.35, 16.85].map((radius) => ring(WHITE, radius - 0.06, radius + 0.06, 0.06));
  const paint = merge([
    ring('#a9583a', TRACK.inner, TRACK.outer, 0.045),
    ...lanes,
    ...paradeSquare(),
    ...sprintZone(),
    ...pitch(),
    // The sand of the hurdles lane.
    slab('#c79a63', 4, 17.6, -14, 0, 0.035),
    // The forecourts of the headquarters and the pavilion.
    slab(CONCRETE, 6, 6, 9.6, -9.4, 0.08),
    slab(CONCRETE, 10.4, 9.6, 7, 12.6, 0.012),
    flat(new Mesh(new CircleGeometry(2.1, 24), matte('#b9ae9e')), -1.7, 0.07, -2),
  ]);
  // Set on the merged meshes, since those are what gets drawn.
  for (const mesh of paint.children) mesh.castShadow = false;
  return [buildGround(), paint];
}

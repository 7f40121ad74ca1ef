/*
 * Marches twelve cadets around a closed round of two straights and two half circles. Bodies, legs
 * and arms are three instanced meshes, and march rewrites their matrices in every frame. One
 * distance, way, places the whole platoon, with each row a fixed stretch behind the one before. A
 * separate clock drives the steps, so legs and arms keep moving while the platoon waits for the
 * player.
 */
import { InstancedMesh, Matrix4, Quaternion, Vector3 } from 'three';
import { ball, box, column } from '../../story/shapes.ts';
import { distance, type Spot } from '../rules/drill.ts';
import { solidMesh } from './shapes.ts';

const ROWS = 4;
const FILES = 3;
const SPACING = 1.25;
/** The round that the platoon marches, with rounded ends. */
const ROUND = { x: -6.8, z: 0, straight: 5.4, radius: 2.5 };
const SPEED = 1.6;
/** Steps a second. */
const CADENCE = 1.7;
/** Within this distance of the player, the platoon marches on the spot. */
const ELBOW_ROOM = 1.5;

const UNIFORM = '#93a262';
const SKIN = '#7a4c2e';

const body = () =>
  solidMesh([
    column(UNIFORM, 0.34, 0.85, 0, 0.62, 0, 0.88, 7),
    column('#f4efe2', 0.36, 0.12, 0, 0.74, 0, 1, 7),
    ball(SKIN, 0.25, 0, 1.7, 0, 1.08),
    column('#b3452a', 0.3, 0.2, 0, 1.84, 0, 0.8),
  ]);
/**
 * Hangs below the origin, so that a rotation swings it from the hip. The lowest point is at -0.68,
 * and march hangs it at 0.68, which puts the boot on the ground.
 */
const leg = () => solidMesh([box('#75834a', 0.22, 0.5, 0.26, 0, -0.55, 0), box('#1d1e1c', 0.23, 0.16, 0.38, 0, -0.68, 0.05)]);
const arm = () => solidMesh([box(UNIFORM, 0.16, 0.5, 0.18, 0, -0.5, 0), box('#f4efe2', 0.15, 0.16, 0.17, 0, -0.64, 0)]);

function instances({ geometry, material }: ReturnType<typeof solidMesh>, count: number): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, count);
  mesh.castShadow = true;
  // The bounds that three works out on the first frame would not follow the march.
  mesh.frustumCulled = false;
  return mesh;
}

/** The place and the heading after `way` units along the round. */
function placeOnRound(way: number): Spot & { heading: number } {
  const { x, z, straight, radius } = ROUND;
  const bend = Math.PI * radius;
  // The remainder of a negative number is negative in JavaScript, and the rear rows start below 0.
  // Adding one length, about 26.5, and taking the remainder again turns -1.25 into about 25.26.
  const along = ((way % (2 * (straight + bend))) + 2 * (straight + bend)) % (2 * (straight + bend));
  // The second half of the round is the first one mirrored through the centre, so one sign and a
  // heading turned by π cover both.
  const isBack = along >= straight + bend;
  const side = isBack ? -1 : 1;
  const part = isBack ? along - straight - bend : along;
  if (part < straight) return { x: x + side * radius, z: z + side * (part - straight / 2), heading: isBack ? Math.PI : 0 };
  // Arc length divided by the radius gives the angle, from 0 up to π at the end of the bend.
  const angle = (part - straight) / radius;
  return {
    x: x + side * Math.cos(angle) * radius,
    z: z + side * (straight / 2 + Math.sin(angle) * radius),
    heading: (isBack ? Math.PI : 0) - angle,
  };
}

/** Cadets who march around the parade square. */
export function buildPlatoon() {
  const count = ROWS * FILES;
  const bodies = instances(body(), count);
  const legs = instances(leg(), count * 2);
  const arms = instances(arm(), count * 2);
  const meshes = [bodies, legs, arms];

  const up = new Vector3(0, 1, 0);
  const sideways = new Vector3(1, 0, 0);
  const one = new Vector3(1, 1, 1);
  const turn = new Quaternion();
  const swing = new Quaternion();
  const matrix = new Matrix4();
  const offset = new Vector3();
  let way = 0;
  let time = 0;

  /** Sets a limb that hangs from `height`, `side` units from the middle, and swings by `angle`. */
  function setLimb(mesh: InstancedMesh, index: number, at: Spot, side: number, height: number, angle: number): void {
    // Relies on march having set turn to this cadet's heading just before. The offset is turned
    // with the body and only then moved to its place.
    offset.set(side, height, 0).applyQuaternion(turn);
    offset.x += at.x;
    offset.z += at.z;
    // Swings the limb around its own sideways axis first and turns it to the heading afterwards.
    // The other order would swing every limb along the same fixed direction.
    mesh.setMatrixAt(index, matrix.compose(offset, swing.setFromAxisAngle(sideways, angle).premultiply(turn), one));
  }

  return {
    meshes,
    march(seconds: number, player: Spot) {
      time += seconds;
      const places = Array.from({ length: count }, (_, index) => {
        const { x, z, heading } = placeOnRound(way - Math.floor(index / FILES) * SPACING);
        // Three files give -0.95, 0 and 0.95. The next line applies this at right angles to the
        // heading, so the ranks wheel through the bends.
        const side = ((index % FILES) - (FILES - 1) / 2) * 0.95;
        return { x: x + Math.cos(heading) * side, z: z - Math.sin(heading) * side, heading };
      });
      // One cadet too close to the player holds up the whole platoon, which keeps the formation
      // intact.
      if (places.every((place) => distance(place, player) > ELBOW_ROOM)) way += seconds * SPEED;
      // Half a sine wave is one step, so this makes CADENCE steps a second.
      const step = Math.sin(time * CADENCE * Math.PI);
      for (const [index, place] of places.entries()) {
        turn.setFromAxisAngle(up, place.heading);
        offset.set(place.x, Math.abs(step) * 0.05, place.z);
        bodies.setMatrixAt(index, matrix.compose(offset, turn, one));
        // Every cadet owns two neighbouring slots in both limb meshes: cadet 5 uses 10 and 11. The
        // minus sign below makes each arm swing against the leg on its side.
        for (const [limb, side] of [-1, 1].entries()) {
          setLimb(legs, index * 2 + limb, place, side * 0.16, 0.68, side * step * 0.55);
          setLimb(arms, index * 2 + limb, place, side * 0.4, 1.42, -side * step * 0.7);
        }
      }
      for (const mesh of meshes) mesh.instanceMatrix.needsUpdate = true;
    },
  };
}

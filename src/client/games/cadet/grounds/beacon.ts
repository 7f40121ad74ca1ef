/*
 * Draws the two aids that lead the player: a glowing marker at the target of the drill and an
 * arrow in front of the cadet. The meshes are built once. After that, show is called with the
 * current visit and the running time, and only moves, turns, scales or hides them. Disc and beam
 * share a group, so they travel and spin together.
 */
import {
  AdditiveBlending,
  CircleGeometry,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  Shape,
  ShapeGeometry,
} from 'three';
import { distance, targetOf } from '../rules/drill.ts';
import { goalOf, type Visit } from '../rules/visit.ts';

const AMBER = '#ffb020';
const BEAM_HEIGHT = 16;

/** A pillar of light that fades towards the top. */
function beam(): Mesh {
  const geometry = new CylinderGeometry(1.1, 1.3, BEAM_HEIGHT, 20, 1, true).translate(0, BEAM_HEIGHT / 2, 0);
  const position = geometry.getAttribute('position');
  // The cylinder has one ring of vertices at height 0 and one at 16. Black adds nothing under
  // additive blending, so the beam fades out between them.
  const colors = Array.from({ length: position.count }, (_, index) =>
    position.getY(index) > 0 ? [0, 0, 0] : [0.045, 0.022, 0.004],
  ).flat();
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  const look = {
    vertexColors: true,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    fog: false,
    toneMapped: false,
  };
  return new Mesh(geometry, new MeshBasicMaterial(look));
}

/** Lies on the ground before the cadet and points to where to go next. */
function pointer(): Mesh {
  const arrow = new Shape();
  arrow.moveTo(0, 0.75).lineTo(0.6, -0.25).lineTo(0, 0.05).lineTo(-0.6, -0.25).closePath();
  // The turn brings the tip from +y to +z, the direction that a rotation of 0 faces. The shift
  // then puts it 2.65 in front of the origin, so turning the mesh swings it around the cadet.
  const geometry = new ShapeGeometry(arrow).rotateX(Math.PI / 2).translate(0, 0, 1.9);
  return new Mesh(geometry, new MeshBasicMaterial({ color: AMBER, side: DoubleSide, fog: false, toneMapped: false }));
}

/** Marks the next checkpoint; during a drill, it can be seen from afar. */
export function buildBeacon() {
  const disc = new Mesh(
    new CircleGeometry(1.5, 18).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ color: AMBER, wireframe: true, fog: false, toneMapped: false }),
  );
  const light = beam();
  const marker = new Group().add(disc, light);
  const arrow = pointer();
  return {
    objects: [marker, arrow],
    show(visit: Visit, time: number) {
      const { cadet, drill } = visit;
      const { x, z } = targetOf(drill);
      marker.position.set(x, 0.12, z);
      marker.rotation.y = time * 0.6;
      light.visible = drill.isRunning;
      light.scale.setScalar(1 + Math.sin(time * 4) * 0.06);

      const goal = goalOf(visit);
      // Hidden without a goal, and also within 3.5 units, where the arrow would reach almost to
      // the goal.
      arrow.visible = goal !== null && distance(cadet, goal) > 3.5;
      arrow.position.set(cadet.x, 0.14, cadet.z);
      if (goal) arrow.rotation.y = Math.atan2(goal.x - cadet.x, goal.z - cadet.z);
    },
  };
}

/*
 * Builds the exhibits that the cadet can inspect, at the places that the rules list in STATIONS. A
 * vehicle and a mast are modelled in full, and two further stations get a tilted board with a
 * picture made of thin boxes. The dish is exported separately from the rest because it turns in
 * every frame, so the caller must add both to the scene.
 */
import { DoubleSide, Mesh, type Object3D, SphereGeometry } from 'three';
import { box, column, matte } from '../../story/shapes.ts';
import { STATIONS } from '../rules/places.ts';
import { group, solidMesh } from './shapes.ts';

const OLIVE = '#66733f';
const DARK = '#232725';

function vehicle(): Object3D {
  const { x, z } = STATIONS.ex_apc;
  const wheels = [-1, 1].flatMap((side) =>
    [-1.25, 0, 1.25].map((at) => {
      // Built around its own middle, so that the quarter turn lays it on its side in place. Its
      // centre is then raised by its radius, 0.46, to let it touch the ground.
      const wheel = column(DARK, 0.46, 0.34, 0, -0.17, 0, 1, 10);
      wheel.rotation.x = Math.PI / 2;
      wheel.position.set(at, 0.46, side * 0.95);
      return wheel;
    }),
  );
  const hull = column(OLIVE, 0.72, 0.85, 0, 0, 0, 0.83, 4);
  hull.rotation.y = Math.PI / 4;
  // The stretch belongs to this outer group because an object scales before it rotates. On the
  // hull itself, it would stretch the diamond before the turn of 45 degrees, and the result would
  // not be a rectangle.
  const sloped = group([hull], [0, 0.55, 0]);
  sloped.scale.set(4.1, 1, 2.05);
  const gun = column(DARK, 0.07, 1.5, 0, 0, 0, 0.86, 6);
  // Lays the barrel along -x, which is the front of the vehicle.
  gun.rotation.z = Math.PI / 2;
  gun.position.set(-1.3, 1.68, 0);
  return group(
    [
      box('#c9bda5', 5, 0.14, 3, 0, 0.02, 0),
      group(
        [
          ...wheels,
          sloped,
          box('#7a8749', 1.2, 0.4, 1.1, -0.2, 1.45, 0),
          gun,
          box(DARK, 0.5, 0.2, 1.1, -1.62, 1.02, 0),
          box('#f0eadb', 0.7, 0.34, 0.05, 0.7, 0.95, 0.9),
          box('#f3c46a', 0.08, 0.16, 0.24, -2, 0.75, 0.55),
        ],
        [0, 0.14, 0],
      ),
    ],
    [x, 0, z],
    0.16,
  );
}

function mast(): Object3D {
  const { x, z } = STATIONS.ex_signals;
  const legs = [0, 1, 2].map((index) => {
    const leg = column('#cfd4d2', 0.07, 2.1, 0, -0.05, 0.36, 0.71, 5);
    leg.rotation.x = -0.32;
    // The leg leans inside its own group, so that turning the group by 0, 120 or 240 degrees turns
    // the lean with it.
    return group([leg], [0, 0, 0], (index / 3) * Math.PI * 2);
  });
  return group(
    [
      box('#c9bda5', 2.4, 0.14, 2.4, 0, 0.02, 0),
      ...legs,
      column('#cfd4d2', 0.09, 2, 0, 0.1, 0, 0.78, 6),
      column('#d8481f', 0.05, 3.4, 0.95, 0.1, -0.8, 0.4, 5),
      box(OLIVE, 0.8, 0.6, 0.5, -0.8, 0.16, 0.6),
      box('#f3c46a', 0.16, 0.1, 0.04, -0.95, 0.55, 0.86),
    ],
    [x, 0, z],
  );
}

/** A board with a picture that tells the story from afar. */
function board({ x, z }: { x: number; z: number }, picture: Object3D[]): Object3D {
  // The picture shares the panel's group and tilts with it. Its pieces lie at rising z, such as
  // 0.06, 0.08 and 0.11, so that the nearer ones cover the others.
  const panel = group([box('#f4ecd9', 2.5, 1.5, 0.1, 0, 0, 0), ...picture], [0, 0.85, 0]);
  panel.rotation.x = -0.3;
  return group(
    [box('#c9bda5', 3, 0.12, 1.5, 0, 0.02, 0), ...[-1, 1].map((side) => box('#5d452b', 0.14, 1.7, 0.14, side * 1.1, 0, -0.2)), panel],
    [x, 0, z],
  );
}

/** Two countries under one shield. */
const REGIONAL = [
  box('#2d7a4f', 2.3, 0.62, 0.04, 0, 0.76, 0.06),
  box('#d9612a', 2.3, 0.62, 0.04, 0, 0.1, 0.06),
  box('#f4ecd9', 0.85, 0.8, 0.05, 0, 0.45, 0.08),
  box('#24453a', 0.6, 0.56, 0.05, 0, 0.57, 0.11),
];

/** A blue helmet beside a green one. */
const JOINT = [
  box('#a9d3e8', 2.3, 1.3, 0.04, 0, 0.1, 0.06),
  box('#2f7fb8', 0.8, 0.44, 0.12, -0.55, 0.55, 0.08),
  box('#2f7fb8', 1, 0.12, 0.14, -0.55, 0.43, 0.08),
  box('#2d7a4f', 0.8, 0.44, 0.12, 0.55, 0.55, 0.08),
  box('#2d7a4f', 1, 0.12, 0.14, 0.55, 0.43, 0.08),
];

export const buildExhibits = (): Object3D[] => [
  vehicle(),
  mast(),
  board(STATIONS.ex_regional_peacekeeping, REGIONAL),
  board(STATIONS.ex_joint_mission, JOINT),
];

/** The dish on the mast. Turn it about the vertical axis. */
export function buildDish(): Mesh {
  const bowl = new Mesh(new SphereGeometry(1, 12, 4, 0, Math.PI * 2, 0, 0.95), matte('#f2eee2'));
  bowl.scale.set(1.1, 0.9, 1.1);
  const horn = column('#d8481f', 0.06, 0.5, 0, -0.1, 0, 1.67, 6);
  // Moves the lowest point of the bowl's shell, its pole at 0.9 after scaling, to the origin, so
  // that the tilt pivots there.
  const tilted = group([group([bowl], [0, -0.9, 0]), horn], [0, 0.25, 0]);
  tilted.rotation.x = Math.PI / 2 + 0.35;
  // Folds the tilt into the mesh, which leaves the mesh's own rotation free for the turn about the
  // vertical axis.
  const dish = solidMesh([tilted]);
  dish.material.side = DoubleSide;
  const { x, z } = STATIONS.ex_signals;
  dish.position.set(x, 2.15, z);
  return dish;
}

/*
 * Builds the commandant and the instructor and turns them towards the player. Each figure is
 * folded into one mesh and paired with its spot from the rules. The mesh's own rotation holds the
 * current heading, which lookAt eases in every frame towards the cadet when near, or back to
 * straight ahead.
 */
import type { Mesh, Object3D } from 'three';
import { buildFigure } from '../../story/figures.ts';
import { box, column } from '../../story/shapes.ts';
import { distance, type Spot } from '../rules/drill.ts';
import { COMMANDANT, INSTRUCTOR } from '../rules/places.ts';
import { group, solidMesh } from './shapes.ts';

/** Within this distance, an officer turns to face the player. */
const NOTICES_WITHIN = 7;

/** Ceremonial dress: a sash, a peaked cap with a red band, and medals. */
function commandant(): Object3D {
  const sash = box('#b3261e', 0.16, 1, 0.9, 0, -0.5, 0);
  // Tilts the sash around its middle. The group then turns the tilted piece as a whole, which a
  // second angle on the same box would not do in that order.
  sash.rotation.x = 0.65;
  return buildFigure({ clothes: '#d3b878', trousers: '#8a7142', skin: '#7a4c2e', cap: '#b3261e' }, [
    column('#4a3b22', 0.36, 0.1, 0, 1.9, 0, 1.22, 12),
    box('#1b1b1b', 0.4, 0.04, 0.2, 0, 1.78, 0.34),
    group([sash], [0, 0.95, 0], Math.PI / 2),
    ...[0, 1, 2].map((index) => box(index % 2 ? '#2f7fb8' : '#f3c46a', 0.07, 0.1, 0.05, -0.2 + index * 0.09, 1.16, 0.36)),
  ]).group;
}

/** A red beret, and a stick under the arm. */
function instructor(): Object3D {
  const stick = column('#a9713a', 0.04, 1.5, 0, -0.75, 0, 1, 5);
  stick.rotation.x = Math.PI / 2;
  return buildFigure({ clothes: '#7e8f4e', trousers: '#4a5233', skin: '#6a4128', cap: '#c4281c' }, [
    group([stick], [0.5, 1.1, 0]),
    box('#c4281c', 0.9, 0.1, 0.12, 0, 1.28, 0.24),
    box('#f4efe2', 0.76, 0.1, 0.7, 0, 0.72, 0),
  ]).group;
}

export function buildOfficers() {
  const officers = [
    { spot: COMMANDANT, mesh: solidMesh([commandant()]) },
    { spot: INSTRUCTOR, mesh: solidMesh([instructor()]) },
  ];
  for (const { spot, mesh } of officers) mesh.position.set(spot.x, 0.1, spot.z);

  const turnTowards = (mesh: Mesh, angle: number, seconds: number) => {
    // Wraps the difference to between -π and π, so that an officer takes the short way round. From
    // 3 to -3 it is about 0.28 rather than -6.
    const difference = Math.atan2(Math.sin(angle - mesh.rotation.y), Math.cos(angle - mesh.rotation.y));
    // The cap at 1 stops a long frame from turning past the target.
    mesh.rotation.y += difference * Math.min(1, seconds * 5);
  };
  return {
    meshes: officers.map(({ mesh }) => mesh),
    lookAt(cadet: Spot, seconds: number) {
      for (const { spot, mesh } of officers) {
        const isNear = distance(spot, cadet) < NOTICES_WITHIN;
        // Heading 0 looks along +z, towards the camera's side.
        turnTowards(mesh, isNear ? Math.atan2(cadet.x - spot.x, cadet.z - spot.z) : 0, seconds);
      }
    },
  };
}

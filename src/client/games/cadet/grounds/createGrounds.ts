/*
 * Puts the whole scene together and drives it frame by frame. Fixed things go through one call of
 * solid, while things that move stay separate objects with their own update function. In each
 * update the game's rules advance first, then the new visit is read and passed to the cadet, the
 * platoon, the officers and the markers, and finally the camera follows.
 */
import { Color, DirectionalLight, Fog, HemisphereLight, PerspectiveCamera, Scene } from 'three';
import type { GameWorld } from '../../stage/stage.ts';
import type { Academy } from '../academy.ts';
import { buildBeacon } from './beacon.ts';
import { buildBuildings } from './buildings.ts';
import { buildCadet } from './cadetFigure.ts';
import { buildDish, buildExhibits } from './exhibits.ts';
import { buildFlagpoles, buildFlags } from './flags.ts';
import { buildGrass } from './grass.ts';
import { buildGuides } from './guides.ts';
import { buildOfficers } from './officers.ts';
import { buildPlants } from './plants.ts';
import { buildPlatoon } from './platoon.ts';
import { buildProps } from './props.ts';
import { solid } from './shapes.ts';
import { buildTerrain } from './terrain.ts';

/**
 * Background and fog share this colour, so that distant things melt into the sky. The fog is
 * complete at 74, well before the camera's far plane at 100.
 */
const MIST = '#c79a82';
/** The camera's height, and its distance behind the cadet. */
const CAMERA = 18;
/** Half the width of the area in which things cast shadows. */
const SHADED = 38;

/** Low sun from the left, so that everything throws a long shadow across the grounds. */
function buildLights() {
  // The light aims at the origin and does not follow the cadet, so shadows cover a fixed area
  // around the middle of the grounds.
  const sun = new DirectionalLight('#ffc184', 4.2);
  sun.position.set(-60, 27, 20);
  sun.castShadow = true;
  sun.shadow.mapSize.set(2048, 2048);
  Object.assign(sun.shadow.camera, { left: -SHADED, right: SHADED, top: SHADED, bottom: -SHADED, near: 5, far: 130 });
  sun.shadow.normalBias = 0.06;
  return [sun, new HemisphereLight('#cfc4e6', '#94704c', 2.1)];
}

export function createGrounds({ visit, advance }: Academy): GameWorld {
  const scene = new Scene();
  scene.background = new Color(MIST);
  scene.fog = new Fog(MIST, 24, 74);
  const camera = new PerspectiveCamera(45, 1, 0.1, 100);
  camera.position.set(0, CAMERA, 20);

  const cadet = buildCadet();
  const { flags, wave } = buildFlags();
  const platoon = buildPlatoon();
  const officers = buildOfficers();
  const beacon = buildBeacon();
  const { guides, show: showGuides } = buildGuides();
  const dish = buildDish();
  scene.add(
    ...buildLights(),
    ...buildTerrain(),
    ...buildGrass(),
    solid([...buildBuildings(), ...buildProps(), ...buildExhibits(), ...buildFlagpoles(), ...buildPlants()]),
    flags,
    ...platoon.meshes,
    ...officers.meshes,
    ...beacon.objects,
    guides,
    dish,
    cadet.figure,
  );

  let time = 0;
  return {
    scene,
    camera,
    update(seconds) {
      // Must come before visit.get(), or everything below would show the state of the previous
      // frame.
      advance(seconds);
      time += seconds;
      const current = visit.get();
      const { cadet: player, progress } = current;
      cadet.show(player, seconds);
      dish.rotation.y = time * 1.5;
      wave(time);
      platoon.march(seconds, player);
      officers.lookAt(player, seconds);
      beacon.show(current, time);
      showGuides(progress.completedExhibits, time);

      // 8 % of the way in each sixtieth of a second.
      const pull = 1 - 0.92 ** (seconds * 60);
      // The exponent makes the speed independent of the frame rate: one frame of 1/30 second
      // covers 15.36 % of the way, exactly as much as two of 1/60. The camera's height stays as it
      // was set.
      camera.position.x += (player.x - camera.position.x) * pull;
      camera.position.z += (player.z + CAMERA - camera.position.z) * pull;
      camera.lookAt(player.x, 1, player.z);
    },
  };
}

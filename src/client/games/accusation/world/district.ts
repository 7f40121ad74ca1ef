/*
 * Builds the scene of the district and moves everything in it on each frame. Input only stores a
 * direction through walk, and update then does the work: it moves the player, lets the camera
 * follow, points the way, and moves traffic, crowd and characters. The order matters, since the
 * later steps read the player's new position, and the cutaway also needs the camera's. The prompt
 * is looked up last and reported only when it changes.
 */
import {
  Box3,
  Color,
  DirectionalLight,
  Fog,
  type Group,
  HemisphereLight,
  type Material,
  Mesh,
  PerspectiveCamera,
  PointLight,
  Ray,
  Scene,
  Vector3,
} from 'three';
import type { Position } from '../../save/checks.ts';
import type { GameWorld } from '../../stage/stage.ts';
import { merge } from '../../story/merge.ts';
import { type MoveVector, STILL } from '../../story/moveVector.ts';
import { cone, glow } from '../../story/shapes.ts';
import { STORY_NPCS } from '../rules/cast.ts';
import { type InteractionPrompt, promptAt } from '../rules/investigation.ts';
import { isWalking, type Spot, walk } from '../rules/walk.ts';
import { buildBuildings, buildSkyline } from './buildings.ts';
import { buildBeacon } from './glows.ts';
import { buildGround } from './ground.ts';
import { buildCharacter, buildCrowd, buildPlayer, type Character, type Walker } from './people.ts';
import { buildStreet } from './street.ts';
import { buildParkedCar, buildTraffic, drive } from './traffic.ts';

export interface District extends GameWorld {
  /** Sets the direction until the next call. */
  walk(vector: MoveVector): void;
  position(): Position;
}

interface DistrictOptions {
  start: Position;
  /** The place that the arrow and the beacon show. */
  getTarget(): Spot | undefined;
  /** Called when the offered action changes. */
  onPrompt(prompt: InteractionPrompt | undefined): void;
}

/**
 * Shared by the background and the fog, so that distant things fade into the sky without an edge.
 */
const DUSK = '#3a2150';
const CAMERA_HEIGHT = 16;
const CAMERA_DISTANCE = 16;
/** A narrow view shows more of the street from a wider angle. */
const FIELD_OF_VIEW = { wide: 45, narrow: 54 };

function buildLights(): (HemisphereLight | DirectionalLight | PointLight)[] {
  const sun = new DirectionalLight('#ffb36b', 3.2);
  // For a directional light only the direction towards its target counts, here the origin, so the
  // light falls from the left and from the camera's side.
  sun.position.set(-26, 24, 20);
  sun.castShadow = true;
  sun.shadow.mapSize.set(1024, 1024);
  sun.shadow.normalBias = 0.06;
  // The shadow camera covers only 5 units each way by default. This widens it to 25, which spreads
  // the 1024 texels over 50 units, about 0.05 each.
  Object.assign(sun.shadow.camera, { left: -25, right: 25, top: 25, bottom: -25, near: 1, far: 90 });
  const lamps = [
    [-10, -6],
    [10, 9.5],
  ].map(([x = 0, z = 0]) => {
    const lamp = new PointLight('#ff9a4d', 26, 13);
    lamp.position.set(x, 3.2, z);
    return lamp;
  });
  return [new HemisphereLight('#a48be0', '#6b3f4f', 2), sun, ...lamps];
}

/** Makes a building see-through while it hides the player. */
function createCutaway(building: Group): (sight: Ray, seconds: number) => void {
  // Without the roof's and the facade's ornaments, which hide nobody.
  const box = new Box3().setFromObject(building).expandByVector(new Vector3(-0.3, -0.8, -1.2));
  const materials: Material[] = [];
  building.traverse((part) => {
    if (part instanceof Mesh) materials.push(part.material);
  });
  // Opacity has no effect on an opaque material, so this is switched on once, and later frames
  // change only the opacity.
  for (const material of materials) material.transparent = true;
  let opacity = 1;
  return (sight, seconds) => {
    // The ray has no end, but it slopes steeply down to the player's chest and meets the ground
    // about one unit further on, so buildings well behind the player stay solid.
    const wanted = sight.intersectsBox(box) ? 0.25 : 1;
    if (Math.abs(wanted - opacity) < 0.01) return;
    // Goes part of the way on each frame. The limit of 1 keeps a frame longer than an eighth of a
    // second from overshooting.
    opacity += (wanted - opacity) * Math.min(1, seconds * 8);
    for (const material of materials) material.opacity = opacity;
  };
}

const PERSONAL_SPACE = 1.3;
const distance = (one: Spot, other: Spot) => Math.hypot(one.x - other.x, one.z - other.z);

/** Characters turn to a player who comes near, and step back from one who comes too near. */
function greet({ npc, group, marker }: Character, player: Spot, time: number, seconds: number): void {
  // The x of the character shifts the phase, so that markers at different x do not bob in step.
  marker.position.y = 2.95 + Math.sin(time * 2.4 + npc.x) * 0.1;
  // Measured from the character's home spot, not from where it stands now, or stepping back would
  // itself undo the reason for it.
  const gap = distance(npc, player);
  // Scales the vector from the player so that the character ends up 1.3 away. At a gap of 0.5 the
  // factor is 0.8 / 0.5 = 1.6, which moves it 0.8. At a gap of 0, the 1 prevents a division by
  // zero.
  const step = gap < PERSONAL_SPACE ? (PERSONAL_SPACE - gap) / (gap || 1) : 0;
  const part = Math.min(1, seconds * 5);
  group.position.x += (npc.x + (npc.x - player.x) * step - group.position.x) * part;
  group.position.z += (npc.z + (npc.z - player.z) * step - group.position.z) * part;
  const near = distance(group.position, player) < 7;
  const angle = near ? Math.atan2(player.x - group.position.x, player.z - group.position.z) : 0;
  // Brings the difference into the range from -π to π, so the character turns the short way: from
  // 3 to -3 it turns by about 0.28 instead of -6.
  const turn = Math.atan2(Math.sin(angle - group.rotation.y), Math.cos(angle - group.rotation.y));
  group.rotation.y += turn * part;
}

/**
 * Beyond the 24 that the player can reach, so walkers turn round outside that area.
 */
const PAVEMENT = 27;

function stroll({ group, isAcross, beside, speed, offset }: Walker, time: number): void {
  // Position in a round trip of 108: the first 54 lead from -27 to 27, the rest back. At 60, for
  // example, the walker is at 81 - 60 = 21 on the way back.
  const way = (time * speed + offset) % (4 * PAVEMENT);
  const along = way < 2 * PAVEMENT ? way - PAVEMENT : 3 * PAVEMENT - way;
  const heading = way < 2 * PAVEMENT ? 1 : -1;
  group.position.set(isAcross ? beside : along, Math.abs(Math.sin(time * speed * 4)) * 0.07, isAcross ? along : beside);
  group.rotation.y = isAcross ? (heading > 0 ? 0 : Math.PI) : (heading * Math.PI) / 2;
}

/** An arrow on the ground that circles the player and points to the objective. */
function buildArrow(): Group {
  // A dark rim keeps it visible on lit ground.
  const tips = [0, 1].map((layer) => {
    const tip = cone(glow(layer ? '#ffb300' : '#1c1521'), 0.62 - layer * 0.16, 1.1 - layer * 0.3, 0, 0, 0);
    // The offset of 1.7 from the group's origin makes the arrow circle the player when the group
    // turns.
    tip.position.set(0, 0.14 + layer * 0.05, 1.7);
    // Lays the cone down with its point towards positive z, the direction that a rotation of 0
    // means for the angles in showWay.
    tip.rotation.x = Math.PI / 2;
    tip.scale.z = 0.08;
    return tip;
  });
  return merge(tips);
}

export function createDistrict({ start, getTarget, onPrompt }: DistrictOptions): District {
  const scene = new Scene();
  scene.background = new Color(DUSK);
  scene.fog = new Fog(DUSK, 26, 68);
  const camera = new PerspectiveCamera(FIELD_OF_VIEW.wide, 1, 0.1, 100);
  camera.position.set(0, CAMERA_HEIGHT, 18);

  const buildings = buildBuildings();
  const cutaways = buildings.map(createCutaway);
  const characters = STORY_NPCS.map(buildCharacter);
  const crowd = buildCrowd();
  const traffic = buildTraffic();
  const { group: player, feet } = buildPlayer();
  const arrow = buildArrow();
  const beacon = buildBeacon('#ffc233');
  scene.add(
    ...buildLights(),
    buildGround(),
    buildSkyline(),
    ...buildStreet(),
    buildParkedCar(),
    ...buildings,
    ...characters.map(({ group }) => group),
    ...crowd.map(({ group }) => group),
    ...traffic.map(({ group }) => group),
    player,
    arrow,
    beacon,
  );
  player.position.set(start[0], 0, start[2]);

  let direction = STILL;
  let prompt: InteractionPrompt | undefined;
  let time = 0;
  const sight = new Ray();
  const chest = new Vector3();

  function movePlayer(seconds: number): void {
    const isMoving = isWalking(direction);
    if (isMoving) {
      // The result has only x and z, so the player's height is left alone.
      Object.assign(player.position, walk(player.position, direction, seconds));
      // The vector's y is movement along z. Turning only while moving keeps the last heading when
      // the player stops.
      player.rotation.y = Math.atan2(direction.x, direction.y);
    }
    const swing = isMoving ? Math.sin(time * 12) * 0.2 : 0;
    feet[0].position.z = swing;
    feet[1].position.z = -swing;
  }

  function moveCamera(seconds: number): void {
    const fov = camera.aspect < 1 ? FIELD_OF_VIEW.narrow : FIELD_OF_VIEW.wide;
    if (fov !== camera.fov) {
      camera.fov = fov;
      camera.updateProjectionMatrix();
    }
    // 8 % of the way on each frame of a 60 Hz screen.
    const part = 1 - 0.92 ** (seconds * 60);
    camera.position.x += (player.position.x - camera.position.x) * part;
    camera.position.z += (player.position.z + CAMERA_DISTANCE - camera.position.z) * part;
    camera.lookAt(player.position.x, 1, player.position.z);
  }

  function showWay(): void {
    const target = getTarget();
    // Within 4 units the arrow disappears and the beacon alone marks the place.
    arrow.visible = target !== undefined && distance(target, player.position) > 4;
    beacon.visible = target !== undefined;
    if (!target) return;
    beacon.position.set(target.x, 0, target.z);
    beacon.scale.x = beacon.scale.z = 1 + Math.sin(time * 4) * 0.1;
    beacon.rotation.y = time;
    arrow.position.set(player.position.x, 0, player.position.z);
    arrow.scale.setScalar(1 + Math.sin(time * 4) * 0.08);
    arrow.rotation.y = Math.atan2(target.x - player.position.x, target.z - player.position.z);
  }

  return {
    scene,
    camera,
    exposure: 1.15,
    walk: (vector) => {
      direction = vector;
    },
    position: () => [player.position.x, 0, player.position.z],
    update(seconds) {
      time += seconds;
      movePlayer(seconds);
      moveCamera(seconds);
      showWay();
      drive(traffic, player.position, seconds);
      for (const walker of crowd) stroll(walker, time);
      for (const character of characters) greet(character, player.position, time, seconds);
      // Aims at the height of 1 that the camera also looks at. The vector is reused, so no new one
      // is made on each frame.
      sight.set(camera.position, chest.copy(player.position).setY(1).sub(camera.position).normalize());
      for (const cutaway of cutaways) cutaway(sight, seconds);
      const offered = promptAt(player.position);
      // Comparing by identity works because promptAt returns the same object for the same action.
      // A start within reach of a prompt is reported on the first update.
      if (offered !== prompt) {
        prompt = offered;
        onPrompt(offered);
      }
    },
  };
}

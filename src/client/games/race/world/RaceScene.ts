/*
 * Draws a run in three dimensions, reading the run and never changing it. The constructor builds
 * all models and adds them once; after that, show() is called per frame and only moves, turns,
 * hides or recounts them. The road is a small set of segments that are moved ahead as the vehicle
 * advances, and pickups, potholes and traffic are instanced copies written anew on each frame.
 * Time adds up in one field, from which flames, bobbing and spinning take their phase.
 */
import {
  AmbientLight,
  Color,
  DirectionalLight,
  Euler,
  FogExp2,
  type Group,
  Matrix4,
  Mesh,
  type Object3D,
  Quaternion,
  Scene,
  Vector3,
} from 'three';
import { HOVER_HEIGHT, LAST_SEGMENT_INDEX, type RaceRun, SEGMENT_LENGTH, type TrafficRecord } from '../rules/run.ts';
import { copyOf } from './copyOf.ts';
import { Crowd } from './crowd.ts';
import { Effects } from './effects.ts';
import { Instances } from './instances.ts';
import { buildCoin, buildFuelCan, buildMagnet, buildPothole, buildRepairPickup } from './pickups.ts';
import { buildSanctuaryGantry } from './roadside.ts';
import { buildRoadSegment, SEGMENT_KINDS } from './segments.ts';
import { BACKGROUND, buildSky, HAZE } from './sky.ts';
import { buildCockpit, buildHoverDanfo, buildHoverKeke, buildPlayerVehicle } from './vehicles.ts';

/** As far as the fog lets the player see. */
const SEGMENTS_IN_VIEW = 7;
/**
 * Offset of the sun from the point it lights, so only the direction and the distance matter.
 */
const SUN = new Vector3(35, 55, -25);
const SHADOWS_AHEAD = 18;

/**
 * Scratch objects, reused so that a frame doesn't allocate new ones for each copy.
 */
const matrix = new Matrix4();
const position = new Vector3();
const rotation = new Quaternion();
const euler = new Euler();
const one = new Vector3(1, 1, 1);

/**
 * Returns the shared matrix, which the next call overwrites. Use it at once, as addCopy does by
 * copying its numbers.
 */
const placed = (x: number, y: number, z: number, turn = 0, roll = 0) =>
  matrix.compose(position.set(x, y, z), rotation.setFromEuler(euler.set(0, turn, roll)), one);

/**
 * Transparent meshes are left out, since the shadow map would treat them as solid.
 */
function castShadows(object: Object3D): void {
  object.traverse((part) => {
    if (part instanceof Mesh) part.castShadow = !part.material.transparent;
  });
}

/** Shows a run. Nothing is added to the scene after it was built. */
export class RaceScene extends Scene {
  readonly #vehicle: Group;
  readonly #cockpit: Group;
  readonly #wheel?: Object3D;
  readonly effects = new Effects();
  readonly #flames: Object3D[] = [];
  readonly #conductorArm?: Object3D;
  readonly #sky = buildSky();
  readonly #sun = new DirectionalLight('#ffedd5', 1.6);
  readonly #segments: Group[];
  readonly #gantry = copyOf('gantry', buildSanctuaryGantry);
  readonly #crowd = new Crowd();
  /**
   * The keys match the type of a pickup. Copies beyond the capacity, such as a 41st coin, are not
   * drawn.
   */
  readonly #pickups = {
    coin: new Instances('coin', buildCoin, 40),
    fuel: new Instances('fuel', buildFuelCan, 10),
    magnet: new Instances('magnet', buildMagnet, 4),
    vulcanizer: new Instances('vulcanizer', buildRepairPickup, 4),
  };
  readonly #potholes = new Instances('pothole', buildPothole, 12);
  readonly #traffic: Record<TrafficRecord['type'], Instances> = {
    hover_danfo: new Instances('danfo', () => buildHoverDanfo('classic_yellow', true, 'NO KILL ME'), 12),
    hover_keke: new Instances('keke', buildHoverKeke, 12),
  };
  #time = 0;
  /** How far the vehicle has turned into a drift, from 0 to 1. */
  #slide = 0;

  constructor({ chassis }: RaceRun, slogan: string) {
    super();
    this.background = new Color(BACKGROUND);
    this.fog = new FogExp2(HAZE, 0.005);

    // The key holds both chassis and slogan because both shape the model. Without one of them,
    // copyOf could return a vehicle built for another choice.
    this.#vehicle = copyOf(`${chassis} ${slogan}`, () => buildPlayerVehicle(chassis, slogan));
    castShadows(this.#vehicle);
    // The order of this walk matters: show() takes each two neighbours in #flames as one thruster.
    this.#vehicle.traverse((part) => {
      if (part.name.startsWith('thruster_flame')) this.#flames.push(part);
      // Draws the inner flame after the transparent parts that keep the default order of 0.
      if (part.parent?.name === 'thruster_flame_inner') part.renderOrder = 1;
    });
    this.#cockpit = copyOf('cockpit', buildCockpit);
    this.#wheel = this.#cockpit.getObjectByName('wheel');
    this.#conductorArm = this.#vehicle.getObjectByName('conductor_arm');

    this.#segments = Array.from({ length: SEGMENT_KINDS }, (_, kind) => {
      const segment = copyOf(`segment ${kind}`, () => buildRoadSegment(kind));
      castShadows(segment);
      for (const part of segment.children) part.receiveShadow = true;
      return segment;
    });
    this.#gantry.position.z = LAST_SEGMENT_INDEX * SEGMENT_LENGTH;

    this.#sun.castShadow = true;
    this.#sun.shadow.mapSize.set(2048, 2048);
    // A box of 68 by 68 that travels with the sun. Changing these bounds after the first render
    // also needs updateProjectionMatrix().
    Object.assign(this.#sun.shadow.camera, { left: -34, right: 34, top: 34, bottom: -34, near: 5, far: 130 });
    this.#sun.shadow.bias = -0.0006;
    this.#sun.shadow.normalBias = 0.04;

    // The target has to be in the scene too, or its world matrix would not follow when #showStreet
    // moves it.
    this.add(new AmbientLight('#fffbeb', 0.9), this.#sun, this.#sun.target, this.#sky, this.effects, this.#vehicle, this.#cockpit);
    this.add(...this.#segments, this.#gantry, this.#crowd, this.#potholes);
    this.add(...Object.values(this.#pickups), ...Object.values(this.#traffic));
  }

  /** `throttle` is from 0 to 1. */
  show(run: RaceRun, seconds: number, throttle: number, isFromInside: boolean): void {
    this.#time += seconds;
    const { physics, stats } = run;
    const z = stats.distanceCovered;

    this.#vehicle.position.set(run.x, run.y, z);
    // Closes a share of the gap per frame, about 13% at 60 frames a second. The cap stops a frame
    // longer than 125 ms from overshooting.
    this.#slide += (Number(physics.isDrifting) - this.#slide) * Math.min(1, 8 * seconds);
    // A positive hopVelocity lifts the nose. The turn grows from 0.36 to 1.56 times the roll as
    // the drift builds up.
    this.#vehicle.rotation.set(-0.02 * physics.hopVelocity, (0.36 + 1.2 * this.#slide) * physics.bodyRoll, -physics.bodyRoll);
    this.#vehicle.visible = !isFromInside;
    this.#cockpit.visible = isFromInside;
    this.#cockpit.position.copy(this.#vehicle.position);
    this.#cockpit.rotation.z = -0.3 * physics.bodyRoll;
    if (this.#wheel) this.#wheel.rotation.z = 5 * physics.bodyRoll;
    for (const [index, flame] of this.#flames.entries()) {
      // The two flames of a thruster flicker as one.
      const flicker = 0.12 * Math.sin(this.#time * 47 + Math.floor(index / 2) * 2);
      // The length is 0.35 at rest and 1.4 with full throttle at top speed, give or take the
      // flicker of 0.12.
      flame.scale.set(1, 1, 0.35 + 0.55 * throttle + (0.5 * physics.speed) / physics.maxSpeed + flicker);
    }
    if (this.#conductorArm) this.#conductorArm.rotation.z = -Math.PI / 3 + 0.3 * Math.sin(this.#time * 6);

    this.#showStreet(z);
    this.#crowd.show(run.pedestrians);
    this.#showPickups(run);
    this.#showTraffic(run);

    const speedRatio = physics.speed / physics.maxSpeed;
    // Streaks start above 60% of top speed: a ratio of 0.8 gives a rush of 0.5.
    this.effects.update(seconds, run.x, z, physics.speed, Math.max(0, (speedRatio - 0.6) / 0.4));
  }

  #showStreet(z: number): void {
    // The index nearest to the point 20 units behind the vehicle, so that the road doesn't end
    // right under it.
    const first = Math.floor((z - 20) / SEGMENT_LENGTH + 0.5);
    for (const segment of this.#segments) segment.visible = false;
    for (let index = first; index < first + SEGMENTS_IN_VIEW; index += 1) {
      // The remainder of a negative number is negative in JavaScript, hence the addition for
      // indexes just before the start. Each kind exists once, so SEGMENT_KINDS must not be below
      // SEGMENTS_IN_VIEW, or one segment would be needed in two places.
      const segment = this.#segments[(index + SEGMENT_KINDS) % SEGMENT_KINDS] as Group;
      segment.visible = true;
      segment.position.z = index * SEGMENT_LENGTH;
    }
    // Shown once the last segment is among those placed above.
    this.#gantry.visible = first + SEGMENTS_IN_VIEW > LAST_SEGMENT_INDEX;
    this.#sky.position.z = z;
    // In whole steps, or the edges of the shadows would crawl.
    const lit = Math.round(z / 2) * 2 + SHADOWS_AHEAD;
    // At z = 36.9 this is 54 and at 37 it is 56. Sun and target move together, which keeps the
    // angle of the light constant.
    this.#sun.target.position.set(0, 0, lit);
    this.#sun.position.set(SUN.x, SUN.y, SUN.z + lit);
  }

  #showPickups(run: RaceRun): void {
    const pickups = Object.values(this.#pickups);
    // Each frame starts from zero copies, so a collected pickup vanishes simply by not being added
    // again.
    for (const instances of pickups) instances.clearCopies();
    const turn = this.#time * 3.2;
    for (const { type, x, z, collected } of run.pickups) {
      // Bobs above the ground, never into it, where the road would hide the ring.
      if (!collected) this.#pickups[type].addCopy(placed(x, 0.06 + 0.06 * Math.sin(this.#time * 3 + z), z, turn + z));
    }
    for (const instances of pickups) instances.commit();

    this.#potholes.clearCopies();
    // The angle comes from the place: potholes differ from each other, yet none spins between
    // frames.
    for (const { x, z } of run.hazards) this.#potholes.addCopy(placed(x, 0, z, x + z));
    this.#potholes.commit();
  }

  #showTraffic({ trafficVehicles }: RaceRun): void {
    const traffic = Object.values(this.#traffic);
    for (const instances of traffic) instances.clearCopies();
    for (const { type, x, z, lane } of trafficVehicles) {
      // Zero once the vehicle is in its lane. With lane 3 and x 1 it is 0.1 radians, turning +z
      // towards the lane.
      const lean = (lane - x) * 0.05;
      // Adding z to the phase keeps neighbours from bobbing in step.
      this.#traffic[type].addCopy(placed(x, HOVER_HEIGHT + 0.07 * Math.sin(this.#time * 4.5 + z * 0.05), z, lean, -lean));
    }
    for (const instances of traffic) instances.commit();
  }
}

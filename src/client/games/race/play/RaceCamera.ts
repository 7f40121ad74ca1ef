import { PerspectiveCamera, Vector3 } from 'three';
import { prefersReducedMotion } from '#/services/lib/index.ts';
import type { RaceRun } from '../rules/run.ts';
import type { CameraMode } from './session.ts';

const FIELD_OF_VIEW = 65;
/** A phone held upright would otherwise show little more than the player's own lane. */
const NARROWEST_VIEW = 44;
const MOST_WIDENING = 10;
/** How far the camera falls behind at top speed, in metres. */
const FALL_BACK = 2.2;
const SHAKE_SECONDS = 0.45;

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The vertical angle that shows at least `NARROWEST_VIEW` sideways. */
function fieldOfView(aspect: number): number {
  const needed = (2 * Math.atan(Math.tan(radians(NARROWEST_VIEW / 2)) / aspect) * 180) / Math.PI;
  return Math.max(FIELD_OF_VIEW, needed);
}

interface Shot {
  at: [x: number, y: number, z: number];
  to: [x: number, y: number, z: number];
}

function shotOf(mode: CameraMode, x: number, y: number, z: number, aspect: number): Shot {
  if (mode === 'cockpit') return { at: [x, y + 1.4, z + 0.4], to: [x, y + 1.2, z + 20] };
  if (mode === 'drone') return { at: [0.2 * x, 15, z - 12], to: [x, 0, z + 10] };
  // Further back on a narrow screen, where the vehicle would hide the road.
  const isNarrow = aspect < 1;
  return { at: [(isNarrow ? 0.7 : 0.45) * x, y + (isNarrow ? 4.6 : 3.4), z - (isNarrow ? 9 : 6.4)], to: [x, y + 1.2, z + 12] };
}

/** Follows the vehicle with a little lag, and widens the view with speed. */
export class RaceCamera extends PerspectiveCamera {
  readonly #target = new Vector3();
  readonly #isCalm = prefersReducedMotion();
  #mode?: CameraMode;
  #x = 0;
  #y = 0;
  #rush = 0;
  #shake = 0;

  constructor() {
    super(FIELD_OF_VIEW, 1, 0.1, 950);
  }

  shake(): void {
    if (!this.#isCalm) this.#shake = SHAKE_SECONDS;
  }

  follow({ x, y, physics, stats }: RaceRun, mode: CameraMode, seconds: number): void {
    const speedRatio = physics.speed / physics.maxSpeed;
    const isCut = mode !== this.#mode;
    const follow = (rate: number) => (isCut ? 1 : 1 - Math.exp(-rate * seconds));
    this.#mode = mode;
    this.#x += (x - this.#x) * (mode === 'cockpit' ? 1 : follow(9));
    this.#y += (y - this.#y) * (mode === 'cockpit' ? 1 : follow(5));
    this.#rush += (speedRatio ** 2 - this.#rush) * follow(2.5);
    this.#shake = Math.max(0, this.#shake - seconds);

    const { at, to } = shotOf(mode, this.#x, this.#y, stats.distanceCovered, this.aspect);
    const jolt = (this.#shake / SHAKE_SECONDS) ** 2 * 0.35;
    const behind = mode === 'chase' ? FALL_BACK * this.#rush : 0;
    this.position.set(at[0] + jolt * Math.sin(this.#shake * 90), at[1] + jolt * Math.cos(this.#shake * 70), at[2] - behind);
    this.lookAt(this.#target.set(...to));
    if (!this.#isCalm) this.rotateZ(-0.09 * physics.bodyRoll);
    this.fov = fieldOfView(this.aspect) + (this.#isCalm ? 0 : MOST_WIDENING * this.#rush);
    this.updateProjectionMatrix();
  }
}

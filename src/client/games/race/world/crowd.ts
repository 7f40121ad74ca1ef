/*
 * Draws the pedestrians as instanced bodies, legs and arms, grouped by kind of person. For each
 * walker, show() first poses the whole body and then hangs the four limbs on it. All matrices are
 * rewritten on each call, between clearing the copies and committing them.
 */
import { Euler, Group, Matrix4, Quaternion, Vector3 } from 'three';
import type { WalkerRecord } from '../rules/run.ts';
import { Instances } from './instances.ts';
import { PEOPLE } from './people.ts';

/**
 * Per kind of person. Walkers beyond it are not drawn.
 */
const MOST_WALKERS = 40;
const TYPES = Object.keys(PEOPLE) as WalkerRecord['type'][];
/**
 * Kept apart from `part`, because it must survive until all four limbs of a walker are placed.
 */
const whole = new Matrix4();
const part = new Matrix4();
const position = new Vector3();
const rotation = new Quaternion();
const euler = new Euler();
const one = new Vector3(1, 1, 1);

const placed = (target: Matrix4, x: number, y: number, z: number, turnX: number, turnY: number, turnZ = 0) =>
  target.compose(position.set(x, y, z), rotation.setFromEuler(euler.set(turnX, turnY, turnZ)), one);

/** Everyone on the pavements, in three draw calls per kind of person. */
export class Crowd extends Group {
  readonly #kinds = new Map(
    TYPES.map((type) => {
      const instancesOf = (name: 'body' | 'leg' | 'arm', each: number) =>
        new Instances(`${type} ${name}`, () => PEOPLE[type][name], MOST_WALKERS * each);
      return [type, { body: instancesOf('body', 1), leg: instancesOf('leg', 2), arm: instancesOf('arm', 2) }];
    }),
  );

  constructor() {
    super();
    for (const { body, leg, arm } of this.#kinds.values()) this.add(body, leg, arm);
  }

  show(walkers: WalkerRecord[]): void {
    for (const kind of this.#kinds.values()) for (const instances of Object.values(kind)) instances.clearCopies();
    for (const { type, x, z, dir, walkCycle } of walkers) {
      const kind = this.#kinds.get(type);
      if (!kind) continue;
      const { hip, shoulder } = PEOPLE[type];
      const stride = Math.sin(walkCycle);
      // The absolute value lifts the body twice per walk cycle, once for each leg.
      placed(whole, x, 0.04 + Math.abs(stride) * 0.05, z, 0, dir > 0 ? 0 : Math.PI);
      kind.body.addCopy(whole);
      for (const side of [1, -1]) {
        // Opposite signs of side swing the legs against each other, and the arm below swings
        // against the leg on its side. premultiply takes the limb from body space to the world.
        kind.leg.addCopy(placed(part, side * hip[0], hip[1], hip[2], side * 0.45 * stride, 0).premultiply(whole));
        kind.arm.addCopy(
          placed(part, side * shoulder[0], shoulder[1], shoulder[2], side * -0.35 * stride, 0, side * 0.14).premultiply(whole),
        );
      }
    }
    for (const kind of this.#kinds.values()) for (const instances of Object.values(kind)) instances.commit();
  }
}

import type { MoveVector } from '../../story/moveVector.ts';

export interface Spot {
  x: number;
  z: number;
}

const SPEED = 7.5;
/** How far from the centre the player can go. */
const LIMIT = 24;
const DEAD_ZONE = 0.05;

export const isWalking = ({ x, y }: MoveVector): boolean => Math.abs(x) > DEAD_ZONE || Math.abs(y) > DEAD_ZONE;

const within = (value: number) => Math.min(LIMIT, Math.max(-LIMIT, value));

/** Where the player is after walking for the given time. */
export const walk = ({ x, z }: Spot, vector: MoveVector, seconds: number): Spot => ({
  x: within(x + vector.x * SPEED * seconds),
  z: within(z + vector.y * SPEED * seconds),
});

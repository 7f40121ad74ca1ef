/** -1 to 1 on both axes. `x` grows to the right and `y` towards the bottom of the screen, so pushing up gives -1. */
export interface MoveVector {
  x: number;
  y: number;
}

export const STILL: MoveVector = { x: 0, y: 0 };

const DIRECTIONS: Record<string, MoveVector> = {
  w: { x: 0, y: -1 },
  arrowup: { x: 0, y: -1 },
  s: { x: 0, y: 1 },
  arrowdown: { x: 0, y: 1 },
  a: { x: -1, y: 0 },
  arrowleft: { x: -1, y: 0 },
  d: { x: 1, y: 0 },
  arrowright: { x: 1, y: 0 },
};

export const isMoveKey = (key: string): boolean => Object.hasOwn(DIRECTIONS, key);

/** Opposite keys cancel each other out, and a diagonal is no faster than a straight line. */
export function vectorOfKeys(held: Iterable<string>): MoveVector {
  const directions = [...held].flatMap((key) => DIRECTIONS[key] ?? []);
  const along = (axis: 'x' | 'y') => Number(directions.some((one) => one[axis] > 0)) - Number(directions.some((one) => one[axis] < 0));
  const x = along('x');
  const y = along('y');
  const length = Math.hypot(x, y) || 1;
  return { x: x / length, y: y / length };
}

/** The joystick's vector for a finger at the given offset from its centre, in pixels. */
export function vectorOfDrag(offsetX: number, offsetY: number, radius: number): MoveVector {
  const length = Math.max(Math.hypot(offsetX, offsetY), radius);
  return { x: offsetX / length, y: offsetY / length };
}

/*
 * Checks that held keys and joystick drags give vectors no longer than 1, including opposite keys
 * and two keys for the same direction.
 */
import { expect, test } from 'vitest';
import { vectorOfDrag, vectorOfKeys } from './moveVector.ts';

test.each([
  [[], 0, 0],
  [['w', 'd'], Math.SQRT1_2, -Math.SQRT1_2],
  [['w'], 0, -1],
  [['a', 'd'], 0, 0],
  [['a', 'arrowleft', 's', 'w'], -1, 0],
])('the held keys %j move by %d, %d', (keys, x, y) => {
  const vector = vectorOfKeys(keys);
  expect([vector.x, vector.y]).toEqual([expect.closeTo(x), expect.closeTo(y)]);
});

// Within the radius the offset is divided by 44, as in 22 / 44 = 0.5; beyond it by its own length,
// here 500.
test.each([
  [22, 0, 0.5, 0],
  [0, -44, 0, -1],
  [300, 400, 0.6, 0.8],
])('a drag of %d, %d pixels on a radius of 44 moves by %d, %d', (offsetX, offsetY, x, y) => {
  expect(vectorOfDrag(offsetX, offsetY, 44)).toEqual({ x, y });
});

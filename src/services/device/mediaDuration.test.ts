import { expect, test } from 'vitest';
import { stampDuration } from './mediaDuration.ts';

const SEGMENT = '1a45dfa39f428681011853806701ffffffffffffff';
const SCALE = '2ad7b1830f4240';
const LENGTH = '44898840b5e00000000000';

test.each([
  ['left out', `${SEGMENT}1549a96687${SCALE}1654ae6b`, `${SEGMENT}1549a96692${LENGTH}${SCALE}1654ae6b`],
  ['0', `${SEGMENT}1549a96692${SCALE}4489880000000000000000`, `${SEGMENT}1549a96692${SCALE}${LENGTH}`],
  ['known', `${SEGMENT}1549a96692${SCALE}44898840c5e00000000000`, undefined],
])('a WebM header whose length is %s', (_, head, stamped = head) => {
  expect(stampDuration(head, 5.6)).toBe(stamped);
});

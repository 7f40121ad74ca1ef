import { expect, test } from 'vitest';
import { stampDuration } from './mediaDuration.ts';

const SEGMENT = '1a45dfa39f428681011853806701ffffffffffffff';
const SCALE = '2ad7b1830f4240';
const LENGTH = '44898840b5e00000000000';

/** The movie's and a track's header with their lengths, and the box that marks a fragmented file. */
const mp4 = (movie: string, track: string, fragments = '6d766578') => {
  const dates = '00000000e756b4b0'.repeat(2);
  return `6d76686401000000${dates}000003e8${movie}000000786d64686401000000${dates}0000bb80${track}${fragments}`;
};

test.each([
  ['left out', `${SEGMENT}1549a96687${SCALE}1654ae6b`, `${SEGMENT}1549a96692${LENGTH}${SCALE}1654ae6b`],
  ['0', `${SEGMENT}1549a96692${SCALE}4489880000000000000000`, `${SEGMENT}1549a96692${SCALE}${LENGTH}`],
  ['known', `${SEGMENT}1549a96692${SCALE}44898840c5e00000000000`, undefined],
  ['that of an MP4’s first slice', mp4('0000000000000000', '0000000000000411'), mp4('00000000000015e0', '0000000000041a00')],
  ['that of a whole MP4', mp4('0000000000000411', '0000000000000411', ''), undefined],
])('a header whose length is %s', (_, head, stamped = head) => {
  expect(stampDuration(head, 5.6)).toBe(stamped);
});

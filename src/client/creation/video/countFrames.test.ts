import { expect, test } from 'vitest';
import { countFrames } from './countFrames.ts';

const uint32 = (value: number) => Buffer.from([value >>> 24, value >>> 16, value >>> 8, value]);

function box(type: string, ...content: (number | string | Buffer)[]): Buffer {
  const body = Buffer.concat(content.map((part) => (typeof part === 'number' ? uint32(part) : Buffer.from(part))));
  return Buffer.concat([uint32(8 + body.length), Buffer.from(type), body]);
}
const track = (id: number, kind: string, version: number) =>
  box('trak', box('tkhd', version << 24, ...Array(2 + 2 * version).fill(0), id), box('mdia', box('hdlr', 0, 0, kind)));
const run = (id: number, samples: number) => box('traf', box('tfhd', 0, id), box('trun', 0, samples));

test.each([
  ['both fragments of the video track', [track(1, 'soun', 1), track(2, 'vide', 1)], 45],
  ['the same with short dates', [track(1, 'soun', 0), track(2, 'vide', 0)], 45],
  ['nothing without a video track', [track(1, 'soun', 1)], 0],
])('counts %s', (_, tracks, frames) => {
  const fragments = [24, 21].flatMap((samples) => [box('moof', run(1, 50), run(2, samples)), box('mdat', 'pictures')]);
  expect(countFrames(new Uint8Array(Buffer.concat([box('moov', ...tracks), ...fragments])).buffer)).toBe(frames);
});

/*
 * Checks the codec read from four sample files and the verdict on each, including a JPEG, which
 * yields no codec and yet passes as common.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { hasCommonCodec, readVideoCodec } from './videoCodec.ts';

test.each([
  ['public/demo/dancer.mp4', 'avc1', true],
  ['src/services/device/testing/hevc.mov', 'hvc1', false],
  ['src/services/device/testing/av1.mp4', 'av01', false],
  ['public/demo/kora.jpg', undefined, true],
])('the codec of %s is %s', async (path, codec, isCommon) => {
  const file = new Blob([readFileSync(path)]);
  expect([await readVideoCodec(file), await hasCommonCodec(file)]).toEqual([codec, isCommon]);
});

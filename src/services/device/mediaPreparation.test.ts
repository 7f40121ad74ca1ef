import { expect, test } from 'vitest';
import { isLargeEnough, isWeakDevice, isWorthTranscoding, transcodeTimeoutMs } from './mediaPreparation.ts';
import { isLargePhoto } from './photoOptimizer.ts';
import { fitBanner } from './profileMedia.ts';

const MIB = 1024 * 1024;

test('videos are transcoded only when the saving is worth it', () => {
  expect([5 * MIB, 5 * MIB + 1].map((bytes) => isLargeEnough(bytes, 480))).toEqual([false, true]);
  const video = { bytes: 20 * MIB, width: 1080, height: 1920, seconds: 180 };
  const small = { ...video, width: 720, height: 400 };
  const cases = [
    [video, 720, true],
    [{ ...video, seconds: 181 }, 720, false],
    [{ ...video, bytes: 10 * MIB }, 720, false],
    [small, 720, false],
    [small, 480, true],
    [{ ...small, bytes: 30 * MIB }, 720, true],
    [{ ...video, seconds: Number.NaN }, 480, false],
  ] as const;
  for (const [measured, target, worth] of cases) expect(isWorthTranscoding(measured, target), JSON.stringify(measured)).toBe(worth);
  expect([70, 5, 300, Number.NaN].map(transcodeTimeoutMs)).toEqual([90_000, 30_000, 240_000, 30_000]);
});

test('a device counts as weak only when it reports little memory or few cores', () => {
  const devices = [
    { deviceMemory: 2, hardwareConcurrency: 8 },
    { hardwareConcurrency: 2 },
    { deviceMemory: 4, hardwareConcurrency: 4 },
    {},
  ];
  expect(devices.map(isWeakDevice)).toEqual([true, true, false, false]);
});

test('only large JPEGs are optimised, and banners are scaled to fit 1200 x 600', () => {
  const type = 'image/JPEG';
  expect([256_000, 255_999, 20 * MIB + 1].map((size) => isLargePhoto({ type, size }))).toEqual([true, false, false]);
  expect(isLargePhoto({ type: 'image/png', size: MIB })).toBe(false);
  const banners = [
    [3000, 1000],
    [1000, 2000],
    [2400, 1800],
    [800, 500],
  ] as const;
  expect(banners.map(([width, height]) => Object.values(fitBanner(width, height)))).toEqual([
    [1200, 400],
    [300, 600],
    [800, 600],
    [800, 500],
  ]);
});

import { expect, test } from 'vitest';
import { gripOf, moveGrip, settle, toggleZoom, UNZOOMED } from './zoom.ts';

const frame = { width: 400, height: 600 };
const FLYER = { frame, picture: { width: 400, height: 566 } };
const PANORAMA = { frame, picture: { width: 400, height: 40 } };

test.each([
  [
    'what is under the fingers stays there',
    FLYER,
    [
      { x: 50, y: 0 },
      { x: 150, y: 0 },
    ],
    [
      { x: 0, y: 0 },
      { x: 200, y: 0 },
    ],
    { zoom: 2, x: -100, y: 0 },
  ],
  [
    'the picture cannot leave its frame',
    FLYER,
    [
      { x: 0, y: 0 },
      { x: 100, y: 0 },
    ],
    [
      { x: 900, y: 900 },
      { x: 1100, y: 900 },
    ],
    { zoom: 2, x: 200, y: 266 },
  ],
  [
    'a low picture stays centred until it fills the frame',
    PANORAMA,
    [
      { x: 0, y: 0 },
      { x: 10, y: 0 },
    ],
    [
      { x: 0, y: 90 },
      { x: 90, y: 90 },
    ],
    { zoom: 3.5, x: 27.5, y: 0 },
  ],
  [
    'pinching in restores it',
    FLYER,
    [
      { x: 0, y: 0 },
      { x: 100, y: 0 },
    ],
    [
      { x: 0, y: 0 },
      { x: 20, y: 0 },
    ],
    UNZOOMED,
  ],
])('%s', (_, stage, from, to, expected) => {
  expect(moveGrip(UNZOOMED, gripOf(from), gripOf(to), stage)).toEqual(expected);
});

test('a double tap zooms in and out again, and a tiny zoom is undone', () => {
  const zoomed = toggleZoom(UNZOOMED, { x: 100, y: 0 }, FLYER);
  expect(zoomed.zoom).toBeGreaterThan(2);
  expect(toggleZoom(UNZOOMED, { x: 0, y: 0 }, { ...PANORAMA, fills: true }).zoom).toBe(15);
  expect(toggleZoom(zoomed, { x: 0, y: 0 }, FLYER)).toEqual(UNZOOMED);
  expect(settle({ zoom: 1.05, x: 3, y: 0 })).toEqual(UNZOOMED);
});

test('an enlarged picture stays in its frame when the phone is turned', () => {
  const turned = { frame: { width: 600, height: 300 }, picture: { width: 212, height: 300 } };
  expect(moveGrip({ zoom: 2, x: 200, y: 266 }, gripOf([]), gripOf([]), turned)).toEqual({ zoom: 2, x: 0, y: 150 });
});

// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { viewerMode } from './viewerMode.ts';

/**
 * A query-free path, so the storage key below is simply the prefix followed by this url.
 */
const CLIP = '/clips/drum.mp4';
/**
 * The key has to equal the one `storedMediaRatio` looks up, or the last test would fall back to
 * the box ratio.
 */
const STORED = `kelumi:media-ratio:${CLIP}`;
const clip = { mediaUrls: [CLIP], mediaType: 'video', isVideo: true, category: 'General' };
// A ratio left behind would count as known for the same clip and override the box in later cases.
beforeEach(() => localStorage.clear());

test.each([
  ['a picture in a video post', { mediaUrls: ['/still.JPG?x=1'] }, 1, 'image'],
  ['a portrait video', { videoWidth: 720, videoHeight: 1280 }, 1, 'portrait'],
  ['a landscape video', { videoWidth: 1280, videoHeight: 720 }, 0.75, 'light'],
  ['a landscape reel', { videoWidth: 1280, videoHeight: 720, isReel: true }, 0.75, 'light'],
  ['the default ratio, so the box decides', { aspectRatio: 0.5625 }, 1, 'light'],
  ['a tall box and nothing else', {}, 0.75, 'portrait'],
  ['a reel of unknown size', { aspectRatio: 0.5625, category: 'reels' }, 1, 'portrait'],
  ["an item's own ratio", { mediaDimensions: [{ aspectRatio: 0.5625 }] }, 1, 'portrait'],
])('%s', (_, post, box, mode) => {
  expect(viewerMode({ ...clip, ...post }, 0, box)).toBe(mode);
});

// The box ratio of 1 alone gives 'light', so 'portrait' here can only come from storage. 0.81 and
// 0.82 lie on either side of the portrait limit, and the reel flag doesn't outweigh a known ratio.
test('uses the ratio measured on this device', () => {
  localStorage.setItem(STORED, '0.81');
  expect(viewerMode(clip, 0, 1)).toBe('portrait');
  localStorage.setItem(STORED, '0.82');
  expect(viewerMode({ ...clip, isReel: true }, 0, 1)).toBe('light');
});

// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { chooseMediaBoxRatio, measureMedia, showsAudio, showsVideo, storedMediaRatio } from './mediaRules.ts';

const CLIP = '/clips/drum.mp4';
beforeEach(() => localStorage.clear());

test.each([
  ["the item's size takes precedence", { mediaDimensions: [{ width: 300, height: 400 }], videoWidth: 9, videoHeight: 9 }, 0.75],
  ["the video's size", { videoWidth: 540, videoHeight: 960, aspectRatio: 1 }, 0.75],
  ['a declared 0.5625 counts as unknown', { aspectRatio: 0.5625 }, 1],
  ["an item's 0.5625 still blocks the post's own ratio", { mediaDimensions: [{ aspectRatio: 0.5625 }], aspectRatio: 0.8 }, 1],
  ['a ratio below the limit', { aspectRatio: 0.8 }, 0.75],
  ['the limit itself', { aspectRatio: 0.82 }, 1],
  ['out of range', { aspectRatio: 0.3 }, 1],
  ['nothing known', {}, 1],
])('the media box: %s', (_, post, box) => {
  expect(chooseMediaBoxRatio({ mediaUrls: [CLIP], ...post }, 0)).toBe(box);
});

test("a video's measured ratio is stored for next time; a picture's applies at once", () => {
  expect(measureMedia(CLIP, true, 300, 1000)).toBeUndefined();
  expect(localStorage.getItem(`kelumi:media-ratio:${CLIP}`)).toBe('0.35');
  expect(chooseMediaBoxRatio({ mediaUrls: [CLIP] }, 0)).toBe(0.75);
  localStorage.setItem(`kelumi:media-ratio:${CLIP}`, '5');
  expect(storedMediaRatio(CLIP)).toBe(0);

  expect(measureMedia('/tall.jpg', false, 300, 1000)).toBe(0.75);
  expect(measureMedia('/tall.jpg', false, 0, 1000)).toBeUndefined();
  measureMedia('data:video/mp4;base64,AAAA', true, 300, 400);
  measureMedia('blob:https://kelumi.test/1', true, 300, 400);
  expect(localStorage.length).toBe(1);
});

test.each([
  ['/a.MOV?x=1', {}, true],
  ['blob:https://kelumi.test/1', { mediaType: 'video' }, true],
  ['blob:https://kelumi.test/1', { mediaType: 'image' }, false],
  ['/media/no-ending', { isVideo: true }, true],
  // A picture in a carousel that starts with a video, with no stock photo host configured.
  ['https://photos.test/a.JPG?w=800', { isVideo: true }, false],
  ['/a.jpg', {}, false],
  ['', {}, false],
])('%s in %o is a video: %s', (url, post, expected) => {
  expect(showsVideo({ isVideo: false, ...post }, url)).toBe(expected);
});

test.each([
  ['/voice.WAV', {}, true],
  ['/audio/7', {}, true],
  ['blob:https://kelumi.test/1', { mediaType: 'audio' }, true],
  ['/0-claudio.jpg', {}, false],
])('%s in %o is audio: %s', (url, post, expected) => {
  expect(showsAudio(post, url)).toBe(expected);
});

/*
 * Checks that codec parameters are ignored, that an unknown type falls back to the kind, and that
 * an extension in capitals is not doubled.
 */
import { expect, test } from 'vitest';
import { fileNameFor } from './mediaFiles.ts';

test.each([
  ['media-1', 'image/jpeg', 'image', 'media-1.jpg'],
  ['media-1', 'video/webm;codecs=vp8,opus', 'video', 'media-1.webm'],
  ['media-1', 'application/octet-stream', 'video', 'media-1.mp4'],
  ['Attached: roof.PNG', 'image/png', 'image', 'Attached: roof.PNG'],
])('"%s" of type %s is saved with a matching extension', (stem, mimeType, kind, expected) => {
  expect(fileNameFor(stem, mimeType, kind)).toBe(expected);
});

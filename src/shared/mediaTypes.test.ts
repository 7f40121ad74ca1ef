import { expect, test } from 'vitest';
import { AUDIO_NAME, IMAGE_NAME, VIDEO_NAME } from './mediaNames.ts';
import { EXTENSIONS_BY_TYPE, extensionOfType, typeOfName } from './mediaTypes.ts';

test.each([
  ['CLIP.AVI', 'video/x-msvideo', 'avi'],
  ['roof.heif', 'image/heic', 'heic'],
  ['note.m4a', 'audio/mp4', 'm4a'],
  ['mp4.txt', undefined, undefined],
])('%s has the type %s', (name, type, extension) => {
  expect(typeOfName(name)).toBe(type);
  expect(extensionOfType(`${type};codecs=any`)).toBe(extension);
});

test('file names show the kind of every type', () => {
  const isMedia = (extension: string) => [VIDEO_NAME, IMAGE_NAME, AUDIO_NAME].some((pattern) => pattern.test(`a.${extension}`));
  expect(EXTENSIONS_BY_TYPE.flatMap(([, extensions]) => extensions).filter((extension) => !isMedia(extension))).toEqual([]);
});

import { expect, test } from 'vitest';
import { toUploadFile } from './uploadFile.ts';

test.each([
  [{ name: 'CLIP.MOV' }, '', 'CLIP.mov', 'video/quicktime'],
  [{ name: 'clip.bin', mimeType: 'Video/MP4' }, 'application/octet-stream', 'clip.bin', 'video/mp4'],
  [{ name: 'kelumi-media', url: 'https://localhost/files/7.webm?v=1' }, '', 'fallback.webm', 'video/webm'],
  [{ name: '' }, 'image/jpeg', 'fallback.jpg', 'image/jpeg'],
  [{ name: `${'a'.repeat(90)}.mp4` }, 'video/mp4', `${'a'.repeat(64)}.mp4`, 'video/mp4'],
])('%j of type "%s" is uploaded as %s', (origin, ownType, name, type) => {
  const file = toUploadFile(new Blob(['x'], { type: ownType }), { url: 'blob:1', fallbackName: 'fallback', ...origin });
  expect([file.name, file.type]).toEqual([name, type]);
});

import { afterEach, expect, test, vi } from 'vitest';
import { optimizePhotoForUpload } from './photoOptimizer.ts';

afterEach(() => vi.unstubAllGlobals());

/** A browser whose canvas encodes only these types. For any other, it returns a PNG, as the standard demands. */
function stubCanvas(...types: string[]): void {
  const toBlob = (resolve: (picture: Blob) => void, type: string) =>
    resolve(types.includes(type) ? new Blob(['small'], { type }) : new Blob(['x'.repeat(400_000)], { type: 'image/png' }));
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => ({ drawImage() {} }), toBlob }) });
  vi.stubGlobal('createImageBitmap', async () => ({ width: 4000, height: 3000, close() {} }));
}

test.each([
  ['WebP', ['image/webp', 'image/jpeg'], 'beach.webp', 'image/webp'],
  ['JPEG where the browser cannot encode WebP', ['image/jpeg'], 'beach.jpg', 'image/jpeg'],
])('a large photo is uploaded as a smaller %s', async (_, types, name, type) => {
  stubCanvas(...types);
  const photo = new File(['x'.repeat(300_000)], 'beach.jpeg', { type: 'image/jpeg' });
  expect(await optimizePhotoForUpload(photo)).toMatchObject({ name, type, size: 5 });
});

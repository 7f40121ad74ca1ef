import { encodePicture } from './encodePicture.ts';
import { isClearlySmaller } from './mediaPreparation.ts';

const MIN_BYTES = 250 * 1024;
const MAX_BYTES = 20 * 1024 * 1024;
const MAX_PIXELS = 24_000_000;
const MAX_SIDE = 1920;

/** Only camera-sized JPEGs: other formats are usually small, or would lose transparency or animation. */
export const isLargePhoto = ({ type, size }: Pick<File, 'type' | 'size'>): boolean =>
  type.toLowerCase() === 'image/jpeg' && size >= MIN_BYTES && size <= MAX_BYTES;

async function shrink(photo: ImageBitmap): Promise<Blob | null> {
  const scale = Math.min(1, MAX_SIDE / Math.max(photo.width, photo.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(photo.width * scale));
  canvas.height = Math.max(1, Math.round(photo.height * scale));
  const context = canvas.getContext('2d', { alpha: false });
  if (!context) return null;
  context.drawImage(photo, 0, 0, canvas.width, canvas.height);
  return encodePicture(canvas, { quality: 0.82 });
}

/** A smaller copy of a large photo, or null when the file should be uploaded unchanged. Never rejects. */
export async function optimizePhotoForUpload(file: File): Promise<File | null> {
  if (typeof createImageBitmap === 'undefined' || !isLargePhoto(file)) return null;
  let photo: ImageBitmap | undefined;
  try {
    photo = await createImageBitmap(file);
    if (photo.width * photo.height > MAX_PIXELS) return null;
    const smaller = await shrink(photo);
    if (!smaller || !isClearlySmaller(smaller.size, file.size)) return null;
    const name = file.name.replace(/\.[^.]*$/, '') || 'kelumi-photo';
    const extension = smaller.type === 'image/webp' ? 'webp' : 'jpg';
    return new File([smaller], `${name}.${extension}`, { type: smaller.type, lastModified: file.lastModified || Date.now() });
  } catch (error) {
    console.warn('[KELUMI] Image optimization unavailable; uploading original.', error);
    return null;
  } finally {
    photo?.close();
  }
}

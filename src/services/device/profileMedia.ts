import { createStore, del, get } from 'idb-keyval';

const mediaFiles = createStore('kelumi_profile_media_db', 'media_files');

/** The URL of a profile media file stored in this browser, or null. If it is an object URL, the caller must revoke it. */
export async function readProfileMedia(key: string): Promise<string | null> {
  try {
    const stored = await get<unknown>(key, mediaFiles);
    if (stored instanceof Blob) return URL.createObjectURL(stored);
    return typeof stored === 'string' ? stored : null;
  } catch {
    return null;
  }
}

/** Never rejects: a failed deletion is ignored. */
export async function deleteProfileMedia(key: string): Promise<void> {
  try {
    await del(key, mediaFiles);
  } catch {}
}

const BANNER = { width: 1200, height: 600 };

/** Scales a size down to fit the banner, keeping its aspect ratio. */
export function fitBanner(width: number, height: number): { width: number; height: number } {
  const size =
    width > BANNER.width ? { width: BANNER.width, height: Math.max(1, Math.round((height * BANNER.width) / width)) } : { width, height };
  if (size.height <= BANNER.height) return size;
  return { width: Math.max(1, Math.round((size.width * BANNER.height) / size.height)), height: BANNER.height };
}

const AVATAR_SIDE = 400;

/** Scales a size down to fit the avatar, keeping its aspect ratio. */
export function fitAvatar(width: number, height: number): { width: number; height: number } {
  const scale = Math.min(1, AVATAR_SIDE / Math.max(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}

export function readAsDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => (reader.result ? resolve(String(reader.result)) : reject(new Error('Could not read file')));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

/** Encodes an image as a JPEG of the size that `resize` returns. Null if the browser cannot decode it. */
export async function toJpeg(file: Blob, resize: typeof fitBanner, quality: number): Promise<Blob | null> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    const canvas = Object.assign(document.createElement('canvas'), resize(image.naturalWidth, image.naturalHeight));
    const context = canvas.getContext('2d');
    if (!context) return null;
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    return await new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
  } catch {
    return null;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

const DATABASE = 'kelumi_profile_media_db';
const STORE = 'media_files';

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    if (typeof indexedDB === 'undefined') throw new Error('IndexedDB not available');
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => {
      if (!request.result.objectStoreNames.contains(STORE)) request.result.createObjectStore(STORE);
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

async function inStore<Result>(mode: IDBTransactionMode, operation: (store: IDBObjectStore) => IDBRequest<Result>): Promise<Result> {
  const database = await openDatabase();
  try {
    return await new Promise((resolve, reject) => {
      const request = operation(database.transaction(STORE, mode).objectStore(STORE));
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  } finally {
    database.close();
  }
}

/** The URL of a profile media file stored in this browser, or null. If it is an object URL, the caller must revoke it. */
export async function readProfileMedia(key: string): Promise<string | null> {
  const stored = await inStore<unknown>('readonly', (store) => store.get(key)).catch(() => null);
  if (stored instanceof Blob) return URL.createObjectURL(stored);
  return typeof stored === 'string' ? stored : null;
}

/** Never rejects: a failed deletion is ignored. */
export async function deleteProfileMedia(key: string): Promise<void> {
  await inStore('readwrite', (store) => store.delete(key)).catch(() => undefined);
}

const BANNER = { width: 1200, height: 600 };

/** Scales a size down to fit the banner, keeping its aspect ratio. */
export function fitBanner(width: number, height: number): { width: number; height: number } {
  const size =
    width > BANNER.width ? { width: BANNER.width, height: Math.max(1, Math.round((height * BANNER.width) / width)) } : { width, height };
  if (size.height <= BANNER.height) return size;
  return { width: Math.max(1, Math.round((size.width * BANNER.height) / size.height)), height: BANNER.height };
}

function readAsDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => (reader.result ? resolve(String(reader.result)) : reject(new Error('Could not read file')));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

/** Encodes an image as a banner-sized JPEG data URL. A file that the browser cannot decode is returned uncompressed. */
export async function compressImageToDataUrl(file: Blob): Promise<string> {
  const original = await readAsDataUrl(file);
  const image = new Image();
  image.src = original;
  try {
    await image.decode();
  } catch {
    return original;
  }
  try {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, fitBanner(image.naturalWidth, image.naturalHeight));
    const context = canvas.getContext('2d');
    if (!context) return original;
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/jpeg', 0.82);
  } catch (error) {
    console.warn('Canvas compression failed, falling back to raw DataURL:', error);
    return original;
  }
}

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

async function inStore<Result>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest<Result>): Promise<Result> {
  const database = await openDatabase();
  try {
    return await new Promise((resolve, reject) => {
      const request = ask(database.transaction(STORE, mode).objectStore(STORE));
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  } finally {
    database.close();
  }
}

/** The address of a medium that this browser keeps for the profile, or null. The caller releases an object address. */
export async function readProfileMedia(key: string): Promise<string | null> {
  const stored = await inStore<unknown>('readonly', (store) => store.get(key)).catch(() => null);
  if (stored instanceof Blob) return URL.createObjectURL(stored);
  return typeof stored === 'string' ? stored : null;
}

/** Never fails: what cannot be deleted is not in the way. */
export async function deleteProfileMedia(key: string): Promise<void> {
  await inStore('readwrite', (store) => store.delete(key)).catch(() => undefined);
}

const BANNER = { width: 1200, height: 600 };

/** Fits a picture into the banner, first by its width. */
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

/** A picked picture as a JPEG for the profile's banner. What the browser cannot decode stays as it is. */
export async function compressImageToDataUrl(file: Blob): Promise<string> {
  const original = await readAsDataUrl(file);
  const picture = new Image();
  picture.src = original;
  try {
    await picture.decode();
  } catch {
    return original;
  }
  try {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, fitBanner(picture.naturalWidth, picture.naturalHeight));
    const context = canvas.getContext('2d');
    if (!context) return original;
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/jpeg', 0.82);
  } catch (error) {
    console.warn('Canvas compression failed, falling back to raw DataURL:', error);
    return original;
  }
}

// Links to message media open without sign-in for an hour, so the file is saved or shared, never its link.
import { encodePicture } from '#/services/device/encodePicture.ts';
import { readAsDataUrl } from '#/services/device/profileMedia.ts';
import { copyText, downloadFile, notify, readFile } from '#/services/lib/index.ts';
import { extensionOfType } from '#/shared/mediaTypes.ts';

/** True for a URL that must not outlive the screen: a signed link to a message's media, or an object URL. */
export const isPrivateUrl = (url: string): boolean => url.startsWith('blob:') || /\/api\/.*messages\//.test(url);

/** Adds the extension of the file's real type. `kind` decides when the type is unknown. */
export function fileNameFor(stem: string, mimeType: string, kind: string): string {
  const extension = extensionOfType(mimeType) ?? { video: 'mp4', audio: 'm4a' }[kind] ?? 'jpg';
  return stem.toLowerCase().endsWith(`.${extension}`) ? stem : `${stem}.${extension}`;
}

export interface MediaSource {
  url: string;
  /** "image", "video" or "audio". */
  kind: string;
  /** The file name without its extension. */
  stem: string;
}

async function readNamedFile({ url, kind, stem }: MediaSource): Promise<File> {
  const blob = await readFile(url);
  return new File([blob], fileNameFor(stem, blob.type, kind), { type: blob.type });
}

export async function downloadMedia(source: MediaSource, notice: () => void): Promise<void> {
  try {
    const file = await readNamedFile(source);
    downloadFile(file, file.name);
    notice();
  } catch {
    notify('Could not download this file. Please try again.', 'error');
  }
}

/** Copies a public link. Private media goes to the system's share sheet as a file, or is downloaded where there is none. */
export async function shareMedia(source: MediaSource, copiedNotice: () => void): Promise<void> {
  try {
    if (!isPrivateUrl(source.url) && !source.url.startsWith('data:')) {
      await copyText(new URL(source.url, window.location.origin).href);
      return copiedNotice();
    }
    const file = await readNamedFile(source);
    if (navigator.canShare?.({ files: [file] })) return await navigator.share({ files: [file] });
    downloadFile(file, file.name);
    notify('Chat media is private, so the file was saved for you to share.', 'info');
  } catch (error) {
    const wasDismissed = error instanceof DOMException && error.name === 'AbortError';
    if (!wasDismissed) notify('Could not share this file. Please try again.', 'error');
  }
}

/** Files of these types and up to this size are stored unchanged, so that a GIF keeps moving. */
const KEPT_TYPES = ['image/gif', 'image/webp', 'image/png', 'image/jpeg'];
const KEPT_BYTES = 100 * 1024;

/** A data URL that is small enough for local storage. Rejects for a file that is not a picture. */
export async function shrinkPicture(file: Blob, maxSide: number, { opaque = false } = {}): Promise<string> {
  const picture = await createImageBitmap(file);
  try {
    if (file.size <= KEPT_BYTES && KEPT_TYPES.includes(file.type)) return await readAsDataUrl(file);
    const scale = Math.min(1, maxSide / Math.max(picture.width, picture.height));
    const canvas = document.createElement('canvas');
    canvas.width = Math.max(1, Math.round(picture.width * scale));
    canvas.height = Math.max(1, Math.round(picture.height * scale));
    canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
    const shrunk = await encodePicture(canvas, { quality: 0.72, transparent: !opaque && file.type !== 'image/jpeg' });
    if (!shrunk) throw new Error('The picture could not be encoded.');
    return await readAsDataUrl(shrunk);
  } finally {
    picture.close();
  }
}

import { isVideoName } from '../../mediaQuality.ts';
import { HttpError } from '../../router.ts';

/** Bounded, since feeds carry the ids of ranked posts in the address of the next request, and media keys hold them too. */
export const POST_ID = /^(?:post|reel|status)_[\w-]{1,100}$/;

const IMAGE_NAME = /\.(?:jpe?g|png|webp|gif|hei[cf])$/i;

const EXTENSION_BY_TYPE = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['video/webm', 'webm'],
  ['video/quicktime', 'mov'],
]);

export interface NamedFile {
  name: string;
  type: string;
}

export function sanitizeFileName(name: string): string {
  const safe = name
    .toLowerCase()
    .replace(/[^a-z0-9._-]+/g, '-')
    // The look behind keeps a long run of "-" from being tried once for each of them.
    .replace(/^-+|(?<!-)-+$/g, '');
  return safe.slice(-80) || 'media';
}

export function extensionFor({ name, type }: NamedFile): string {
  const ending = /\.([a-z0-9]{1,8})$/i.exec(name)?.[1];
  return ending?.toLowerCase() ?? EXTENSION_BY_TYPE.get(type) ?? (type.startsWith('video/') ? 'mp4' : 'bin');
}

/** What a file may pass for: by a wrong name or type it can be both. */
export const kindsOf = ({ name, type }: NamedFile) => ({
  isVideo: type.startsWith('video/') || (type === 'application/octet-stream' && isVideoName(name)),
  isImage: type.startsWith('image/') || IMAGE_NAME.test(name),
});

export function invalidIdentity(message = 'Invalid upload identity.'): HttpError {
  return new HttpError(400, 'INVALID_UPLOAD_ID', message);
}

/** The key of one item of a post. `original` is the name that the sender gave, `file` what its extension is taken from. */
export function mediaKey(userId: string, postId: string, index: number, original: string, file: NamedFile): string {
  // A name without a usable letter becomes "media", also before the "-480" of a video's smaller copy.
  const base = sanitizeFileName(original.replace(/^[^a-z0-9._]*(?=-480\.)/i, 'media'))
    .replace(/\.[^.]+$/, '')
    // Keys with two dots in a row are never served. The dot before "-480" changes as it does in the video that the copy belongs to.
    .replace(/\.(?=\.|$|-480$)/g, '_');
  return `users/${userId}/${postId}/${index}-${base || 'media'}.${extensionFor(file)}`;
}

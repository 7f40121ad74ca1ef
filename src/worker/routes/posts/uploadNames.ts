import { VIDEO_NAME } from '../../../shared/mediaNames.ts';
import { HttpError } from '../../router.ts';

/** The length is limited because post ids end up in feed cursors, which are part of URLs, and in media keys. */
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
    // The lookbehind avoids quadratic backtracking on a long run of "-".
    .replace(/^-+|(?<!-)-+$/g, '');
  return safe.slice(-80) || 'media';
}

export function extensionFor({ name, type }: NamedFile): string {
  const extension = /\.([a-z0-9]{1,8})$/i.exec(name)?.[1];
  return extension?.toLowerCase() ?? EXTENSION_BY_TYPE.get(type) ?? (type.startsWith('video/') ? 'mp4' : 'bin');
}

/** Both can be true when a file's name and type disagree. */
export const kindsOf = ({ name, type }: NamedFile) => ({
  isVideo: type.startsWith('video/') || (/^application\/(?:octet-stream|mxf)$/.test(type) && VIDEO_NAME.test(name)),
  isImage: type.startsWith('image/') || IMAGE_NAME.test(name),
});

export function invalidIdentity(message = 'Invalid upload identity.'): HttpError {
  return new HttpError(400, 'INVALID_UPLOAD_ID', message);
}

/** The storage key of a post's media file. The base name comes from `original`, the extension from `file`. */
export function mediaKey(userId: string, postId: string, index: number, original: string, file: NamedFile): string {
  // A name without usable characters becomes "media", also before the "-480" of a video's 480p rendition.
  const base = sanitizeFileName(original.replace(/^[^a-z0-9._]*(?=-480\.)/i, 'media'))
    .replace(/\.[^.]+$/, '')
    // Keys containing ".." are never served. A dot before "-480" is replaced too, so that a rendition's key matches its video's.
    .replace(/\.(?=\.|$|-480$)/g, '_');
  return `users/${userId}/${postId}/${index}-${base || 'media'}.${extensionFor(file)}`;
}

import { MAX_AVATAR_URL_LENGTH } from '../server/data/avatar.ts';
import { currentMediaUrl } from './media/ownMediaUrl.ts';

export const INLINE_PICTURE = /^data:(image\/(?:jpeg|png|webp|gif|avif));base64,/i;

/** 32-bit FNV-1a over a sample of at most about 500 characters, mixed with the length. */
function fingerprint(text: string): string {
  const step = Math.max(1, Math.floor(text.length / 256));
  let hash = 2166136261;
  for (let index = 0; index < text.length; index += step) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  return ((hash ^ text.length) >>> 0).toString(36);
}

/** A cache-busting version for an inline image, from the image or from `avatarSql`'s placeholder. Undefined for ordinary URLs. */
function pictureVersion(picture: string): string | undefined {
  if (INLINE_PICTURE.test(picture)) return `${picture.length.toString(36)}-${fingerprint(picture)}`;
  return /^inline:(\d+-\d+)$/.exec(picture)?.[1];
}

/** The avatar URL for lists. An inline image is replaced by a short URL that changes when the image does. */
export function getFeedAvatarUrl(avatar: unknown, userId: unknown, origin: string, fallback = ''): string {
  const picture = typeof avatar === 'string' ? avatar.trim() : '';
  const version = pictureVersion(picture);
  if (!version) return (picture.length <= MAX_AVATAR_URL_LENGTH && currentMediaUrl(picture, origin)) || fallback;
  const id = typeof userId === 'string' ? userId.trim() : '';
  if (!/^[\w-]{1,128}$/.test(id)) return fallback;
  return `${origin}/api/avatars/${id}?v=${version}`;
}

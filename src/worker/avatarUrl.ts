import { LONGEST_AVATAR_URL } from '../server/data/avatar.ts';

const INLINE_PICTURE = /^data:image\/(?:jpeg|png|webp|gif|avif);base64,/i;

/** 32-bit FNV-1a over at most some 500 characters of the picture and its length. */
function fingerprint(text: string): string {
  const step = Math.max(1, Math.floor(text.length / 256));
  let hash = 2166136261;
  for (let index = 0; index < text.length; index += step) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  return ((hash ^ text.length) >>> 0).toString(36);
}

/** Tells the state of an inline picture, from the picture itself or from what `avatarSql` says of it. */
function pictureVersion(picture: string): string | undefined {
  if (INLINE_PICTURE.test(picture)) return `${picture.length.toString(36)}-${fingerprint(picture)}`;
  return /^inline:(\d+-\d+)$/.exec(picture)?.[1];
}

/** The avatar as lists carry it: a picture stored in the user's row becomes a short address that changes with it. */
export function getFeedAvatarUrl(avatar: unknown, userId: unknown, origin: string, fallback = ''): string {
  const picture = typeof avatar === 'string' ? avatar.trim() : '';
  const version = pictureVersion(picture);
  if (!version) return picture.length > LONGEST_AVATAR_URL ? fallback : picture || fallback;
  const id = typeof userId === 'string' ? userId.trim() : '';
  if (!/^[\w-]{1,128}$/.test(id)) return fallback;
  return `${origin}/api/avatars/${id}?v=${version}`;
}

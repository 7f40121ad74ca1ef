import { base64ToBytes } from '../../server/crypto.ts';
import { INLINE_PICTURE } from '../avatarUrl.ts';
import { defineRoutes, HttpError } from '../router.ts';

/** Returns null for invalid base64. */
function decodePicture(text: string): Uint8Array<ArrayBuffer> | null {
  try {
    return base64ToBytes(text);
  } catch {
    return null;
  }
}

const NOT_FOUND = 'Avatar not found.';

/** Serves inline avatars, so that lists can send a short URL instead of the image. */
export const handleAvatarRoutes = defineRoutes(
  '/api/avatars',
  [
    [
      'GET',
      /^\/(?<id>[\w-]{1,128})$/,
      async ({ db, params, url }) => {
        const user = await db.first<{ avatar_url: string | null }>('SELECT avatar_url FROM users WHERE id = ?', params.id ?? '');
        const picture = user?.avatar_url?.trim() ?? '';
        const [prefix, type] = INLINE_PICTURE.exec(picture) ?? [];
        const bytes = prefix && decodePicture(picture.slice(prefix.length));
        if (!bytes || !type) throw new HttpError(404, 'NOT_FOUND', NOT_FOUND);
        // A versioned URL changes with the image, so it can be cached forever.
        const cache = url.searchParams.get('v') ? 'public, max-age=31536000, immutable' : 'no-cache';
        return new Response(bytes, {
          headers: { 'Content-Type': type.toLowerCase(), 'Cache-Control': cache, 'X-Content-Type-Options': 'nosniff' },
        });
      },
    ],
  ],
  { notFound: () => NOT_FOUND },
);

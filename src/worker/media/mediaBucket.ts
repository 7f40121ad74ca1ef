import type { MediaBucket, PutOptions } from '../../server/bindings.ts';
import type { RouteEnv } from '../env.ts';
import { HttpError } from '../router.ts';

export function requireBucket(env: Pick<RouteEnv, 'MEDIA_BUCKET'>): MediaBucket {
  if (!env.MEDIA_BUCKET) throw new HttpError(503, 'MEDIA_STORAGE_UNAVAILABLE', 'Media storage is not configured.');
  return env.MEDIA_BUCKET;
}

/** Stored media are treated as immutable, so any cache may keep them. */
export const PUBLIC_CACHE = 'public, max-age=31536000, immutable';

export const publicMedia = (contentType: string, customMetadata: Record<string, string>): PutOptions => ({
  httpMetadata: { contentType, cacheControl: PUBLIC_CACHE },
  customMetadata,
});

/** An unguessable object name: 32 hexadecimal digits. */
export const randomName = (): string => crypto.randomUUID().replaceAll('-', '');

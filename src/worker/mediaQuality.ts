import { VIDEO_NAME } from '../shared/mediaNames.ts';
import { renditionName } from '../shared/postUploads.ts';

/** The key under which clients upload a video's 480p rendition. Null for images and for any other quality. */
export function getVideoRenditionKey(key: string, quality: string | null): string | null {
  return quality === '480' && VIDEO_NAME.test(key) ? renditionName(key) : null;
}

// Finds a post's 480p renditions for its record, so that clients ask only for those that exist.
import { afterCommit } from '../../../server/afterCommit.ts';
import { MEDIA_PATH } from '../../media/ownMediaUrl.ts';
import { getVideoRenditionKey } from '../../mediaQuality.ts';
import type { Call } from '../../router.ts';
import { parseMediaUrls } from './postRecord.ts';

const LATE_ENDING = '-480p.mp4';
const lateKey = (key: string): string => key.replace(/-480\.mp4$/, LATE_ENDING);

/**
 * A rendition that is uploaded after its post was published gets a key that `?quality=480` does not find: players may hold a part
 * of the full video from that URL, and would continue it with the bytes of the rendition.
 */
export async function keyForUpload({ db }: Call, postId: string, key: string): Promise<string> {
  const late = lateKey(key);
  return late !== key && (await db.first('SELECT 1 FROM posts WHERE id = ?', postId)) ? late : key;
}

/** Adds the stored renditions of the post's videos to the post. Errors are logged. */
export const recordRenditions = ({ env, db }: Call, postId: string): Promise<void> =>
  afterCommit('Recording renditions', async () => {
    const post = await db.first('SELECT media_urls_json FROM posts WHERE id = ?', postId);
    const found: Record<number, string> = {};
    const look = async (url: string, index: number) => {
      const key = getVideoRenditionKey(url.split(MEDIA_PATH)[1] ?? '', '480');
      for (const candidate of key ? [key, lateKey(key)] : []) {
        if (await env.MEDIA_BUCKET?.head(candidate)) found[index] = candidate;
      }
    };
    await Promise.all(parseMediaUrls(post?.media_urls_json).map(look));
    // Merged, because two uploads can finish at the same time.
    const sql = `UPDATE posts SET renditions_json = json_patch(COALESCE(renditions_json, '{}'), ?) WHERE id = ?`;
    await db.change(sql, JSON.stringify(found), postId);
  });

/** Call it after an upload is stored. */
export async function noteUpload(call: Call, postId: string, key: string): Promise<void> {
  if (key.endsWith(LATE_ENDING)) await recordRenditions(call, postId);
}

// Finds a post's 480p renditions for its record, so that clients ask only for those that exist.
import { afterCommit } from '../../../server/afterCommit.ts';
import type { Row } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';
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

/** Looks up the stored renditions of the posts' videos, and adds them to the rows and the table. */
async function addRenditions({ env, db }: Call, posts: Row[]): Promise<void> {
  const lookUp = async (post: Row) => {
    const found: Record<number, string> = {};
    const look = async (url: string, index: number) => {
      const key = getVideoRenditionKey(url.split(MEDIA_PATH)[1] ?? '', '480');
      for (const candidate of key ? [key, lateKey(key)] : []) {
        if (await env.MEDIA_BUCKET?.head(candidate)) found[index] = candidate;
      }
    };
    await Promise.all(parseMediaUrls(post.media_urls_json).map(look));
    const json = JSON.stringify(found);
    post.renditions_json = json;
    // Merged, because two uploads can finish at the same time.
    const sql = `UPDATE posts SET renditions_json = json_patch(COALESCE(renditions_json, '{}'), ?) WHERE id = ?`;
    return db.db.prepare(sql).bind(json, asText(post.id));
  };
  await db.db.batch(await Promise.all(posts.map(lookUp)));
}

/**
 * Completes the rows of posts whose renditions were never looked up: those that were uploaded before the post was published, or
 * before posts listed them. Each post is looked up once.
 */
export async function completeRenditions(call: Call, rows: Row[]): Promise<void> {
  const unchecked = rows.filter((row) => row.renditions_json === null && row.media_type !== 'image');
  if (unchecked.length === 0) return;
  await addRenditions(call, unchecked).catch((error) => console.warn('[KELUMI] Could not look up renditions.', error));
}

/** Call it after an upload is stored. */
export async function noteUpload(call: Call, postId: string, key: string): Promise<void> {
  if (!key.endsWith(LATE_ENDING)) return;
  await afterCommit('Recording renditions', async () =>
    addRenditions(call, await call.db.list('SELECT id, media_urls_json FROM posts WHERE id = ?', postId)),
  );
}

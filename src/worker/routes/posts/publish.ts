/*
 * Turns media that is already uploaded into a post row. `publishPost` identifies the user, checks
 * the post id and the ownership of the media and poster URLs, and looks for an existing row before
 * it reads the remaining fields. The insert skips an id that is already taken, and a second lookup
 * then tells the author's own parallel request from a conflict with another account. Referrals and
 * the author's profile are handled through `afterCommit`, once the row exists.
 */
import { afterCommit } from '../../../server/afterCommit.ts';
import { campaignOpenSql } from '../../../server/campaignWindow.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { fitPostColumns } from '../../../server/legacySchema.ts';
import { asText } from '../../../server/values.ts';
import type { PostCreator } from '../../../shared/wire/posts.ts';
import type { AlreadyPublished, PublishedPost } from '../../../shared/wire/publishing.ts';
import { AUTHOR_COLUMNS } from '../../feedSql.ts';
import { ownMediaUrl } from '../../media/ownMediaUrl.ts';
import { type Call, HttpError, readJson } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { postCreator } from './postRecord.ts';
import { invalidPayload, type PostBody, readMediaUrls, readPost, readUrl } from './publishFields.ts';
import { POST_ID } from './uploadNames.ts';

/**
 * Any failure to read the JSON becomes null, so it ends in the same 400 as a body that is a bare
 * string or number.
 */
async function readBody(request: Request): Promise<PostBody> {
  const body = await readJson(request).catch(() => null);
  if (typeof body !== 'object' || body === null) throw invalidPayload();
  return body as PostBody;
}

/** Makes publishing idempotent: the author's retry succeeds, even if the post has been deleted since. Null if the id is free. */
async function findPublished(db: KelumiDatabase, id: string, userId: string): Promise<Response | null> {
  const post = await db.first<{ author_id: string; status: string | null }>('SELECT author_id, status FROM posts WHERE id = ?', id);
  if (!post) return null;
  // Ids are unique across accounts, so a row of another author is a conflict and not a retry.
  if (post.author_id !== userId) throw new HttpError(409, 'POST_ID_CONFLICT', 'Post ID already belongs to another account.');
  return successResponse({ id, status: post.status || 'published', alreadyPublished: true } satisfies AlreadyPublished);
}

/** Returns false if the id is taken. */
async function insertPost(db: KelumiDatabase, columns: ReturnType<typeof readPost>['columns']): Promise<boolean> {
  const values = await fitPostColumns(db.db, columns);
  // Column names cannot be bound, so they go into the SQL text; `readPost` supplies them as
  // literal keys, not from client input. Names, placeholders and values all come from the same
  // array, which keeps each value in its own column.
  const names = values.map(([name]) => name).join(', ');
  const sql = `INSERT INTO posts (${names}) VALUES (${values.map(() => '?').join(', ')}) ON CONFLICT(id) DO NOTHING`;
  return db.changeOne(sql, ...values.map(([, value]) => value));
}

/**
 * Changes only pending attributions whose campaign passes `campaignOpenSql` at the current time. A
 * row that is already qualified no longer matches, so later posts leave it alone, and a pending
 * row outside its campaign's window stays pending.
 */
async function qualifyReferrals(db: KelumiDatabase, userId: string): Promise<void> {
  await db.change(
    `UPDATE growth_attributions SET status = 'qualified' WHERE referred_user_id = ?1 AND status = 'pending'
       AND EXISTS (SELECT 1 FROM growth_campaigns c WHERE c.id = growth_attributions.campaign_id AND ${campaignOpenSql('c', '?2')})`,
    userId,
    Date.now(),
  );
}

/**
 * Selects the stored avatar under its own alias, so that it can replace the one `postCreator` puts
 * in the result. Returns undefined if the user row is missing.
 */
async function readCreator(db: KelumiDatabase, userId: string, origin: string): Promise<PostCreator | undefined> {
  const author = await db.first(
    `SELECT u.id AS author_id, ${AUTHOR_COLUMNS}, u.avatar_url AS own_avatar FROM users u WHERE u.id = ?`,
    userId,
  );
  if (!author) return undefined;
  // The author gets the avatar as stored, not the short URL that lists use.
  return { ...postCreator(author, origin), avatar: asText(author.own_avatar), videoAvatarUrl: asText(author.video_avatar_url) };
}

/** Creates a post from media that the author has already uploaded under the post's id. */
export async function publishPost(call: Call): Promise<Response> {
  const { request, db, origin } = call;
  const { userId } = await requireUser(call, 'Authentication required.');
  const body = await readBody(request);
  const id = asText(body.id).trim();
  if (!POST_ID.test(id)) throw new HttpError(400, 'INVALID_POST_ID', 'Invalid post ID.');
  const mediaUrls = readMediaUrls(body);
  if (mediaUrls.length === 0) throw new HttpError(400, 'MEDIA_REQUIRED', 'At least one uploaded media item is required.');

  // The prefix holds both the user and the post id: for user `u1` and post `reel_1` it is
  // `users/u1/reel_1/`. Media must therefore belong to this very post, not just to this author.
  const findOwn = (url: string) => ownMediaUrl(url, origin, `users/${userId}/${id}/`);
  for (const url of mediaUrls) {
    const media = findOwn(url);
    if (!media) throw new HttpError(400, 'INVALID_MEDIA_URL', 'One or more media items are invalid.');
    if (!media.isOwn) throw new HttpError(403, 'MEDIA_OWNERSHIP_MISMATCH', 'One or more media items do not belong to this upload.');
  }
  const posterUrl = readUrl(asText(body.posterUrl));
  // The poster is optional. Without one, this value passes both checks below, and `readPost`
  // stores null.
  const poster = posterUrl ? findOwn(posterUrl) : { isOwn: true };
  if (!poster) throw new HttpError(400, 'INVALID_POSTER_URL', 'The video thumbnail URL is invalid.');
  if (!poster.isOwn) throw new HttpError(403, 'POSTER_OWNERSHIP_MISMATCH', 'The video thumbnail does not belong to this upload.');

  // Comes before `readPost`, so that a retry succeeds even if its other fields would fail
  // validation.
  const published = await findPublished(db, id, userId);
  if (published) return published;
  const { summary, columns } = readPost(body, id, userId, mediaUrls, posterUrl);
  // False means that the id was taken after the lookup above. The second lookup answers the
  // author's own parallel request as already published and throws the 409 for another account; if
  // it finds no row either, nothing was stored and the request fails.
  if (!(await insertPost(db, columns))) {
    const concurrent = await findPublished(db, id, userId);
    if (concurrent) return concurrent;
    throw new Error('The post could not be stored.');
  }

  await afterCommit('Qualifying referrals', () => qualifyReferrals(db, userId));
  // Assigned inside the callback, so it stays undefined if the callback fails before the
  // assignment or finds no user row.
  let creator: PostCreator | undefined;
  await afterCommit('Reading the author', async () => {
    creator = await readCreator(db, userId, origin);
  });
  return successResponse({ ...summary, creator } satisfies PublishedPost, 201);
}

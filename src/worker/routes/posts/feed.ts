/*
 * Answers Home feed requests page by page, either with full posts or with ranked ids alone. A
 * request first serves the posts left over in its cursor, if there are any, and otherwise reads a
 * window of rows, ranks it or removes hidden posts, and serves the first part. The cursor holds
 * the place where the window ended together with the ids not yet served, so the server keeps no
 * state between pages.
 */
import type { KelumiDatabase } from '../../../server/db.ts';
import { getHiddenIds, rankContentForUser } from '../../../server/intelligence.ts';
import { clampLimit } from '../../../server/values.ts';
import { HOME_FEED_TABS, type HomeFeedPage, type HomeFeedTab, type RankedIdsPage } from '../../../shared/wire/posts.ts';
import { buildHomeFeedCursor, type DecodedCursor, parseHomeFeedCursor } from '../../feedCursor.ts';
import { followedWindow, newestWindow, pendingSql, type WindowReader, type WindowRow } from '../../feedSql.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { readPostRecords } from './feedPosts.ts';

const WINDOWS: Record<HomeFeedTab, WindowReader> = { foryou: newestWindow('home'), following: followedWindow('home') };
const PENDING_SQL = pendingSql('home');

/** The posts that an earlier page ranked but did not serve, in ranked order, without those that are no longer visible. */
async function readPending(db: KelumiDatabase, readerId: string, ids: string[]): Promise<WindowRow[]> {
  // Looked up by id because the ranked order exists only in the id list. For ids a, b, c with b
  // deleted since, the result is a, c.
  const found = new Map((await db.list<WindowRow>(PENDING_SQL, readerId, JSON.stringify(ids))).map((row) => [row.id, row]));
  return ids.flatMap((id) => found.get(id) ?? []);
}

/**
 * A ranking failure must not cost the reader the feed, so the window comes back in the order in
 * which it was read.
 */
async function rank(db: KelumiDatabase, readerId: string, window: WindowRow[]): Promise<WindowRow[]> {
  try {
    return await rankContentForUser(db.db, readerId, window);
  } catch (error) {
    console.warn('[KELUMI] Home ranking unavailable; returning chronological order.', error);
    return window;
  }
}

/** For the page that is shown until the ranked one arrives, which leaves hidden posts out too. */
async function withoutHidden(db: KelumiDatabase, readerId: string, window: WindowRow[]): Promise<WindowRow[]> {
  const ids = window.map(({ id }) => id);
  // Unlike in rank, an error here is not caught and fails the request.
  const hidden = await getHiddenIds(db.db, readerId, ids);
  return window.filter(({ id }) => !hidden.has(id));
}

export async function homeFeed(call: Call): Promise<Response> {
  const { request, url, env, db } = call;
  const query = url.searchParams;
  // An empty tab parameter counts as foryou, while an unknown name is rejected.
  const feedType = HOME_FEED_TABS.find((name) => name === (query.get('tab') || 'foryou'));
  if (!feedType) throw new HttpError(400, 'INVALID_FEED_TAB', 'Invalid Home feed tab.');
  const limit = clampLimit(query.get('limit'), 20, 1, 50);
  const cursor = parseHomeFeedCursor(query.get('cursor'));

  // Guests may read the feed, and an empty id stands for them in the queries.
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  const personal = readerId !== '' && feedType === 'foryou';
  // Ignored for guests and on the Following tab, which stay in time order.
  const ranked = personal && query.get('ranked') === '1';
  const idsOnly = ranked && query.get('idsOnly') === '1';

  /** Serves the first `limit` rows. The cursor carries the ids of the rest and the start of the next window. */
  const servePage = async (rows: WindowRow[], boundary: DecodedCursor | undefined): Promise<Response> => {
    const posts = await readPostRecords(call, rows.slice(0, limit), 'home', { id: readerId, origin: call.origin });
    const pending = rows.slice(limit).map((row) => row.id);
    // Without a boundary the window was empty, so null ends the paging. A short page still gets a
    // cursor.
    const nextCursor = boundary ? buildHomeFeedCursor(boundary.createdAt, boundary.id, pending) : null;
    return successResponse({ feedType, count: posts.length, nextCursor, posts } satisfies HomeFeedPage);
  };

  // A guest follows nobody, so no window is read.
  if (feedType === 'following' && !readerId) return servePage([], undefined);
  // The old boundary is passed on unchanged, so the next window starts where the ranked one ended.
  // With limit 2 and 3 pending ids, two are served and one goes back into the cursor.
  if (personal && cursor.pendingIds?.length) return servePage(await readPending(db, readerId, cursor.pendingIds), cursor);

  // With limit 7, ranking chooses among 21 posts and up to 14 stay pending. An answer with ids
  // alone leaves nothing pending, so it reads just the limit.
  const size = ranked && !idsOnly ? limit * 3 : limit;
  const window = await WINDOWS[feedType](db, readerId, cursor, size);
  // Must come from the window before it is ranked or filtered. The last ranked row may be newer
  // than others already served, and a cursor built from it would repeat them.
  const oldest = window.at(-1);
  const boundary = oldest && { createdAt: oldest.created_at, id: oldest.id };
  const order = ranked ? rank : personal ? withoutHidden : undefined;
  const ordered = (await order?.(db, readerId, window)) ?? window;
  if (!idsOnly) return servePage(ordered, boundary);

  const rankedIds = ordered.map((row) => row.id);
  const nextCursor = boundary ? buildHomeFeedCursor(boundary.createdAt, boundary.id) : null;
  return successResponse({ feedType, count: rankedIds.length, nextCursor, rankedIds } satisfies RankedIdsPage);
}

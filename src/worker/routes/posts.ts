/*
 * Assembles the routes under /api/posts and reads a single published post. The reader comes from
 * the session if there is one, the query applies the block filter for that reader, and the answer
 * combines basic fields with the full record.
 */
import type { Row } from '../../server/bindings.ts';
import { ensureSandboxEntitlementTable } from '../../server/legacySchema.ts';
import { asText, parseJson } from '../../server/values.ts';
import type { PostSummary } from '../../shared/wire/posts.ts';
import { NOT_BLOCKED } from '../feedSql.ts';
import { type Call, defineRoutes } from '../router.ts';
import { authenticateRequest } from '../session.ts';
import { successResponse } from '../utils.ts';
import { postNotFound } from './posts/engagementPost.ts';
import { engagementRoutes } from './posts/engagementRoutes.ts';
import { readPostRecords } from './posts/feedPosts.ts';
import { listRoutes } from './posts/listRoutes.ts';
import { AUTHOR_VISIBLE } from './posts/listsOfPosts.ts';
import { mediaRoutes } from './posts/mediaRoutes.ts';
import { publishRoutes } from './posts/publishRoutes.ts';

/** Clients also call this after a publish request failed in transit, to learn whether the post was stored. */
async function readPost(call: Call): Promise<Response> {
  const { request, env, db, params } = call;
  // A session is optional here: a caller without one gets an empty reader id instead of an error.
  const reader = { id: (await authenticateRequest(request, env, db))?.userId ?? '', origin: call.origin };
  // The SQL refers to the post id as ?2, so the reader id has to stay the first bound value.
  const post = await db.first<Row & { id: string }>(
    `SELECT p.id, p.author_id, p.caption, p.media_urls_json, p.created_at, ${AUTHOR_VISIBLE} AS is_visible
     FROM posts p JOIN users u ON u.id = p.author_id WHERE p.id = ?2 AND p.status = 'published' AND ${NOT_BLOCKED}`,
    reader.id,
    params.id ?? '',
  );
  if (!post) throw postNotFound();
  // The basic fields come straight from the row. If the author is not visible, readPostRecords
  // receives an empty list, so no record is requested for this post.
  const summary: PostSummary = {
    id: post.id,
    authorId: asText(post.author_id),
    caption: asText(post.caption),
    mediaUrls: parseJson(post.media_urls_json, []),
    createdAt: Number(post.created_at),
    post: (await readPostRecords(call, post.is_visible ? [post] : [], 'whole', reader))[0],
  };
  return successResponse(summary);
}

/**
 * The id pattern takes one segment without a slash, so it would also match a path such as /liked.
 * It is listed last, after the more specific routes.
 */
export const handlePostsRoutes = defineRoutes(
  '/api/posts',
  [...mediaRoutes, ...listRoutes, ...publishRoutes, ...engagementRoutes, ['GET', /^\/(?<id>[\w-]+)$/, readPost]],
  {
    before: ({ db }) => ensureSandboxEntitlementTable(db.db),
  },
);

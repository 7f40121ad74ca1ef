import { asText, parseJson } from '../../server/values.ts';
import type { PostSummary } from '../../shared/wire/posts.ts';
import { ensureSandboxEntitlementTable } from '../plans.ts';
import { type Call, defineRoutes, HttpError } from '../router.ts';
import { errorResponse, successResponse } from '../utils.ts';
import { engagementRoutes } from './posts/engagementRoutes.ts';
import { listRoutes } from './posts/listRoutes.ts';
import { mediaRoutes } from './posts/mediaRoutes.ts';
import { publishRoutes } from './posts/publishRoutes.ts';

/** Also tells a client whose publish failed on the way whether the post was stored after all. */
async function readPost({ db, params }: Call): Promise<Response> {
  const post = await db.first(
    `SELECT p.id, p.author_id, p.caption, p.media_urls_json, p.created_at
     FROM posts p JOIN users u ON u.id = p.author_id WHERE p.id = ? AND p.status = 'published'`,
    params.id ?? '',
  );
  if (!post) throw new HttpError(404, 'NOT_FOUND', 'Post not found.');
  const summary: PostSummary = {
    id: asText(post.id),
    authorId: asText(post.author_id),
    caption: asText(post.caption),
    mediaUrls: parseJson(post.media_urls_json, []),
    createdAt: Number(post.created_at),
  };
  return successResponse(summary);
}

export const handlePostsRoutes = defineRoutes(
  '/api/posts',
  [...mediaRoutes, ...listRoutes, ...publishRoutes, ...engagementRoutes, ['GET', /^\/(?<id>[\w-]+)$/, readPost]],
  {
    before: ({ db }) => ensureSandboxEntitlementTable(db),
    notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/posts${path}`, 'NOT_FOUND', 404),
  },
);

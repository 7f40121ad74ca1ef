import type { Row } from '../../../server/bindings.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import type { RouteEnv } from '../../env.ts';
import { type Call, HttpError } from '../../router.ts';

export const postNotFound = () => new HttpError(404, 'NOT_FOUND', 'Post not found.');

export interface EngagedPost {
  id: string;
  author_id: string;
  post_type: string;
  media_type: string;
  poll_json: string | null;
}

/** A signed-in user's request to act on a published post. */
export interface MemberAction {
  db: KelumiDatabase;
  env: RouteEnv;
  origin: string;
  post: EngagedPost;
  userId: string;
  body: Row;
  now: number;
}

/** The post in the URL. Throws a 404 unless it is published. */
export async function publishedPost({ db, params }: Call): Promise<EngagedPost> {
  const sql = "SELECT id, author_id, post_type, media_type, poll_json FROM posts WHERE id = ? AND status = 'published'";
  const post = await db.first<EngagedPost>(sql, params.id ?? '');
  if (!post) throw postNotFound();
  return post;
}

import { type Call, HttpError } from '../../router.ts';

export const postNotFound = () => new HttpError(404, 'NOT_FOUND', 'Post not found.');

export interface EngagedPost {
  id: string;
  author_id: string;
  post_type: string;
  media_type: string;
  poll_json: string | null;
}

/** The post that the path names, as long as it is published. */
export async function publishedPost({ db, params }: Call): Promise<EngagedPost> {
  const sql = "SELECT id, author_id, post_type, media_type, poll_json FROM posts WHERE id = ? AND status = 'published'";
  const post = await db.first<EngagedPost>(sql, params.id ?? '');
  if (!post) throw postNotFound();
  return post;
}

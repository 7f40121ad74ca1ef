import type { Row } from '../../../server/bindings.ts';
import { notBlockedSql } from '../../../server/data/blocks.ts';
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

/**
 * The published post in the URL. It does not exist for a reader who has blocked its author or was blocked by them. The reader's id is
 * empty for guests.
 */
export async function findPost({ db, params }: Call, readerId: string): Promise<EngagedPost> {
  const post = await db.first<EngagedPost>(
    `SELECT id, author_id, post_type, media_type, poll_json FROM posts
     WHERE id = ?2 AND status = 'published' AND ${notBlockedSql('?1', 'author_id')}`,
    readerId,
    params.id ?? '',
  );
  if (!post) throw postNotFound();
  return post;
}

import type { CommentRecord } from '#/shared/wire/comments.ts';
import { toPostComment } from '../comments/commentTree.ts';

/** A comment as the API returns it, created at the given minute. */
export const record = (id: string, minute = 0, more: Partial<CommentRecord> = {}): Partial<CommentRecord> => ({
  id,
  postId: 'post_1',
  createdAt: minute * 60_000 + 1,
  ...more,
});

export const comment = (id: string, more: Partial<CommentRecord> = {}) => toPostComment(record(id, 0, more), 'post_1');

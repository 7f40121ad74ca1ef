/*
 * Lets authors edit, delete and restore their own posts. Both handlers begin with `ownPost`, which
 * settles the session, the post and its ownership before they look at the status. Deleting and
 * restoring only move the status between "published" and "deleted", so the caption and counters
 * stay in the row. A PATCH serves both restoring and caption edits, depending on its body.
 */
import { type Call, HttpError, readObject } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { postNotFound } from './engagementPost.ts';

/**
 * Checks in a fixed order: no session is refused first, an unknown id gives 404, and another
 * author's post gives 403 whatever its status. The status is returned unchecked, since deleting
 * needs "published" and restoring needs "deleted".
 */
async function ownPost(call: Call): Promise<{ id: string; status: string; userId: string }> {
  const { userId } = await requireUser(call, 'Authentication required.');
  const id = call.params.id ?? '';
  const post = await call.db.first<{ author_id: string; status: string }>('SELECT author_id, status FROM posts WHERE id = ?', id);
  if (!post) throw postNotFound();
  if (post.author_id !== userId) throw new HttpError(403, 'FORBIDDEN', 'You can only manage content you uploaded.');
  return { id, status: post.status, userId };
}

/** Ignores the row count: of two concurrent requests only one changes the row, but both reach the status they asked for. */
async function changeStatus({ db }: Call, id: string, userId: string, from: string, to: string): Promise<void> {
  // The condition on the old status makes a late duplicate change no row, so `updated_at` keeps
  // the time of the real change.
  await db.change(
    'UPDATE posts SET status = ?, updated_at = ? WHERE id = ? AND author_id = ? AND status = ?',
    to,
    Date.now(),
    id,
    userId,
    from,
  );
}

/** A soft delete, so that the post can be restored. */
export async function deletePost(call: Call): Promise<Response> {
  const { id, status, userId } = await ownPost(call);
  if (status !== 'published') throw postNotFound();
  await changeStatus(call, id, userId, 'published', 'deleted');
  return successResponse({ id, status: 'deleted' });
}

export async function editPost(call: Call): Promise<Response> {
  const { id, status, userId } = await ownPost(call);
  const body = (await readObject(call.request)) ?? {};
  // Handled before the published check below, which would turn away the deleted post that is to be
  // restored. Only a literal true counts: the string "true" falls through to the caption checks.
  if (body.restore === true) {
    if (status !== 'deleted') throw new HttpError(409, 'CONFLICT', 'This post cannot be restored.');
    await changeStatus(call, id, userId, 'deleted', 'published');
    return successResponse({ id, status: 'published', restored: true });
  }

  if (status !== 'published') throw postNotFound();
  if (typeof body.caption !== 'string') throw new HttpError(400, 'INVALID_PAYLOAD', 'A caption is required.');
  const caption = body.caption.trim();
  // Measured after trimming and in UTF-16 units: 5000 pass, 5001 fail, and an emoji outside the
  // basic plane counts as 2.
  if (caption.length > 5000) throw new HttpError(400, 'CAPTION_TOO_LONG', 'Captions must be 5,000 characters or fewer.');
  const updatedAt = Date.now();
  await call.db.change(
    'UPDATE posts SET caption = ?, updated_at = ? WHERE id = ? AND author_id = ?',
    caption || null,
    updatedAt,
    id,
    userId,
  );
  // Returns the trimmed caption, so an emptied one is "" here although the row holds NULL.
  return successResponse({ id, caption, updatedAt });
}

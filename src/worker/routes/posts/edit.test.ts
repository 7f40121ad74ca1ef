/*
 * Checks editing, deleting and restoring a post through the HTTP routes, against a test database
 * shared by the tests below. Each test inserts its own posts for the author `ada`, so neither
 * depends on rows left by the other.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

const { api, person, db } = createTestApp();
const ada = await person('ada');

test('an author edits, deletes and restores a post, without losing its data', async () => {
  const id = await insertPost(db, ada.id, { caption: 'Old', likes_count: 3 });
  // Reads the row itself, since the responses do not show whether the like count survives or how
  // an empty caption is stored.
  const stored = () => db.first('SELECT caption, status, likes_count FROM posts WHERE id = ?', id);
  const patch = (body: object) => api(`PATCH /api/posts/${id}`, { ...ada, body });

  expect((await patch({ caption: '  New  ' })).data).toEqual({ id, caption: 'New', updatedAt: expect.any(Number) });
  expect((await api(`DELETE /api/posts/${id}`, ada)).data).toEqual({ id, status: 'deleted' });
  // A repeated delete answers 404, and so does a caption edit, because both demand the status
  // "published".
  expect((await api(`DELETE /api/posts/${id}`, ada)).status).toBe(404);
  expect((await patch({ caption: 'Newer' })).status).toBe(404);
  // Restoring wins over a caption in the same request: "Newer" is ignored, and the row keeps "New"
  // and its 3 likes.
  expect((await patch({ restore: true, caption: 'Newer' })).data).toEqual({ id, status: 'published', restored: true });
  expect(await stored()).toEqual({ caption: 'New', status: 'published', likes_count: 3 });
  // A blank caption is trimmed to an empty string in the response but stored as NULL.
  expect((await patch({ caption: '  ' })).data.caption).toBe('');
  expect(await stored()).toMatchObject({ caption: null });
});

test('rejects invalid edits and deletes', async () => {
  const obi = await person('obi');
  const live = await insertPost(db, ada.id);
  const deleted = await insertPost(db, ada.id, { status: 'deleted' });
  // Each case holds the request line, the person (undefined for a guest), the body and the
  // expected error code. The word `mine` is simply an id that no post has.
  const cases: [string, object | undefined, object | undefined, string][] = [
    [`PATCH /api/posts/${live}`, undefined, {}, 'UNAUTHORIZED'],
    ['DELETE /api/posts/mine', ada, undefined, 'NOT_FOUND'],
    [`DELETE /api/posts/${deleted}`, obi, undefined, 'FORBIDDEN'],
    [`PATCH /api/posts/${live}`, ada, { restore: true }, 'CONFLICT'],
    [`PATCH /api/posts/${live}`, ada, { restore: 'true' }, 'INVALID_PAYLOAD'],
    [`PATCH /api/posts/${live}`, ada, { caption: 'x'.repeat(5001) }, 'CAPTION_TOO_LONG'],
  ];
  // Comparing the request line along with the code makes a failure show which case broke.
  for (const [line, who, body, code] of cases) expect([line, (await api(line, { ...who, body })).error?.code]).toEqual([line, code]);
});

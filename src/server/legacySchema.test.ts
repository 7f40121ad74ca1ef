/*
 * Turns a fresh test database into one with an old layout, then triggers the upgrade through the
 * engagement endpoint, first with an obstacle that makes it fail and then without.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../worker/testing/api.ts';
import { insertPost } from '../worker/testing/posts.ts';

test('a legacy database keeps its views and likes, and a failed upgrade loses nothing', async () => {
  const { api, person, db } = createTestApp();
  const ada = await person('ada');
  const post = await insertPost(db, ada.id, { likes_count: 1 });
  // Foreign keys are off so that a view of a missing post can be stored. The existing
  // `post_views_keyed` makes the first step of the rebuild fail.
  await db.db.exec(`PRAGMA foreign_keys = OFF;
    DROP TABLE post_views; DROP TABLE post_likes; ALTER TABLE post_comments DROP COLUMN media_url;
    CREATE TABLE post_views (post_id TEXT REFERENCES posts(id), user_id TEXT REFERENCES users(id), created_at INTEGER);
    CREATE TABLE post_likes (post_id TEXT, user_id TEXT, viewer_key TEXT NOT NULL, created_at INTEGER, PRIMARY KEY (post_id, viewer_key));
    INSERT INTO post_views VALUES ('${post}', '${ada.id}', 5), ('${post}', '${ada.id}', 6), ('${post}', NULL, 7), ('post_gone', '${ada.id}', 8);
    CREATE TABLE post_views_keyed (in_the_way);
    PRAGMA foreign_keys = ON;`);

  const view = () => api(`POST /api/posts/${post}/engagement`, { ...ada, body: { action: 'view' } });
  expect((await view()).status).toBe(500);
  expect(await db.list('SELECT created_at FROM post_views')).toHaveLength(4);

  await db.db.exec('DROP TABLE post_views_keyed');
  expect((await view()).data.viewsCount).toBe(0);
  // Times 5 and 6 share one viewer key, so one row remains. The joins drop the views without a
  // user or post.
  expect(await db.list('SELECT * FROM post_views')).toEqual([
    { post_id: post, user_id: ada.id, viewer_key: `user:${ada.id}`, created_at: 5 },
  ]);

  // The stored count of 1 has no row in `post_likes`, yet it is kept: the first like makes 2, and
  // the repeated one adds nothing.
  for (const likes of [2, 2])
    expect((await api(`POST /api/posts/${post}/engagement`, { ...ada, body: { action: 'like', liked: true } })).data.likes).toBe(likes);
  expect((await api(`POST /api/posts/${post}/engagement`, { ...ada, body: { action: 'like', liked: false } })).data.likes).toBe(1);
});

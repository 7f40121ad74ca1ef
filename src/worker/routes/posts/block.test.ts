/*
 * Tests that a block, in either direction, hides an author's posts and comments from a reader, and
 * that lifting it brings them back. A helper sets up the reader, the author, a reel and a third
 * person's post, and returns a function that counts what the reader sees in seven lists. The test
 * compares these counts before, during and after the block, and tries direct requests while it is
 * in force.
 */
import { expect, test } from 'vitest';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

const { api, person, db } = createTestApp();
const host = await person('host');
const poll_json = JSON.stringify({ question: 'Jollof?', options: ['Ghana', 'Nigeria'] });

/** A reader who marked an author's reel and met the author in the comments of a third person's post. */
async function acquaintances(names: [string, string]) {
  const [reader, author] = [await person(names[0]), await person(names[1])];
  const reel = await insertPost(db, author.id, { post_type: 'reel', media_type: 'video', media_urls_json: '["/v.mp4"]', poll_json });
  // Acts on the reel unless another post is passed.
  const act = (who: TestPerson, body: object, post = reel) => api(`POST /api/posts/${post}/engagement`, { ...who, body });
  await act(reader, { action: 'like', liked: true });
  await act(reader, { action: 'bookmark', bookmarked: true });
  await act(reader, { action: 'save_sound', saved: true });
  await act(reader, { action: 'comment', text: 'Nice' });
  // This post belongs to the host, who takes no part in the block, so whatever disappears here
  // does so because of who wrote the comment.
  const neutral = await insertPost(db, host.id);
  const commentId: string = (await act(author, { action: 'comment', text: 'Mine' }, neutral)).data.comments[0].id;
  await act(reader, { action: 'comment_like', commentId, liked: true }, neutral);

  const lengths = async () => {
    const read = async (path: string, list: string) => (await api(`GET /api/posts/${path}`, reader)).data[list].length;
    return {
      liked: await read('liked', 'posts'),
      bookmarks: await read('bookmarks', 'posts'),
      sounds: await read('saved-sounds', 'sounds'),
      posts: await read(`creator/${author.username}`, 'posts'),
      commentsOfAuthor: await read(`creator/${author.username}/comments`, 'comments'),
      ownComments: await read(`creator/${reader.username}/comments`, 'comments'),
      commentsOfNeutral: await read(`${neutral}/engagement`, 'comments'),
    };
  };
  return { reader, author, reel, neutral, commentId, act, lengths };
}

// Each function puts the two ids in the order that blockUser and unblockUser take them: first the
// one who blocks, then the one who is blocked.
test.each([
  ['has blocked the author', (reader: string, author: string) => [reader, author] as const],
  ['was blocked by the author', (reader: string, author: string) => [author, reader] as const],
])('the posts and comments of an author do not exist for a reader who %s', async (direction, pair) => {
  // Gives "has" or "was". Both cases run against the same app, so their usernames must differ.
  const name = direction.slice(0, 3);
  const { reader, author, reel, neutral, commentId, act, lengths } = await acquaintances([`reader_${name}`, `author_${name}`]);
  const all = { liked: 1, bookmarks: 1, sounds: 1, posts: 1, commentsOfAuthor: 1, ownComments: 1, commentsOfNeutral: 1 };
  expect(await lengths()).toEqual(all);
  // Clears what the setup produced, so that the check on the author's notifications below covers
  // only the time of the block.
  await db.change('DELETE FROM notifications');
  await db.blockUser(...pair(reader.id, author.id));
  expect(await lengths()).toEqual(Object.fromEntries(Object.keys(all).map((list) => [list, 0])));

  // ID stands for the reel. Each request must give the same 404, even the one that takes back an
  // existing like.
  for (const [line, body] of [
    ['GET /api/posts/ID'],
    ['GET /api/posts/ID/engagement'],
    ['GET /api/posts/ID/poll'],
    ['GET /api/reels/ID/bookmarks'],
    ['POST /api/posts/ID/poll', { optionIndex: 0 }],
    ...[
      { action: 'like', liked: true },
      { action: 'bookmark', bookmarked: true },
      { action: 'save_sound', saved: true },
      { action: 'comment', text: 'Hey' },
      { action: 'comment_like', commentId, liked: true },
      { action: 'share' },
      { action: 'like', liked: false },
      { action: 'view' },
    ].map((action) => ['POST /api/posts/ID/engagement', action] as const),
  ] as const)
    expect(await api(line.replace('ID', reel), { ...reader, body }), `${line} ${JSON.stringify(body)}`).toMatchObject({
      status: 404,
      error: { code: 'NOT_FOUND' },
    });
  // The neutral post stays usable, but the author's comment on it can be neither answered nor
  // liked.
  expect((await act(reader, { action: 'comment', text: 'Hey', parentId: commentId }, neutral)).error?.code).toBe(
    'PARENT_COMMENT_NOT_FOUND',
  );
  expect((await act(reader, { action: 'comment_like', commentId, liked: true }, neutral)).error?.code).toBe('COMMENT_NOT_FOUND');
  // toMatchObject also compares the length of an array, so the author's "Mine" would fail this if
  // it were still listed.
  expect((await act(reader, { action: 'comment', text: 'Hello' }, neutral)).data.comments).toMatchObject([{ commentText: 'Hello' }]);
  expect(await db.list('SELECT type FROM notifications WHERE recipient_id = ?', author.id)).toEqual([]);

  await db.unblockUser(...pair(reader.id, author.id));
  // Both rise from 1 to 2 through "Hello", which the reader wrote on the neutral post during the
  // block.
  expect(await lengths()).toEqual({ ...all, ownComments: 2, commentsOfNeutral: 2 });
});

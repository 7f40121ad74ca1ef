/*
 * Tests the comment action of the engagement endpoint: the returned record, notifications,
 * resending with a key, attachments, refusals and paging. The tests share two people and one post,
 * so comments and notifications accumulate. The first test compares whole notification lists and
 * therefore has to run first; later ones look at the last entry, or create their own post where
 * the number of comments matters.
 */
import { expect, test } from 'vitest';
import { type CommentRecord, commentCursor } from '../../../shared/wire/comments.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

const { api, person, db } = createTestApp();
const ada = await person('ada', { display_name: 'Ada' });
/**
 * An avatar stored as a data URL of about 9,000 characters. The first test expects an
 * /api/avatars/ address in its place.
 */
const obi = await person('obi', { display_name: 'Obi', avatar_url: `data:image/png;base64,${'A'.repeat(9000)}` });
const post = await insertPost(db, ada.id);
const comment = (who: TestPerson, body: object, on = post) =>
  api(`POST /api/posts/${on}/engagement`, { ...who, body: { action: 'comment', ...body } });
const notifications = (recipient: TestPerson) =>
  db.list('SELECT text, target_type, target_id FROM notifications WHERE recipient_id = ? ORDER BY rowid', recipient.id);
const media = (file: string, owner = obi) => `http://app.test/api/posts/media/users/${owner.id}/comment-media/${file}`;
/**
 * A path without an origin, unlike the absolute URLs from media, so both forms are covered.
 */
const voice = (file: string) => ({ audioUrl: `/api/posts/media/users/${obi.id}/comment-audio/${file}`, audioDuration: '0:30' });

test('a comment is returned with its author, and a reply notifies only the author of the parent comment', async () => {
  const zik = await person('zik', { display_name: 'Zik' });
  const { data } = await comment(obi, { text: '  Great!  ' });
  const [first] = data.comments;
  // toEqual fails on any extra field that has a value, so a field added to the record has to be
  // added here too.
  expect(first).toEqual({
    id: expect.stringMatching(/^cmt_[\da-f]{32}$/),
    postId: post,
    commentText: 'Great!',
    authorId: obi.id,
    creatorName: 'Obi',
    username: 'obi',
    creatorAvatar: expect.stringMatching(/^http:\/\/app\.test\/api\/avatars\//),
    videoAvatarUrl: '',
    isVerified: false,
    createdAt: expect.any(Number),
    timestamp: 'just now',
    likesCount: 0,
    isLikedByMe: false,
    isVoiceReply: false,
  });
  expect((await comment(zik, { text: 'Yes', parentId: first.id })).data.comments[1].parentId).toBe(first.id);
  await comment(ada, { text: 'My own post' });
  // Ada's list holds only Obi's comment: the reply by Zik went to Obi, and her own comment
  // notified nobody.
  expect(await notifications(ada)).toEqual([{ text: 'Obi commented on your post.', target_type: 'post', target_id: post }]);
  expect(await notifications(obi)).toEqual([{ text: 'Zik replied to your comment.', target_type: 'comment', target_id: first.id }]);
  // A parent has to belong to the same post, so the id of a comment on the first post is refused
  // here.
  const other = await insertPost(db, ada.id);
  expect((await comment(zik, { text: 'Yes', parentId: first.id }, other)).error?.code).toBe('PARENT_COMMENT_NOT_FOUND');
});

test("a comment that is sent again with its key is posted once, and another user's key does no harm", async () => {
  const own = await insertPost(db, ada.id);
  const body = { text: 'Hi', key: 'k'.repeat(24) };
  await comment(obi, body, own);
  await comment(obi, { text: 'Next' }, own);
  const { data } = await comment(obi, body, own);
  // The repeat leaves the count at 2. "Hi" is listed after "Next" although it was posted first,
  // because the response puts the comment in question at the end.
  expect([data.commentsCount, data.comments.map(({ commentText }: CommentRecord) => commentText)]).toEqual([2, ['Next', 'Hi']]);
  // Obi's key gives Ada a different comment id, since the user id is part of what is hashed.
  expect((await comment(ada, { ...body, text: 'Mine' }, own)).data?.comments.at(-1)?.commentText).toBe('Mine');
});

test('own uploads can be attached, and get a placeholder text', async () => {
  const attached = async (body: object) => (await comment(obi, body)).data.comments.at(-1);
  // Covers three things at once: the type is trimmed and lowercased, an upper-case file extension
  // is accepted, and a missing text becomes the placeholder.
  expect(await attached({ mediaUrl: media('a.JPG'), mediaType: ' IMAGE ' })).toMatchObject({ commentText: 'Photo', mediaType: 'image' });
  expect(await attached({ mediaUrl: media('a.bin'), mediaType: 'gif' })).toMatchObject({ commentText: 'GIF', mediaUrl: media('a.bin') });
  const clip = { mediaUrl: media('a.mp4'), mediaType: 'video', posterUrl: media('a.jpg') };
  expect(await attached({ ...clip, text: 'Look' })).toMatchObject({ ...clip, commentText: 'Look' });

  // The same voice note is accepted once the entitlement row exists, which shows that the plan was
  // the only obstacle.
  expect((await comment(obi, voice('a.webm'))).error?.code).toBe('COMMENT_CREATOR_PRO_REQUIRED');
  await db.change(
    `INSERT INTO kelumi_test_entitlements VALUES (?, 'comment_creator', 'comment_creator_pro', 'active', 1, ?, 1)`,
    obi.id,
    Date.now() + 60_000,
  );
  expect(await attached(voice('a.webm'))).toMatchObject({ commentText: 'Voice note', isVoiceReply: true, audioDuration: '0:30' });
  expect((await notifications(ada)).at(-1)?.text).toBe('Obi left a voice note on your post.');
});

// Several rows sit just outside a limit: 2,001 characters against 2,000, and 0:02 and 0:31 against
// a range of 0:03 to 0:30. In the first row a media type without a URL earns no placeholder, so
// the comment counts as empty.
test.each([
  [{ text: ' ', mediaType: 'image' }, 'EMPTY_COMMENT'],
  [{ text: 'x'.repeat(2001) }, 'COMMENT_TOO_LONG'],
  [{ ...voice('a.ogg'), audioDuration: '0:02' }, 'VOICE_COMMENT_TOO_LONG'],
  [{ ...voice('a.ogg'), audioDuration: '0:31' }, 'VOICE_COMMENT_TOO_LONG'],
  [{ ...voice('a.ogg'), audioDuration: '1:00' }, 'VOICE_COMMENT_TOO_LONG'],
  [voice('a.html'), 'INVALID_AUDIO_URL'],
  [{ mediaUrl: media('a.png', ada), mediaType: 'image' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: media('../../x/a.png'), mediaType: 'image' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: media('a.png').replace('app.test', 'evil.test'), mediaType: 'image' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: media('a.svg'), mediaType: 'image' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: media('a.mp4'), mediaType: 'video', posterUrl: media('a.jpg', ada) }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: media('a.png'), mediaType: 'audio' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: `${media('a.png')}?${'x'.repeat(2048)}`, mediaType: 'image' }, 'INVALID_MEDIA_URL'],
  [{ mediaUrl: 'http://[', mediaType: 'image' }, 'INVALID_MEDIA_URL'],
])('rejects %j', async (body, code) => {
  // Comparing the counter before and after shows that a refused comment is not counted.
  const before = await db.first('SELECT comments_count FROM posts WHERE id = ?', post);
  expect((await comment(obi, body)).error?.code).toBe(code);
  expect(await db.first('SELECT comments_count FROM posts WHERE id = ?', post)).toEqual(before);
});

test('comments are paged oldest first, and the response to a new comment always includes it', async () => {
  const busy = await insertPost(db, ada.id, { comments_count: 250 });
  // The integer division gives up to seven comments the same time: i from 7 to 13 all get 1001. A
  // cursor based on time alone would skip or repeat some of them at a page boundary.
  await db.change(
    `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 250)
     INSERT INTO post_comments (id, post_id, author_id, body, created_at) SELECT printf('cmt_%03d', i), ?, ?, 'Hi', 1000 + i / 7 FROM n`,
    busy,
    ada.id,
  );
  // The new comment is number 251 but the response holds 100, starting with the oldest, so it has
  // to take the last place out of turn.
  const { data } = await comment(obi, { text: 'Number 251' }, busy);
  expect([data.comments.length, data.comments[0].id, data.comments.at(-1).commentText]).toEqual([100, 'cmt_001', 'Number 251']);

  const read: CommentRecord[] = [];
  // Each request continues after the last comment read so far, and the first one has no cursor.
  // Three pages must yield all 251 comments, and the set of ids shows that none came twice.
  for (let page = 0; page < 3; page++) {
    const last = read.at(-1);
    read.push(...(await api(`GET /api/posts/${busy}/engagement${last ? `?after=${commentCursor(last)}` : ''}`)).data.comments);
  }
  expect([read.length, new Set(read.map(({ id }) => id)).size, read.at(-1)?.commentText]).toEqual([251, 251, 'Number 251']);
});

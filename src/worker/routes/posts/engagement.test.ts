/*
 * Exercises the engagement endpoint from request to stored rows: counters, notifications, guest
 * access, validation and rollback. The tests share one app and a few people, while each creates
 * its own posts so that counts start from zero. `engage` sends one action, and its response
 * already carries the post's updated counters and comments. `notifications` reads the table
 * directly, in order of insertion.
 */
import { expect, test } from 'vitest';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

/**
 * Deliberately untidy: the spaces, the `@`, the capital and the empty entries must all drop out
 * for the creator `tester` to be recognised in the theme test.
 */
const app = createTestApp({ PREMIUM_TEST_USERNAME: ' @Tester,, ' });
const { api, person, db } = app;
const ada = await person('ada', { display_name: 'Ada' });
const obi = await person('obi', { display_name: 'Obi' });
/**
 * Spreading an undefined `who` adds nothing, so the request goes out without a session, as a
 * guest's.
 */
const engage = (post: string, who: TestPerson | undefined, body: object) => api(`POST /api/posts/${post}/engagement`, { ...who, body });
const notifications = (recipient: TestPerson) =>
  db.list('SELECT actor_id, type, text, target_type, target_id FROM notifications WHERE recipient_id = ? ORDER BY rowid', recipient.id);
const crowd = await Promise.all(Array.from({ length: 50 }, (_, index) => person(`fan${index}`)));

// Sends 350 requests at once, 7 for each of 50 people. The second like and the second view of each
// person must change nothing, even though that view names another session: signed-in viewers are
// keyed by user id.
test('concurrent actions of 50 users are each counted once and notify the author once', async () => {
  const author = await person('author');
  const post = await insertPost(db, author.id);
  const actions = [
    { action: 'like', liked: true },
    { action: 'like', liked: true },
    { action: 'view' },
    { action: 'view', viewSessionId: 'another device' },
    { action: 'bookmark', bookmarked: true },
    { action: 'comment', text: 'Hi' },
    { action: 'share' },
  ];
  await Promise.all(crowd.flatMap((fan) => actions.map((body) => engage(post, fan, body))));
  const all = { likes: 50, viewsCount: 50, bookmarkCount: 50, commentsCount: 50, shares: 50 };
  // Read as a guest, so the totals are there but the reader's own flags are false.
  expect((await api(`GET /api/posts/${post}/engagement`)).data).toMatchObject({ ...all, isLikedByMe: false, isBookmarkedByMe: false });
  // Sorted because concurrent requests finish in no fixed order. Views, bookmarks and shares leave
  // no notification, and the repeated likes add none to the 50.
  expect((await notifications(author)).map(({ type }) => type).sort()).toEqual([...Array(50).fill('comment'), ...Array(50).fill('like')]);

  // Each person takes the like back twice, but only the first request finds a row to delete.
  await Promise.all(crowd.flatMap((fan) => [false, false].map((liked) => engage(post, fan, { action: 'like', liked }))));
  const { data } = await engage(post, crowd[0], { action: 'bookmark', bookmarked: false });
  expect(data).toMatchObject({ ...all, likes: 0, bookmarkCount: 49 });
});

test('guests can only view, and count once per view session', async () => {
  const post = await insertPost(db, ada.id);
  // The session is trimmed, so the three views give the keys `guest:one`, again `guest:one`, and
  // `guest:two`, which makes 2.
  for (const viewSessionId of ['one', 'one', ' two ']) await engage(post, undefined, { action: 'view', viewSessionId });
  expect((await api(`GET /api/posts/${post}/engagement`)).data.viewsCount).toBe(2);
  expect((await engage(post, undefined, { action: 'view' })).error?.message).toBe('A view session is required.');
  expect((await engage(post, undefined, { action: 'like', liked: true })).status).toBe(401);
  // The post is looked up before the session is demanded, so a guest gets 404 for an unknown post
  // and 401 for a real one.
  expect((await engage('post_none', undefined, { action: 'like', liked: true })).status).toBe(404);
});

test('a like notification is worded in the paid theme of the post author', async () => {
  // 1e10 milliseconds is about 116 days, far enough ahead for the subscription to be active
  // throughout the test.
  const year = Date.now() + 1e10;
  // Creates a new author for each case, so the first notification found is the one for this like.
  // The `reel_` prefix of the default id is what makes the wording say "reel".
  const notificationOfLike = async (
    name: string,
    subscription: { expires_at?: number; is_test?: number } | null,
    theme: string,
    id = `reel_${name}`,
  ) => {
    const author = await person(name);
    await insertPost(db, author.id, { id });
    // The insert names no status, so these cases rely on the table's default being the active one.
    if (subscription)
      await db.change(
        'INSERT INTO creator_interaction_subscriptions (user_id, expires_at, updated_at, is_test) VALUES (?, ?, 1, ?)',
        author.id,
        subscription.expires_at ?? year,
        subscription.is_test ?? null,
      );
    await db.change('INSERT INTO creator_interaction_settings (user_id, category) VALUES (?, ?)', author.id, theme);
    await engage(id, obi, { action: 'like', liked: true });
    return (await notifications(author))[0];
  };
  expect(await notificationOfLike('hooper', {}, 'basketball')).toEqual({
    actor_id: obi.id,
    type: 'like',
    text: 'Obi swished your reel.',
    target_type: 'reel',
    target_id: 'reel_hooper',
  });
  expect(await notificationOfLike('plain', null, 'basketball', 'post_plain')).toMatchObject({
    text: 'Obi liked your post.',
    target_type: 'post',
  });
  // From here on, a theme is chosen but the wording stays plain: the subscription ran out in 1970,
  // the theme is unknown, or a test subscription belongs to a creator who is not listed. Only
  // `tester`, listed in the settings above, gets the themed words.
  expect((await notificationOfLike('late', { expires_at: 1 }, 'basketball'))?.text).toBe('Obi liked your reel.');
  expect((await notificationOfLike('strange', {}, 'ludo'))?.text).toBe('Obi liked your reel.');
  expect((await notificationOfLike('trial', { is_test: 1 }, 'tennis'))?.text).toBe('Obi liked your reel.');
  expect((await notificationOfLike('tester', { is_test: 1 }, 'tennis'))?.text).toBe('Obi aced your reel.');
});

test('a comment like counts once, and its notification hides an internal name', async () => {
  const post = await insertPost(db, ada.id);
  const writer = await person('writer');
  const comment = (await engage(post, writer, { action: 'comment', text: 'First' })).data.comments[0].id;
  const nameless = await person('test_bot', { display_name: 'user_17' });
  // Sent one after another because the order matters: the like is added, repeated without effect,
  // removed and added again. The writer must still end up with a single notification.
  for (const liked of [true, true, false, true]) await engage(post, nameless, { action: 'comment_like', commentId: comment, liked });
  // The writer's like of their own comment raises the count to 2 but notifies nobody.
  const { data } = await engage(post, writer, { action: 'comment_like', commentId: comment, liked: true });
  expect(data.comments).toMatchObject([{ id: comment, likesCount: 2, isLikedByMe: true, creatorName: 'writer', username: 'writer' }]);
  const notification = {
    actor_id: nameless.id,
    type: 'like',
    text: 'Someone liked your comment.',
    target_type: 'comment',
    target_id: comment,
  };
  expect(await notifications(writer)).toEqual([notification]);
  const elsewhere = await insertPost(db, ada.id);
  // The comment exists, but under another post, so it is not found through this one.
  expect((await engage(elsewhere, obi, { action: 'comment_like', commentId: comment, liked: true })).error?.code).toBe('COMMENT_NOT_FOUND');
});

test('the sound of a video reel can be saved', async () => {
  const reel = await insertPost(db, ada.id, { id: 'reel_sound', post_type: 'reel', media_type: 'video' });
  const saved = async () => (await db.list('SELECT * FROM user_saved_sounds WHERE post_id = ?', reel)).length;
  await engage(reel, obi, { action: 'save_sound', saved: true });
  expect(await saved()).toBe(1);
  await engage(reel, obi, { action: 'save_sound', saved: false });
  expect(await saved()).toBe(0);
  // The same kind of post with an image instead of a video is refused.
  const picture = await insertPost(db, ada.id, { id: 'reel_picture', post_type: 'reel', media_type: 'image' });
  expect((await engage(picture, obi, { action: 'save_sound', saved: true })).error?.code).toBe('INVALID_SOUND');
});

// The word `constructor` is a property that plain objects inherit, so it must not be taken for an
// action. The string 'true' is refused as well, because flags have to be real booleans.
test.each([
  [{ action: 'hide' }, 'Unsupported engagement action.'],
  [{ action: 'constructor' }, 'Unsupported engagement action.'],
  [{}, 'Unsupported engagement action.'],
  [{ action: 'like', liked: 'true' }, 'A liked boolean is required.'],
  [{ action: 'bookmark' }, 'A bookmarked boolean is required.'],
  [{ action: 'save_sound' }, 'A saved boolean is required.'],
  [{ action: 'comment_like', liked: true }, 'A comment ID is required.'],
])('rejects %j', async (body, message) => {
  expect(await engage(await insertPost(db, ada.id), obi, body)).toMatchObject({ status: 400, error: { message } });
});

// A trigger makes every notification insert fail, which happens after the comment or like has been
// written in the same batch. Both must disappear again, along with their counter changes.
test('an action that fails midway is rolled back', async () => {
  const post = await insertPost(db, ada.id);
  await db.db.exec("CREATE TRIGGER broken BEFORE INSERT ON notifications BEGIN SELECT RAISE(ABORT, 'disk full'); END");
  expect((await engage(post, obi, { action: 'comment', text: 'Once' })).status).toBe(500);
  expect((await engage(post, obi, { action: 'like', liked: true })).status).toBe(500);
  await db.db.exec('DROP TRIGGER broken');
  expect((await api(`GET /api/posts/${post}/engagement`, obi)).data).toMatchObject({
    likes: 0,
    isLikedByMe: false,
    commentsCount: 0,
    comments: [],
  });
});

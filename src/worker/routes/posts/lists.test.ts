/*
 * Checks the profile lists (own posts, likes, bookmarks, a creator's posts and comments, saved
 * sounds) through the API of a single test app. People and a handful of posts are stored once, and
 * later tests add their own rows to the same database, so their order matters where a test expects
 * an item at a certain index. Rows are written directly to the tables, which lets a test set
 * states and times freely.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import type { SqlValue } from '../../../server/bindings.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

describe('lists of posts', () => {
  const app = createTestApp();
  const people: Record<string, TestPerson> = {};
  // A function, because people is still empty while the describe body runs.
  const me = () => people.me as TestPerson;
  const ids = async (path: string, reader?: TestPerson) =>
    (await app.api(`GET /api/posts${path}`, reader)).data.posts.map((post: { id: string }) => post.id);
  // Column names come from the keys and are written into the SQL, while values are bound.
  // Object.keys and Object.values share one order, which keeps the two matched.
  const store = (table: string, row: Record<string, SqlValue>) =>
    app.db.change(
      `INSERT INTO ${table} (${Object.keys(row).join(', ')}) VALUES (${Object.keys(row)
        .map(() => '?')
        .join(', ')})`,
      ...Object.values(row),
    );

  beforeAll(async () => {
    for (const name of ['me', 'obi', 'gone', 'test_x']) people[name] = await app.person(name);
    // post_0 and post_2 belong to obi, post_1 to gone, post_3 to me and post_4 to the test
    // account, with times from 1000 to 1004.
    for (const [index, name] of ['obi', 'gone', 'obi', 'me', 'test_x'].entries())
      await insertPost(app.db, people[name]?.id ?? '', { id: `post_${index}`, created_at: 1000 + index });
    await insertPost(app.db, people.obi?.id ?? '', { id: 'post_deleted', status: 'deleted' });
    // The index is the time of the like or bookmark: post_2 comes first and post_0 last, the
    // reverse of the posts' own age. The lists can therefore be seen to sort by the action and not
    // by the post.
    for (const table of ['post_likes', 'post_bookmarks'])
      for (const [index, post_id] of ['post_2', 'post_deleted', 'post_1', 'post_0'].entries())
        await store(table, { post_id, user_id: me().id, created_at: index });
    // Done after the inserts, so that an inactive author has a post which the reader has liked.
    await app.db.change("UPDATE users SET status = 'inactive' WHERE id = ?", people.gone?.id ?? '');
  });

  test('likes and bookmarks are listed newest first, without deleted posts and inactive authors', async () => {
    // post_1 drops out for its inactive author and post_deleted for its status, leaving the likes
    // made at 3 and 0.
    expect(await ids('/liked', me())).toEqual(['post_0', 'post_2']);
    expect(await ids('/bookmarks?limit=1', me())).toEqual(['post_0']);
    const [post] = (await app.api('GET /api/posts/bookmarks', me())).data.posts;
    expect(post).toMatchObject({ isLikedByMe: true, isBookmarkedByMe: true, postType: 'feed', createdAt: 1000 });
    // These lists do not name the likers, unlike Home.
    expect(post).not.toHaveProperty('likedBy');
    expect((await app.api('GET /api/posts/creator/obi', me())).data.posts[1]).toMatchObject({ id: 'post_0', isLikedByMe: true });
    expect(await ids('/mine', me())).toEqual(['post_3']);
    for (const path of ['/mine', '/liked', '/bookmarks', '/saved-sounds'])
      expect((await app.api(`GET /api/posts${path}`)).error).toMatchObject({ code: 'UNAUTHORIZED', message: 'Authentication required.' });
  });

  test('a creator is found by id or handle, unless hidden from the reader', async () => {
    const both = ['post_2', 'post_0'];
    // Handles match without regard to case, an at sign or outer spaces. Inactive, test and unknown
    // accounts all give the same empty list, so the answer does not tell them apart.
    const cases: [string, string[]][] = [
      [people.obi?.id ?? '', both],
      ['@OBI', both],
      [' obi ', both],
      ['gone', []],
      ['test_x', []],
      ['nobody', []],
    ];
    for (const [name, posts] of cases) expect([name, await ids(`/creator/${encodeURIComponent(name)}`, me())]).toEqual([name, posts]);
    // Missing, blank, containing a slash, or with a broken percent escape: each must get the
    // handler's own 400 error and not a failure in routing.
    for (const path of ['', '%20', 'a%2Fb', 'a/b', '%zz', '%zz/comments'])
      expect((await app.api(`GET /api/posts/creator/${path}`)).error).toMatchObject({
        code: 'INVALID_CREATOR',
        message: 'Invalid creator identifier.',
      });
    const fan = await app.person('fan');
    // Here obi blocks the reader. The same list stays complete for a guest, which ties the empty
    // result to the block.
    await store('user_blocks', { blocker_id: people.obi?.id ?? '', blocked_id: fan.id, created_at: 1 });
    expect(await ids('/creator/obi', fan)).toEqual([]);
    expect(await ids('/creator/obi')).toEqual(both);

    const single = async (reader: TestPerson) => (await app.api('GET /api/posts/post_0', reader)).data;
    // A single post does carry likedBy. It is empty because the only like is the reader's own.
    expect((await single(me())).post).toMatchObject({ id: 'post_0', isLikedByMe: true, isBookmarkedByMe: true, likedBy: [] });
    await insertPost(app.db, people.test_x?.id ?? '', { id: 'post_test' });
    expect((await app.api('GET /api/posts/post_test')).data).not.toHaveProperty('post');
  });

  test('a post has the place that its author named, and where the author lives', async () => {
    // The author's home is stored with the user, and a post may name another place of its own.
    const kofi = await app.person('kofi', { location: 'Kumasi' });
    await insertPost(app.db, kofi.id, { id: 'post_home', created_at: 1 });
    await insertPost(app.db, kofi.id, { id: 'post_away', created_at: 2, location: 'Accra, GHANA' });
    await insertPost(app.db, kofi.id, { id: 'reel_away', created_at: 3, location: 'Lagos, NIGERIA', post_type: 'reel' });
    const creator = { location: 'Kumasi' };
    // Newest first, so the reel leads. In a creator's list, location is the author's home and
    // place is what the post named.
    expect((await app.api('GET /api/posts/creator/kofi')).data.posts).toMatchObject([
      { creator, location: 'Kumasi', place: 'Lagos, NIGERIA' },
      { creator, location: 'Kumasi', place: 'Accra, GHANA' },
      { creator, location: 'Kumasi' },
    ]);
    // In the reels feed, location holds the place named by the post instead. This is the only reel
    // stored so far, so index 0 is certain to be it.
    expect((await app.api('GET /api/reels')).data.reels[0]).toMatchObject({ creator, location: 'Lagos, NIGERIA' });
  });

  test("a creator's comments include the posts they belong to", async () => {
    // Columns shared by the three comments. Later keys win in the spread, so the reply can replace
    // parent_id.
    const comment = { author_id: people.obi?.id ?? '', status: 'published', parent_id: null };
    await store('post_comments', { ...comment, id: 'cmt_1', post_id: 'post_3', body: 'Well done', created_at: 1 });
    // An empty body with audio is shown as Voice note.
    await store('post_comments', {
      ...comment,
      id: 'cmt_2',
      post_id: 'post_3',
      body: '',
      audio_url: '/a.webm',
      parent_id: 'cmt_1',
      created_at: 2,
    });
    // The newest comment, but its post is deleted, so it must be missing from the list.
    await store('post_comments', { ...comment, id: 'cmt_3', post_id: 'post_deleted', body: 'Lost', created_at: 3 });
    await store('post_comment_likes', { comment_id: 'cmt_2', user_id: me().id, created_at: 1 });

    const { data } = await app.api('GET /api/posts/creator/obi/comments', me());
    expect(data.creatorId).toBe(people.obi?.id);
    expect(data.comments.map((entry: { comment: { id: string } }) => entry.comment.id)).toEqual(['cmt_2', 'cmt_1']);
    expect(data.comments[0]).toMatchObject({
      comment: { commentText: 'Voice note', isVoiceReply: true, parentId: 'cmt_1', likesCount: 1, isLikedByMe: true, creatorName: 'obi' },
      parentPost: { id: 'post_3', creator: { username: '@me', totalTipped: 0 }, category: 'General' },
      postId: 'post_3',
    });
    // For an inactive creator the comments list answers with an error, whereas the posts list is
    // merely empty.
    expect((await app.api('GET /api/posts/creator/gone/comments')).error).toMatchObject({
      code: 'NOT_FOUND',
      message: 'Creator not found.',
    });
  });

  test('saved sounds are named after their reels', async () => {
    const reel = { post_type: 'reel', media_type: 'video', media_urls_json: '["/v.mp4"]' };
    // The columns are spread after the reel defaults, so reel_empty replaces the media list with
    // one blank URL. It then has no audio to play and is expected to be left out.
    const rows: [string, Record<string, SqlValue>][] = [
      ['reel_named', { music_title: 'Ọjọ́', duration_seconds: 125.9, poster_url: '/p.jpg' }],
      ['reel_plain', { music_title: ' Original Sound ' }],
      ['reel_empty', { media_urls_json: '[""]' }],
    ];
    for (const [index, [id, columns]] of rows.entries()) {
      await insertPost(app.db, people.obi?.id ?? '', { id, ...reel, ...columns });
      await store('user_saved_sounds', { user_id: me().id, post_id: id, created_at: index });
    }
    const { sounds } = (await app.api('GET /api/posts/saved-sounds', me())).data;
    // Sorted by time of saving, newest first. The generic title gets the handle added, a missing
    // duration becomes a dash, and 125.9 seconds become 2:05, with the fraction cut off.
    expect(sounds).toMatchObject([
      { id: 'sound_reel_plain', title: 'Original Sound - @obi', duration: '—', coverUrl: '/kelumi-logo.png', audioUrl: '/v.mp4' },
      { id: 'sound_reel_named', title: 'Ọjọ́', duration: '2:05', coverUrl: '/p.jpg', artist: 'obi' },
    ]);
  });

  test('media uploaded under an earlier host name are served from the current one', async () => {
    const path = '/api/posts/media/users/usr_1/reel_moved/0-a';
    const [video, poster] = [`${path}.mp4`, `${path}.jpg`];
    // Stored with absolute URLs on another host. The recent time puts the reel first in both lists
    // checked below.
    await insertPost(app.db, people.obi?.id ?? '', {
      id: 'reel_moved',
      post_type: 'reel',
      media_type: 'video',
      media_urls_json: JSON.stringify([`http://localhost:3000${video}`]),
      poster_url: `http://localhost:3000${poster}`,
      created_at: Date.now() - 1,
    });
    // The path stays the same and the host becomes that of the current request, for the video as
    // well as the poster.
    const moved = { id: 'reel_moved', mediaUrls: [`http://app.test${video}`], posterUrl: `http://app.test${poster}` };
    expect((await app.api('GET /api/posts/creator/obi')).data.posts[0]).toMatchObject(moved);
    expect((await app.api('GET /api/reels')).data.reels[0]).toMatchObject(moved);
  });
});

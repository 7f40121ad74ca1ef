/*
 * Runs the reel routes against one test app, from the full wire record to cursors and refusals.
 * The tests share its database, so their order matters: the first expects exactly one reel, and
 * the second adds four newer ones beside it.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { createTestApp, type TestPerson } from '../testing/api.ts';
import { insertPost } from '../testing/posts.ts';

describe('reels', () => {
  const app = createTestApp();
  let ada: TestPerson;
  let obi: TestPerson;
  beforeAll(async () => {
    ada = await app.person('ada');
    obi = await app.person('obi', { location: 'Enugu' });
  });
  const ids = (response: { data: { reels: { id: string }[] } }) => response.data.reels.map((reel) => reel.id);

  // The empty media entry is dropped, which makes "/one.mp4" the video. The empty category and
  // music title become their defaults. The zero aspect ratio becomes undefined, which `toEqual`
  // treats like an absent field.
  test('a reel record includes its post, author and bookmark data', async () => {
    const id = await insertPost(app.db, obi.id, {
      id: 'reel_1',
      post_type: 'feed',
      media_type: 'video',
      media_urls_json: '["", "/one.mp4"]',
      aspect_ratio: 0,
      duration_seconds: 12.5,
      category_primary: '',
      music_title: '',
      tipped_amount_kobo: 150,
      created_at: 5000,
    });
    // This post is not listed as a reel, yet its tips count for the author: 150 + 100 kobo gives a
    // `totalTipped` of 2.5.
    await insertPost(app.db, obi.id, { tipped_amount_kobo: 100 });
    await app.db.change('INSERT INTO follows (follower_id, following_id, created_at) VALUES (?, ?, 1)', ada.id, obi.id);
    await app.db.change('INSERT INTO post_bookmarks (post_id, user_id, created_at) VALUES (?, ?, 1)', id, ada.id);

    const { data } = await app.api('GET /api/reels?limit=0', ada);
    expect(data).toMatchObject({ category: 'For You', count: 1, nextCursor: null });
    expect(data.reels).toEqual([
      {
        id,
        creator: {
          id: obi.id,
          name: 'obi',
          username: '@obi',
          avatar: '',
          videoAvatarUrl: null,
          isVerified: false,
          location: 'Enugu',
          bio: '',
          followers: '1',
          totalTipped: 2.5,
        },
        videoUrl: '/one.mp4',
        mediaUrls: ['/one.mp4'],
        mediaType: 'video',
        durationSeconds: 12.5,
        caption: '',
        category: 'General',
        categories: [],
        likesCount: 0,
        bookmarkCount: 1,
        isBookmarkedByMe: true,
        commentsCount: 0,
        sharesCount: 0,
        viewsCount: 0,
        musicTitle: 'Original Sound',
        allowSoundReuse: false,
        createdAt: 5000,
      },
    ]);
    // Without a session the count stays 1, but the bookmark is ada's, so the flag is false.
    expect((await app.api(`GET /api/reels/${id}/bookmarks`)).data).toEqual({ bookmarkCount: 1, isBookmarkedByMe: false });
    expect((await app.api('GET /api/reels/post_1/bookmarks')).error).toMatchObject({ code: 'NOT_FOUND', message: 'Reel not found.' });
  });

  test('a ranked cursor continues with older reels when its reels are deleted, and is served newest first to guests', async () => {
    const mine: string[] = [];
    for (let index = 0; index < 4; index += 1) mine.push(await insertPost(app.db, obi.id, { post_type: 'reel', created_at: 6000 + index }));
    const { nextCursor } = (await app.api('GET /api/reels?limit=1', ada)).data;
    const { id, pendingIds } = JSON.parse(Buffer.from(nextCursor.slice(3), 'base64url').toString());
    // With a limit of 1 a signed-in reader gets a window of three: 6003, 6002 and 6001. One reel
    // is served and two are left pending, while the cursor's id is that of the oldest in the
    // window, `mine[1]`.
    expect([id, pendingIds.length]).toEqual([mine[1], 2]);

    const guest = await app.api(`GET /api/reels?limit=2&cursor=${nextCursor}`);
    // `mine` runs from oldest to newest, so it is reversed to match the order in which guests get
    // the pending reels.
    expect(ids(guest)).toEqual(mine.filter((reel) => pendingIds.includes(reel)).reverse());
    expect(guest.data.nextCursor).toBe(`6001~${mine[1]}`);

    // With both pending reels gone, the route reads a new window after the cursor's position, and
    // only `mine[0]` lies between that and the first test's reel.
    for (const reel of pendingIds) await app.db.change("UPDATE posts SET status = 'deleted' WHERE id = ?", reel);
    expect(ids(await app.api(`GET /api/reels?limit=1&cursor=${nextCursor}`))).toEqual([mine[0]]);
  });

  test('rejects unknown categories, and Following is empty for guests', async () => {
    // Category names must match exactly, including their case.
    expect((await app.api('GET /api/reels?category=for%20you')).error).toMatchObject({
      code: 'INVALID_CATEGORY',
      message: "Invalid Reels category 'for you'. Permitted categories are: For You, Following, Science, Military, NCB",
    });
    expect((await app.api('GET /api/reels/feed?category=Following&cursor=9~x')).data).toEqual({
      category: 'Following',
      count: 0,
      nextCursor: null,
      reels: [],
    });
    expect((await app.api('GET /api/reels/x/y')).error?.message).toBe('Route not found: GET /api/reels/x/y');
  });
});

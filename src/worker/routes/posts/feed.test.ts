/*
 * Drives the feed and reels endpoints through a test app: posts, follows, mutes and blocks go
 * straight into its database, then the JSON answers are compared with ids kept at insertion. The
 * first suite fills one app before its tests and pages through it as a single reader, publishing
 * new posts between pages, so its tests share a growing database. The second suite has its own app
 * for ordering, cursor and record checks, and starts a fresh app where leftover posts would
 * disturb the result.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest';
import type { HomeFeedPage } from '../../../shared/wire/posts.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { insertPost } from '../../testing/posts.ts';

/**
 * Each string is the open start of an INSERT column list. The helper below closes it with the
 * created_at column, so the missing parenthesis is intended.
 */
type Relation = 'follows (follower_id, following_id' | 'user_mutes (muter_id, muted_id' | 'user_blocks (blocker_id, blocked_id';
/**
 * The first person fills the first column named in the relation, so the argument order decides who
 * follows, mutes or blocks whom.
 */
const relate = (app: ReturnType<typeof createTestApp>, relation: Relation, one: TestPerson, other: TestPerson) =>
  app.db.change(`INSERT INTO ${relation}, created_at) VALUES (?, ?, 1)`, one.id, other.id);
const follow = (app: ReturnType<typeof createTestApp>, one: TestPerson, other: TestPerson) =>
  relate(app, 'follows (follower_id, following_id', one, other);

describe('reading the whole feed while others publish', () => {
  const app = createTestApp();
  // Expected ids, filled in beforeAll. Vitest runs the describe body earlier, so tests must read
  // these inside their callbacks and not in a test.each table.
  const [home, reels] = [new Set<string>(), new Map<string, Set<string>>()];
  let ada: TestPerson;
  let obi: TestPerson;

  beforeAll(async () => {
    ada = await app.person('ada');
    obi = await app.person('obi');
    const [eve, muted, blocked, robot] = [
      await app.person('eve'),
      await app.person('muted'),
      await app.person('blocked'),
      await app.person('test_x'),
    ];
    // Ada follows the muted and the blocked author as well. Their absence from the Following tab
    // therefore proves the mute and block filters, not a missing follow.
    for (const author of [obi, eve, muted, blocked]) await follow(app, ada, author);
    await relate(app, 'user_mutes (muter_id, muted_id', ada, muted);
    // The author blocks the reader here, so the test covers a block made by the other side.
    await relate(app, 'user_blocks (blocker_id, blocked_id', blocked, ada);

    // About 17 minutes back. The 90 rounds below reach only 29 seconds past this point, which
    // leaves room above them for the test account's posts and, later, for those published while
    // paging.
    const start = Date.now() - 1_000_000;
    const categories = ['Science', 'Military', 'General'];
    for (let index = 0; index < 90; index += 1) {
      // Three posts share each time, so that page boundaries fall between equal timestamps.
      const created_at = start + Math.floor(index / 3) * 1000;
      const author = index % 2 ? obi : eve;
      // Both post types belong on Home: every fifth round inserts a status, which gives 18
      // statuses and 72 feed posts.
      home.add(await insertPost(app.db, author.id, { created_at, post_type: index % 5 ? 'feed' : 'status' }));
      // Round 4 yields Military with Science as second category, so its reel is expected under
      // both. Round 0 yields Science twice, and the Set below counts it once.
      const category_primary = categories[index % 3] ?? '';
      const category_secondary = index % 4 ? null : 'Science';
      const reel = await insertPost(app.db, author.id, {
        created_at,
        post_type: 'reel',
        media_type: 'video',
        category_primary,
        category_secondary,
      });
      // For You and Following expect all 90 reels, as ada follows both authors. A missing second
      // category falls back to the first, which the Set then drops as a duplicate.
      for (const category of new Set(['For You', 'Following', category_primary, category_secondary ?? category_primary]))
        reels.set(category, (reels.get(category) ?? new Set()).add(reel));
      // Hidden posts share the timestamps of the visible ones, so they fall inside the windows
      // that the feed reads instead of sitting at one end.
      for (const hidden of [muted, blocked])
        for (const post_type of ['feed', 'reel'])
          await insertPost(app.db, hidden.id, { created_at, post_type, category_primary: 'Science' });
    }
    // More than a page of consecutive posts by a test account, at the top of the feed.
    for (let index = 0; index < 40; index += 1) await insertPost(app.db, robot.id, { created_at: start + 999_000 });
  });

  // Follows nextCursor until it is empty and returns the ids in the order served. The path must
  // already contain a query string, because the cursor is appended with an ampersand.
  async function readAll(path: string, list: 'posts' | 'reels'): Promise<string[]> {
    const ids: string[] = [];
    let cursor = '';
    // Sixty pages of 7 hold 420 posts, far more than the fixtures need, so a cursor that never
    // ends becomes a failure instead of an endless loop.
    for (let page = 0; page < 60; page += 1) {
      const { data } = await app.api(`GET ${path}&cursor=${encodeURIComponent(cursor)}`, ada);
      ids.push(...data[list].map((post: { id: string }) => post.id));
      if (!data.nextCursor) return ids;
      cursor = data.nextCursor;
      // Published after every page that has a successor, by a followed author and at the current
      // time. These posts land above the cursor, where a feed paged by offset would shift and
      // repeat rows.
      for (const post_type of ['feed', 'reel'])
        await insertPost(app.db, obi.id, { post_type, created_at: Date.now(), category_primary: 'Science' });
    }
    throw new Error('The feed has no end.');
  }
  /** Ignores the posts that earlier tests published while paging. */
  const expectOnce = (read: string[], expected: Set<string> | undefined) => {
    // A post served on two pages makes the set smaller than the list.
    expect(new Set(read).size).toBe(read.length);
    // If a category has no expected set, the filter leaves an empty set, which does not equal
    // undefined, so a mistyped category fails too.
    expect(new Set(read.filter((id) => expected?.has(id)))).toEqual(expected);
  };

  // All three variants expect the same 90 posts, since both visible authors are followed. Ranking
  // may change the order but must not lose or repeat a post.
  test.each(['tab=foryou', 'tab=foryou&ranked=1', 'tab=following'])('Home, %s', async (query) => {
    const read = await readAll(`/api/posts/feed?limit=7&${query}`, 'posts');
    expectOnce(read, home);
    // expectOnce ignores unknown ids, so this query looks for what should not be there: reels, and
    // posts by the muted, blocked or test account. Posts that obi published while paging pass.
    const strangers = await app.db.list(
      `SELECT 1 FROM posts p JOIN users u ON u.id = p.author_id WHERE p.id IN (SELECT value FROM json_each(?))
       AND (p.post_type = 'reel' OR u.username NOT IN ('obi', 'eve'))`,
      JSON.stringify(read),
    );
    expect(strangers).toEqual([]);
  });

  // Science expects 45 reels: 30 by first category, plus 15 that have it only as second category.
  // Military expects 30.
  test.each(['For You', 'Following', 'Science', 'Military'])('reels, %s', async (category) => {
    const read = await readAll(`/api/reels?limit=7&category=${encodeURIComponent(category)}`, 'reels');
    expectOnce(read, reels.get(category));
  });

  test('a guest gets a full page without test accounts, and an empty Following tab', async () => {
    // The requested 500 is cut to the maximum of 50. The 40 posts of the test account are newer
    // than the fixtures, so filtering them after a plain read of 50 would leave the page short.
    const { data } = await app.api('GET /api/posts?limit=500');
    const postIds = data.posts.map((post: { id: string }) => post.id);
    expect(postIds).toHaveLength(50);
    // A test account has no public handle, so the check looks for the placeholder instead of
    // test_x.
    expect(data.posts.some((post: HomeFeedPage['posts'][0]) => post.creator.username === '@creator')).toBe(false);
    // Even with a well-formed cursor, a guest gets the end of the list here and no error.
    expect((await app.api('GET /api/posts/feed?tab=following&cursor=5~x')).data).toEqual({
      feedType: 'following',
      count: 0,
      nextCursor: null,
      posts: [],
    });
    // Tab names are matched exactly, including case.
    expect((await app.api('GET /api/posts/feed?tab=Following')).error).toMatchObject({
      code: 'INVALID_FEED_TAB',
      message: 'Invalid Home feed tab.',
    });
  });
});

describe('a page of the Home feed', () => {
  const app = createTestApp();

  test('pending posts keep their order, deleted ones are skipped and the boundary does not move', async () => {
    // ids[0] is the oldest post, at 1000, and ids[5] the newest, at 1005. The oldest one is then
    // hidden by the reader.
    const [ada, obi] = [await app.person('ada'), await app.person('obi')];
    const ids: string[] = [];
    for (let index = 0; index < 6; index += 1) ids.push(await insertPost(app.db, obi.id, { created_at: 1000 + index }));
    const hide = { event: 'feed_not_interested', entityId: ids[0] };
    expect((await app.api('POST /api/retention/event', { ...ada, body: hide })).data).toEqual({ recorded: true });

    const plain = (await app.api('GET /api/posts/feed', ada)).data;
    expect(plain.posts.map((post: { id: string }) => post.id)).toEqual(ids.slice(1).reverse());

    // With limit 2 the ranked window takes 6 rows, which is all of them. The hidden post drops
    // out, two are served and three stay pending. The boundary is still the hidden post at 1000,
    // because it was the last row read.
    const first = (await app.api('GET /api/posts/feed?limit=2&ranked=1', ada)).data;
    expect(first).toMatchObject({ feedType: 'foryou', count: 2 });
    // The first three characters are a prefix, and the rest is JSON in base64url.
    const { createdAt, id, pendingIds } = JSON.parse(Buffer.from(first.nextCursor.slice(3), 'base64url').toString());
    expect([createdAt, id, pendingIds.length]).toEqual([1000, ids[0], 3]);

    // Deleting a pending post between the requests shows that pending ids are checked again when
    // served. Two of the three remain, in ranked order, and the cursor shrinks to the plain
    // boundary.
    await app.db.change("UPDATE posts SET status = 'deleted' WHERE id = ?", pendingIds[0]);
    const second = (await app.api(`GET /api/posts/feed?limit=2&cursor=${first.nextCursor}`, ada)).data;
    expect(second.posts.map((post: { id: string }) => post.id)).toEqual(pendingIds.slice(1));
    expect(second.nextCursor).toBe(`1000~${ids[0]}`);

    // Reading ids alone takes a window of exactly 4. One post is deleted by now, so the four
    // newest live ones end at ids[1], at 1001.
    const ranked = (await app.api('GET /api/posts/feed?limit=4&ranked=1&idsOnly=1', ada)).data;
    expect(ranked).toEqual({ feedType: 'foryou', count: 4, nextCursor: `1001~${ids[1]}`, rankedIds: expect.any(Array) });
  });

  test('Following is complete whether the followed posts are near the top of the feed or far down', async () => {
    const fresh = createTestApp();
    const [reader, stranger] = [await fresh.person('reader'), await fresh.person('stranger')];
    const expected: string[] = [];
    // Followed posts lie at 90, 88, 20 and 10, and the one at 89 is muted. Ten posts by a stranger
    // fill the gap from 50 to 59.
    for (const [index, created_at] of [90, 89, 88, 20, 10].entries()) {
      const author = await fresh.person(`author${index}`);
      await follow(fresh, reader, author);
      const id = await insertPost(fresh.db, author.id, { created_at });
      if (index === 1) await fresh.db.muteUser(reader.id, author.id);
      else expected.push(id);
    }
    for (let created_at = 50; created_at < 60; created_at += 1) await insertPost(fresh.db, stranger.id, { created_at });

    // Limit 2 must step over the muted post, limit 3 must reach past the stranger's ten posts to
    // 20, and limit 5 returns all four.
    for (const limit of [2, 3, 5]) {
      const { posts } = (await fresh.api(`GET /api/posts/feed?tab=following&limit=${limit}`, reader)).data;
      expect(posts.map((post: { id: string }) => post.id)).toEqual(expected.slice(0, limit));
    }
  });

  test('feeds whose ranking fails are served newest first', async () => {
    const fresh = createTestApp();
    const eve = await fresh.person('eve');
    const paths: [path: string, list: 'posts' | 'reels', post_type: string][] = [
      ['/api/posts?ranked=1', 'posts', 'feed'],
      ['/api/reels?category=', 'reels', 'reel'],
    ];
    // In the order of the paths: a failed Home ranking is logged as a warning, a failed reels
    // ranking as an error. The mocks also keep the expected messages out of the test output.
    const logs = [vi.spyOn(console, 'warn').mockReturnValue(), vi.spyOn(console, 'error').mockReturnValue()];
    for (const [index, [path, list, post_type]] of paths.entries()) {
      const older = await insertPost(fresh.db, eve.id, { post_type, created_at: 1 });
      const newer = await insertPost(fresh.db, eve.id, { post_type, created_at: 2 });
      const ids = async () => (await fresh.api(`GET ${path}`, eve)).data[list].map((post: { id: string }) => post.id);
      // With equal scores, the item later in the window ranks higher.
      if (index === 0) expect(await ids()).toEqual([older, newer]);
      // Ranking needs this table. The second round finds it already gone, hence IF EXISTS, which
      // is also why the ranked order is checked in the first round alone.
      await fresh.db.db.exec('DROP TABLE IF EXISTS user_interest_profiles');
      expect(await ids()).toEqual([newer, older]);
      expect(logs[index]).toHaveBeenCalledOnce();
    }
    for (const log of logs) log.mockRestore();
  });

  test('a post lists the newest likers who are mutual follows of the reader', async () => {
    // This reuses the suite's app, where earlier posts date from 1000 to 1005. The two posts below
    // are newer and so come first.
    const me = await app.person('me');
    const author = await app.person('author', { display_name: 'Amara Obi' });
    const postId = await insertPost(app.db, author.id, {
      created_at: Date.now() - 90_000,
      poll_json: '{"question":"Q","options":["a","b"]}',
      is_ecommerce: 1,
      ecommerce_price_kobo: 150,
      tipped_amount_kobo: 250,
      likes_count: 5,
    });
    const likers = [];
    // The index is the time of the like. All five follow the reader, who follows back everyone but
    // fan, the latest of them to like.
    for (const [index, name] of ['one', 'two', 'three', 'four', 'fan'].entries()) {
      const liker = await app.person(name);
      await follow(app, liker, me);
      if (name !== 'fan') await follow(app, me, liker);
      await app.db.change('INSERT INTO post_likes (post_id, user_id, created_at) VALUES (?, ?, ?)', postId, liker.id, index);
      likers.push({ id: liker.id, name, avatar: '' });
    }
    // The reader's own like is the newest of all. It sets isLikedByMe but must not appear in
    // likedBy.
    await app.db.change('INSERT INTO post_likes (post_id, user_id, created_at) VALUES (?, ?, 9)', postId, me.id);

    // Fewer likes than mutual follows, which takes the other branch of the query.
    const quiet = await insertPost(app.db, author.id, { created_at: 5000, likes_count: 2 });
    // One mutual follow and fan, so a single name is expected.
    for (const liker of [likers[0], likers[4]])
      await app.db.change('INSERT INTO post_likes (post_id, user_id, created_at) VALUES (?, ?, 1)', quiet, liker?.id ?? '');

    const [post, quietPost] = (await app.api('GET /api/posts/feed', me)).data.posts;
    expect(quietPost).toMatchObject({ id: quiet, likedBy: [likers[0]] });
    // The whole record is compared, so a new field with a value fails here until it is added. The
    // 90 seconds of age become 1m, 250 kobo become 2.5, and likes shows the stored 5 although six
    // like rows exist.
    expect(post).toEqual({
      id: postId,
      creator: {
        id: author.id,
        name: 'Amara Obi',
        username: '@author',
        avatar: '',
        videoAvatarUrl: null,
        isVerified: false,
        location: '',
        bio: '',
        followers: '0',
        totalTipped: 2.5,
      },
      caption: '',
      mediaUrls: [],
      likes: 5,
      likedBy: [likers[3], likers[2], likers[1]],
      isLikedByMe: true,
      commentsCount: 0,
      shares: 0,
      tippedAmount: 2.5,
      location: '',
      timestamp: '1m ago',
      category: 'General',
      poll: { question: 'Q', options: ['a', 'b'] },
      mediaType: 'image',
      isVideo: false,
      aspectRatio: 0.5625,
      allowSoundReuse: false,
      isEcommerce: true,
      ecommercePrice: '1.5',
      repostsCount: 0,
      isRepost: false,
      isQuote: false,
    });
    expect((await app.api('GET /api/posts/feed')).data.posts[0]).toMatchObject({ id: postId, likedBy: [], isLikedByMe: false });
  });
});

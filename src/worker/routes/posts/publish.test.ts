/*
 * Tests publishing through the API, from the cleaning of input to the stored row, and reading the
 * post back. The tests share one database and the authors `ada` and `eve`, so each uses post ids
 * of its own. Some compare the response, others read the row directly, since the response shows
 * only part of what is stored. The last test changes the `posts` table so that publishing fails
 * afterwards, and therefore has to stay last.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { handleHttpRequest } from '../../http.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';

describe('publishing', () => {
  const { api, person, db, database, env } = createTestApp();
  let ada: TestPerson;
  let eve: TestPerson;
  beforeAll(async () => {
    ada = await person('ada', { bio: 'Paints.' });
    eve = await person('eve');
  });

  // The path names both the author and the post, the two things that the ownership check compares.
  const media = (id: string, file = '0-a.png', who = ada) => `/api/posts/media/users/${who.id}/${id}/${file}`;
  // `body` is spread last, so a test can override the id or the media. By default the media
  // belongs to `who`, which keeps ownership from failing by accident.
  const publish = (id: string, body: object = {}, who = ada) =>
    api('POST /api/posts', { token: who.token, body: { id, mediaUrls: [media(id, '0-a.png', who)], ...body } });
  const row = (id: string) => db.first('SELECT * FROM posts WHERE id = ?', id);

  test('stores the post and returns it with its author', async () => {
    const url = `http://app.test${media('post_1')}`;
    // The id is expected back without its surrounding spaces. The other fields each break or
    // stretch one rule, so that a single request shows how input is trimmed, cut, converted or
    // dropped.
    const { status, data } = await publish(' post_1 ', {
      mediaUrls: [` ${url} `, '', null],
      posterUrl: media('post_1', '10-poster.jpg'),
      caption: ` ${'é'.repeat(5000)}`,
      category: 'c'.repeat(100),
      categories: [' Art ', '', 7, 'Third'],
      location: 42,
      audioTrack: { title: 'Song', artist: 'Obi' },
      taggedUsers: Array(60).fill({ id: 'usr_1', bio: 'x'.repeat(500) }),
      poll: { question: ' Who? ', options: [' A ', '', 5, ...'BCDEFG'] },
      isEcommerce: 'yes',
      ecommercePrice: '₦1,500.50',
      aspectRatio: '10',
      videoWidth: 20_000,
      videoHeight: 1920.5,
      durationSeconds: 12.5,
      allowSoundReuse: true,
    });
    expect([status, data]).toEqual([
      201,
      {
        id: 'post_1',
        postType: 'feed',
        status: 'published',
        mediaUrls: [url],
        mediaType: 'image',
        category: 'c'.repeat(80),
        categories: ['Art', '7'],
        creator: {
          id: ada.id,
          name: 'ada',
          username: '@ada',
          avatar: '',
          videoAvatarUrl: '',
          isVerified: false,
          location: '',
          bio: 'Paints.',
          followers: '0',
          totalTipped: 0,
        },
      },
    ]);
    const stored = await row('post_1');
    // The caption keeps its leading space and is cut to 5,000 characters, so 4,999 of the letters
    // remain. The price text becomes 1500.50 × 100 = 150,050 kobo. The ratio is capped at 3 and
    // the width at 16,384, but a fractional height is dropped. The numeric poll option is skipped,
    // unlike the numeric category, and `G` falls beyond the six options allowed.
    expect(stored).toMatchObject({
      author_id: ada.id,
      caption: ` ${'é'.repeat(4999)}`,
      poster_url: media('post_1', '10-poster.jpg'),
      location: '42',
      music_title: 'Song',
      audio_track_json: '{"title":"Song","artist":"Obi"}',
      poll_json: '{"question":"Who?","options":["A","B","C","D","E","F"]}',
      ecommerce_price_kobo: 150_050,
      aspect_ratio: 3,
      video_width: 16_384,
      video_height: null,
      duration_seconds: 12.5,
      allow_sound_reuse: 1,
      surface: 'home',
    });
    expect(JSON.parse(String(stored?.tagged_users_json))).toHaveLength(50);
  });

  // The columns are id, number of media, extra body and expected row. Without an explicit type,
  // the prefix `reel_` makes a video reel with a ratio of 9/16 = 0.5625, whereas `status_` alone
  // still gives a feed post. `1e999` overflows to infinity and is stored as null. A price counts
  // only together with `isEcommerce`, and several media make a carousel whatever `mediaType` says.
  test.each([
    ['reel_1', 1, {}, { post_type: 'reel', media_type: 'video', category_primary: 'General', categories_json: '[]', aspect_ratio: 0.5625 }],
    ['reel_2', 1, { categories: ['General', 'NCB', 'Science', 'Military'] }, { category_primary: 'NCB', category_secondary: 'Science' }],
    ['reel_3', 1, { postType: 'status', mediaType: 'video' }, { post_type: 'status', media_type: 'video' }],
    [
      'status_1',
      1,
      { ecommercePrice: 5, durationSeconds: '1e999' },
      { post_type: 'feed', ecommerce_price_kobo: 0, duration_seconds: null },
    ],
    ['post_many', 11, { mediaType: 'video' }, { media_type: 'carousel' }],
  ])('%s with %i media and %j', async (id, count, body, expected) => {
    expect((await publish(id, { ...body, mediaUrls: Array(count).fill(media(id)) })).status).toBe(201);
    const stored = await row(id);
    expect(stored).toMatchObject(expected);
    // Repeated URLs are not merged, so one URL sent 11 times is stored 10 times.
    expect(JSON.parse(String(stored?.media_urls_json))).toHaveLength(Math.min(count, 10));
  });

  test('accepts only media uploaded by this author for this post, whatever the Host header says', async () => {
    const id = 'post_own';
    // The entries cover another author, another post, another host, a path that climbs out with
    // `..`, and a value that is not text. The `http:evil.test/..` and backslash forms need care:
    // resolved against an http base, they fold into the author's own media path, so checking only
    // the resolved path would accept them.
    const foreign = [
      media(id, '0-a.png', eve),
      media('post_other'),
      `https://evil.test${media(id)}`,
      `${media(id, '..')}/../x/0-a.png`,
      `//evil.test${media(id)}`,
      `http:evil.test/..${media(id)}`,
      `\\evil.test/..${media(id)}`,
      { url: media(id) },
    ];
    for (const url of foreign) {
      // A valid URL comes first, so one bad entry must reject the whole list. The URL is part of
      // the comparison to show which case failed.
      expect([url, (await publish(id, { mediaUrls: [media(id), url] })).error?.code]).toEqual([url, 'MEDIA_OWNERSHIP_MISMATCH']);
    }
    expect((await publish(id, { posterUrl: 'https://evil.test/a.png' })).error?.code).toBe('POSTER_OWNERSHIP_MISMATCH');
    expect((await publish(id, { posterUrl: 'http://[' })).error?.code).toBe('INVALID_POSTER_URL');
    expect((await publish(id, { mediaUrls: ['http://['] })).error?.code).toBe('INVALID_MEDIA_URL');
    // The request and its media URL agree on the host, so comparing the two with each other would
    // find nothing wrong.
    const claimed = new Request('http://evil.test/api/posts', {
      method: 'POST',
      headers: { Authorization: `Bearer ${ada.token}` },
      body: JSON.stringify({ id, mediaUrls: [`http://evil.test${media(id)}`] }),
    });
    expect((await handleHttpRequest(claimed, env)).status).toBe(403);
    // None of the rejected attempts may leave a row behind.
    expect(await row(id)).toBeNull();
  });

  test('limits the size of fields that every reader downloads', async () => {
    // With its JSON wrapping, this text comes to more than 16 KiB. The nested array has only 8,000
    // characters but must be refused as well.
    const long = 'x'.repeat(16 * 1024);
    for (const body of [
      { audioTrack: { long } },
      { seriesInfo: [long] },
      { seriesInfo: JSON.parse(`${'['.repeat(4000)}${']'.repeat(4000)}`) },
      { taggedUsers: Array(4).fill(long) },
      { mediaUrls: [long] },
      { posterUrl: long },
      { posterUrl: `${media('post_big')}?${long}` },
      { mediaUrls: [`${media('post_big')}?${'x'.repeat(2048)}`] },
    ]) {
      expect((await publish('post_big', body)).error?.code).toBe('INVALID_PAYLOAD');
    }
    // An overlong category is cut to 80 characters, where the fields above reject the request.
    await publish('post_big', { categories: [long] });
    expect(JSON.parse(String((await row('post_big'))?.categories_json))).toEqual(['x'.repeat(80)]);
  });

  test.each([
    [{ id: 'x_1' }, 'INVALID_POST_ID'],
    [{ id: `post_${'x'.repeat(101)}` }, 'INVALID_POST_ID'],
    [[], 'INVALID_POST_ID'],
    ['not JSON', 'INVALID_PAYLOAD'],
    [{ id: 'post_2', mediaUrls: ['  '] }, 'MEDIA_REQUIRED'],
  ])('rejects %j with %s', async (body, code) => {
    // Calls the API directly, because `publish` would add a valid id and could not send a body
    // that is not an object.
    expect((await api('POST /api/posts', { token: ada.token, body })).error?.code).toBe(code);
  });

  test('a poll needs a question and two options', async () => {
    // The blank option does not count, which leaves one.
    expect((await publish('post_poll', { poll: { question: 'Who?', options: ['A', ' '] } })).error?.code).toBe('INVALID_POLL');
  });

  test('50 concurrent publishes of one id create one post, and another author gets a conflict', async () => {
    const responses = await Promise.all(Array.from({ length: 50 }, () => publish('post_race')));
    // Exactly one request creates the post. The other 49 succeed with a 200, so a client can
    // safely repeat a publish whose answer it lost.
    expect(responses.filter(({ status }) => status === 201)).toHaveLength(1);
    const repeated = responses.filter(({ status }) => status === 200).map(({ data }) => data);
    expect(repeated).toEqual(Array(49).fill({ id: 'post_race', status: 'published', alreadyPublished: true }));
    // Eve sends media of her own, so the conflict comes from the id and not from the ownership
    // check.
    expect((await publish('post_race', {}, eve)).error?.code).toBe('POST_ID_CONFLICT');

    await db.change(`UPDATE posts SET status = 'deleted' WHERE id = 'post_race'`);
    // Publishing again does not revive a deleted post; the answer carries its stored status.
    expect((await publish('post_race', { poll: {} })).data.status).toBe('deleted');
  });

  test('qualifies the pending referral of a running campaign', async () => {
    const now = Date.now();
    // Each pair is a start and an end. A 0 stands for no limit, so `open` qualifies although its
    // end would lie in the past; `over` ended a millisecond ago and `later` has not begun.
    const campaigns = { open: [0, 0], running: [now - 9000, now + 90_000], over: [0, now - 1], later: [now + 90_000, null] };
    await db.change(
      `INSERT INTO growth_participants (id, user_id, status, participant_type) VALUES ('p', ?, 'active', 'supporter')`,
      eve.id,
    );
    for (const [id, [start = null, end = null]] of Object.entries(campaigns)) {
      await db.change(`INSERT INTO growth_campaigns (id, status, starts_at, ends_at) VALUES (?, 'active', ?, ?)`, id, start, end);
      // `?1` fills both the attribution id and the campaign id, so the ids read back below name
      // the campaigns.
      await db.change(
        `INSERT INTO growth_attributions (id, campaign_id, participant_id, referred_user_id, status, attributed_at) VALUES (?1, ?1, 'p', ?2, 'pending', 1)`,
        id,
        ada.id,
      );
    }
    await publish('post_referred');
    const qualified = await db.list(`SELECT id FROM growth_attributions WHERE status = 'qualified' ORDER BY id`);
    expect(qualified).toEqual([{ id: 'open' }, { id: 'running' }]);
  });

  test('a post is found by its id until it is deleted', async () => {
    await publish('post_found', { caption: 5 });
    // Sent without a token, so a visitor can read the post and the bookmark flag is false.
    const { data } = await api('GET /api/posts/post_found');
    expect(data).toEqual({
      id: 'post_found',
      authorId: ada.id,
      caption: '5',
      mediaUrls: [media('post_found')],
      createdAt: (await row('post_found'))?.created_at,
      post: expect.objectContaining({ id: 'post_found', caption: '5', postType: 'feed', isBookmarkedByMe: false }),
    });
    await db.change(`UPDATE posts SET status = 'deleted' WHERE id = 'post_found'`);
    expect((await api('GET /api/posts/post_found')).error?.message).toBe('Post not found.');
    // The trailing slash matches no route and does not fall through to publishing.
    expect((await api('POST /api/posts/', ada)).error?.message).toBe('Route not found: POST /api/posts/');
  });

  test('writes only the columns that the database has, and fails if a required one is missing', async () => {
    // Publishing has to adapt to the table as it is: the poll is left out without an error, and
    // the added `creator_id` is filled with the author.
    database.engine.exec('ALTER TABLE posts DROP COLUMN poll_json; ALTER TABLE posts ADD COLUMN creator_id TEXT');
    expect((await publish('post_old', { poll: { question: 'Who?', options: ['A', 'B'] } })).status).toBe(201);
    expect(await row('post_old')).toMatchObject({ creator_id: ada.id });
    // Unlike `poll_json`, `updated_at` is required, so hiding it under another name must stop the
    // publish.
    database.engine.exec('ALTER TABLE posts RENAME COLUMN updated_at TO changed_at');
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { status, error } = await publish('post_never');
    // Restored before the assertion, so a failure there does not leave `console.error` silenced.
    log.mockRestore();
    expect([status, error?.message]).toEqual([500, 'Posts schema is not ready for publishing; required columns are missing.']);
  });
});

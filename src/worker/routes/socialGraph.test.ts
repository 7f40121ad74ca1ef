/*
 * Runs the social routes end to end: follows, referrals, blocks, search, suggestions, contacts and
 * reports. The tests share one database with ada and obi in it, and people added by one test
 * remain for the next. The expected search results therefore depend on the order of the tests.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { LOGO_URL } from '../../shared/logo.ts';
import { createTestApp } from '../testing/api.ts';
import { insertPost } from '../testing/posts.ts';

describe('the social graph', async () => {
  const { api, person, db } = createTestApp();
  const ada = await person('ada', { display_name: 'Ada Obi', email: 'ada@example.org' });
  const obi = await person('obi', { display_name: 'Obi', phone_number: '+2348012345678' });
  const follow = async (who = obi, whom = ada.id) => (await api(`POST /api/social/${whom}/follow`, who)).data;
  // One test fixes `Date.now`, and the later ones need the real clock again.
  afterEach(() => {
    vi.restoreAllMocks();
  });

  test('a follow counts and notifies once, and a new follow replaces the notification', async () => {
    const notifications = async () => (await api('GET /api/notifications', ada)).data;
    // The same follow is sent twice at once, by id and by handle. Both calls report success, but
    // only one may report that it created the follow.
    const both = await Promise.all([follow(), follow(obi, '@Ada')]);
    expect(both.map(({ following, created }) => [following, created]).sort()).toEqual([
      [true, false],
      [true, true],
    ]);
    const [first, ...others] = await notifications();
    expect(others).toEqual([]);
    // `first` was fetched before this, so the last comparison also shows that the new notification
    // does not inherit the read state.
    await api('POST /api/notifications/read-all', ada);
    // Fixes the clock one second later, so that the new `createdAt` can be compared exactly.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000);
    expect((await api(`DELETE /api/social/${ada.id}/follow`, obi)).data).toEqual({ following: false });
    await follow(obi, 'ada');
    expect(await notifications()).toEqual([{ ...first, id: expect.any(String), createdAt: Date.now() }]);

    expect((await api('GET /api/social/obi/counts', ada)).data).toEqual({ followers: 0, following: 1 });
    // A negative offset starts at the first follower.
    expect((await api('GET /api/social/me/followers?offset=-5', ada)).data).toMatchObject([
      { id: obi.id, username: 'obi', is_verified: 0, created_at: expect.any(Number) },
    ]);
    expect((await api('GET /api/social/ada/followers?offset=1', obi)).data).toEqual([]);
    expect((await api('GET /api/social/obi/following', ada)).data).toMatchObject([{ id: ada.id }]);
  });

  test('a follow qualifies the pending referral of the follower', async () => {
    const ike = await person('ike');
    await db.change("INSERT INTO growth_campaigns (id, status) VALUES ('open', 'active'), ('over', 'ended')");
    await db.change("INSERT INTO growth_participants VALUES ('p1', ?1, 'active', 'supporter'), ('p2', ?1, 'active', 'staff')", ada.id);
    // Only a1 can qualify: a2 belongs to the ended campaign, and a3 to p2, whose last column is
    // 'staff' instead of 'supporter'.
    for (const [id, campaign, participant] of [
      ['a1', 'open', 'p1'],
      ['a2', 'over', 'p1'],
      ['a3', 'open', 'p2'],
    ] as const) {
      await db.change("INSERT INTO growth_attributions VALUES (?, ?, ?, ?, 'pending', 1)", id, campaign, participant, ike.id);
    }
    await follow(ike);
    const rows = await db.list('SELECT id FROM growth_attributions WHERE status = ?', 'qualified');
    expect(rows).toEqual([{ id: 'a1' }]);
  });

  test('a block removes both follows, is visible only to the blocker, and is removed by id', async () => {
    const eve = await person('eve');
    await follow(eve, obi.id);
    await follow(obi, eve.id);
    await api('POST /api/social/eve/mute', obi);
    await api('POST /api/social/eve/block', obi);
    const relationship = async (who: typeof eve, whom: string) => (await api(`GET /api/social/relationship/${whom}`, who)).data;
    const none = { following: false, followsYou: false, blocked: false, muted: false };
    // Both follows are gone, while the mute stays beside the block.
    expect(await relationship(obi, 'eve')).toEqual({ ...none, blocked: true, muted: true });
    // Eve is not told about the block here, although her attempt to follow obi is refused.
    expect(await relationship(eve, 'obi')).toEqual(none);
    expect((await api('POST /api/social/obi/follow', eve)).error?.code).toBe('RELATIONSHIP_RESTRICTED');
    // Obi is hidden from eve, but ada still matches through her display name "Ada Obi".
    expect((await api('GET /api/social/search?q=obi', eve)).data.map(({ id }: { id: string }) => id)).toEqual([ada.id]);

    await api('DELETE /api/social/eve/block', obi);
    // The handle in the path above removed nothing, since this route compares ids only.
    expect((await relationship(obi, 'eve')).blocked).toBe(true);
    await api(`DELETE /api/social/${eve.id}/block`, obi);
    await api(`DELETE /api/social/${eve.id}/mute`, obi);
    expect(await relationship(obi, 'eve')).toEqual(none);
  });

  test('search returns the exact handle first, and only public fields', async () => {
    // After trimming, one letter is left, which is too short to search for, although it occurs in
    // "ada".
    expect((await api('GET /api/social/search?q=%20a%20', obi)).data).toEqual([]);
    const inline = `data:image/png;base64,${'A'.repeat(400)}`;
    const obioma = await person('obioma', { avatar_url: inline, bio: 'Hi' });
    const found = (await api('GET /api/social/search?q=obi&limit=9', await person('reader'))).data;
    // Obi matches the handle exactly, obioma by its beginning and ada only by her display name.
    expect(found.map(({ username }: { username: string }) => username)).toEqual(['obi', 'obioma', 'ada']);
    // `toEqual` compares the whole object, so an added field such as an e-mail address would fail
    // here. The inline picture is replaced by a URL.
    expect(found[1]).toEqual({
      id: obioma.id,
      username: 'obioma',
      name: 'obioma',
      avatar: expect.stringContaining(`http://app.test/api/avatars/${obioma.id}?v=`),
      bio: 'Hi',
      isVerified: false,
    });
  });

  test('search ignores the case of accented letters too', async () => {
    const { id } = await person('sade', { display_name: 'Ṣadé Ọlá' });
    // The texts cover the full name, its last word in capitals and a part from inside "Ṣadé".
    for (const text of ['ṣadé ọlá', 'ỌLÁ', 'ADÉ']) {
      expect((await api(`GET /api/social/search?q=${encodeURIComponent(text)}`, obi)).data).toMatchObject([{ id }]);
    }
    // In upper case "ŉ" becomes two characters, so this text doubles from 40 to 80. The search
    // must still answer with an empty list.
    expect((await api(`GET /api/social/search?q=${encodeURIComponent('ŉ'.repeat(40))}`, obi)).data).toEqual([]);
  });

  test('suggestions and contacts omit followed, muted and dismissed users', async () => {
    const zik = await person('zik', { phone_number: '+2348099999999', avatar_url: 'https://pictures.example/z.png?size=1' });
    const uche = await person('uche', { phone_number: '+2348088888888', avatar_url: 'data:image/png;base64,AAAA' });
    const newcomer = await person('newcomer', { avatar_url: LOGO_URL });
    const me = await person('me');
    await db.change('UPDATE users SET phone_verified = 1');
    const suggested = async () => (await api('GET /api/social/discovery/people-you-may-love?limit=30', me)).data;
    // Fetches the suggestions anew on each call, so a card shows the current state.
    const cardOf = async (user: { id: string }) => (await suggested()).find(({ id }: { id: string }) => id === user.id);
    const card = await cardOf(zik);
    expect(card).toMatchObject({ bannerUrl: null, themePreset: 'default', mutualCount: 0, subscriptionTier: 'free' });
    // The picture's URL already has a query, so the extra parameter is joined with "&" and the
    // existing one is kept.
    expect(card.avatar).toMatch(/^https:\/\/pictures\.example\/z\.png\?size=1&profile=\d+$/);
    // Other lists send these two URLs as well, and the browser should download the pictures once.
    expect((await cardOf(uche)).avatar).toMatch(/\?v=[\w-]+$/);
    expect((await cardOf(newcomer)).avatar).toBe(LOGO_URL);
    await api('POST /api/social/discovery/dismiss/zik', me);
    expect((await suggested()).some(({ id }: { id: string }) => id === zik.id)).toBe(false);

    const match = (phoneNumbers: unknown) => api('POST /api/social/discovery/contacts', { ...me, body: { phoneNumbers } });
    // The first and third entries are the same number in two notations, and 7 is not even text.
    // The five entries give two cards, without repeats or an error.
    const numbers = ['00234 808-888-8888', '+2348099999999', '+2348088888888', '08099999999', 7];
    // Zik is still found here, so a dismissal affects the suggestions but not the contacts.
    expect((await match(numbers)).data).toMatchObject([
      { id: uche.id, followerCount: 0, mutualInfo: 'From your contacts', location: '' },
      { id: zik.id },
    ]);
    // Without the dashes this would be zik's number, but an entry of such length is not matched.
    expect((await match([`+234${'-'.repeat(100_000)}8099999999`])).data).toEqual([]);
    await follow(me, zik.id);
    // Here uche mutes the caller, not the reverse, and that also removes uche from the caller's
    // contacts.
    await api(`POST /api/social/${me.id}/mute`, uche);
    expect((await match(numbers)).data).toEqual([]);
    expect((await match('x')).error?.message).toBe('phoneNumbers must be an array.');
    expect((await match(Array(51).fill(1))).error?.message).toBe('Select no more than 50 contacts at a time.');
  });

  test('posts, comments and people can be reported, each once', async () => {
    const post = await insertPost(db, ada.id);
    const hidden = await insertPost(db, ada.id, { status: 'deleted' });
    await db.change("INSERT INTO post_comments (id, post_id, author_id, body, created_at) VALUES ('cmt_1', ?, ?, 'hm', 1)", post, ada.id);
    // The spaces around the id must be trimmed for the content to be found, and the blank details
    // are stored as null.
    const report = (contentId: string, who = obi, reason = 'spam') =>
      api('POST /api/social/reports', { ...who, body: { contentId: ` ${contentId} `, reason, details: ' ' } });
    for (const id of [post, 'cmt_1', ada.id]) {
      // Two equal reports sent at once must not both count as new.
      const responses = await Promise.all([report(id), report(id)]);
      expect(responses.map(({ data }) => data.alreadyReported).sort()).toEqual([false, true]);
      expect((await report(id, ada)).error?.message).toBe('You cannot report your own content.');
    }
    // All the stored reports name ada as the creator, even the one about her profile, so
    // `DISTINCT` leaves one row.
    const rows = await db.list('SELECT DISTINCT creator_id, details, status FROM content_reports');
    expect(rows).toEqual([{ creator_id: ada.id, details: null, status: 'open' }]);
    expect((await report(hidden)).error).toMatchObject({ code: 'NOT_FOUND', message: 'This Reel is no longer available to report.' });
    expect((await report(post, obi, 'ugly')).status).toBe(400);
  });

  test.each([
    'GET /api/posts/creator/*/comments',
    'GET /api/social/relationship/*',
    'GET /api/social/*/followers',
    'GET /api/social/*/counts',
    'POST /api/social/*/follow',
    'POST /api/social/discovery/dismiss/*',
  ])('%s does not resolve e-mail addresses or phone numbers', async (route) => {
    // The routes share a database, so each run needs a caller with a new name.
    const caller = await person(`caller_${crypto.randomUUID().slice(0, 8)}`);
    const statuses = [];
    // The first two belong to ada and obi, who exist, so a 404 means that this kind of identifier
    // is refused, not that the person is missing.
    for (const identifier of ['ada@example.org', '+2348012345678', '@Ada', obi.id])
      statuses.push((await api(route.replace('*', encodeURIComponent(identifier)), caller)).status);
    expect(statuses).toEqual([404, 404, 200, 200]);
  });

  test.each([
    ['POST', '/nobody/follow', 404],
    ['POST', '/ada/follow', 400],
    ['DELETE', '/ada/follow', 400],
    ['POST', '/ada/block', 400],
    ['POST', '/ada/mute', 400],
    ['GET', '/me/counts/', 404],
  ])('%s %s returns %i for Ada and 401 without a session', async (method, path, status) => {
    expect((await api(`${method} /api/social${path}`, ada)).status).toBe(status);
    // The session is checked first, so guests get 401 even where a member would get 404.
    expect((await api(`${method} /api/social${path}`)).status).toBe(401);
  });
});

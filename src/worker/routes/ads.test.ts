/*
 * Checks the ads routes over HTTP against one app and database shared by both tests. The first
 * test inserts posts directly and reads them back through the content route, which covers order,
 * the cap of 50, fallbacks and a trailing slash. The second compares what members and guests get
 * from the wallet, funding and campaign routes.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../testing/api.ts';

const { api, person, db } = createTestApp();

test('lists a creator’s newest published posts for promotion', async () => {
  const ada = await person('ada', { avatar_url: `data:image/png;base64,${'A'.repeat(1000)}` });
  const insert = (id: string, status: string, columns: string, createdAt: number) =>
    db.change(
      `INSERT INTO posts (id, author_id, status, post_type, caption, poster_url, media_urls_json, created_at, updated_at) VALUES (?, ?, ?, ${columns}, ?, 1)`,
      id,
      ada.id,
      status,
      createdAt,
    );
  // These take created_at 0 to 49, and with the reel there are 51 published rows. The cap of 50
  // therefore drops post_0. Their media column is not valid JSON, which must give a null mediaUrl
  // and not an error.
  for (let index = 0; index < 50; index++) await insert(`post_${index}`, 'published', `'feed', NULL, NULL, 'broken'`, index);
  await insert('reel_1', 'published', `'reel', 'Dance', NULL, '["https://m.test/1.mp4"]'`, 100);
  // Newest of all, so it would come first if the status filter were missing.
  await insert('post_gone', 'deleted', `'feed', 'Gone', NULL, '[]'`, 200);

  const { content } = (await api('GET /api/ads/content/', ada)).data;
  expect(content).toHaveLength(50);
  expect(content[0]).toEqual({
    id: 'reel_1',
    title: 'Dance',
    type: 'reel',
    creatorName: 'ada',
    creatorUsername: '@ada',
    creatorAvatar: expect.stringContaining(`/api/avatars/${ada.id}?v=`),
    isVerified: false,
    views: 0,
    likesCount: 0,
    sharesCount: 0,
    mediaUrl: 'https://m.test/1.mp4',
  });
  expect(content[1]).toMatchObject({ id: 'post_49', title: 'Kelumi Content', type: 'post', mediaUrl: null });
});

test('funding and campaigns return 503 to members and 401 to guests', async () => {
  const ben = await person('ben');
  expect((await api('GET /api/ads/wallet', ben)).data).toMatchObject({ available: 0, accountingReady: false });
  const refused = { '/wallet/fund': 'ADVERT_WALLET_LEDGER_UNAVAILABLE', '/campaigns': 'AD_CAMPAIGNS_UNAVAILABLE' };
  for (const [path, code] of Object.entries(refused)) {
    expect(await api(`POST /api/ads${path}`, ben)).toMatchObject({ status: 503, error: { code } });
    expect((await api(`POST /api/ads${path}`)).status).toBe(401);
  }
  // Sent without a session: an unknown route answers guests with 404, not 401.
  expect((await api('DELETE /api/ads/campaigns')).error).toEqual({
    code: 'NOT_FOUND',
    message: 'Method DELETE on /api/ads/campaigns not supported',
  });
});

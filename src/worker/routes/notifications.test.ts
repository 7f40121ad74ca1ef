import { expect, test } from 'vitest';
import { notify } from '../../server/notify.ts';
import { createTestApp } from '../testing/api.ts';
import { insertPost } from '../testing/posts.ts';

test('notifications link to their post and comment, and only their recipient can mark or clear them', async () => {
  const { api, person, db } = createTestApp();
  const [ada, obi] = [await person('ada'), await person('obi')];
  const reel = await insertPost(db, ada.id, { id: 'reel_1', post_type: 'reel', poster_url: '/poster.jpg' });
  const post = await insertPost(db, ada.id, { media_urls_json: '["/first.jpg", "/second.jpg"]' });
  await db.change("INSERT INTO post_comments (id, post_id, author_id, body, created_at) VALUES ('cmt_1', ?, ?, 'hm', 1)", reel, ada.id);
  const notifyAda = (from: { id: string }, targetType: 'post' | 'reel' | 'comment' | 'profile', targetId: string) =>
    notify(db.db, { id: `n_${targetType}`, recipientId: ada.id, actorId: from.id, type: 'like', text: 'x', targetType, targetId });
  await notifyAda(obi, 'reel', reel);
  await notifyAda(obi, 'comment', 'cmt_1');
  await notifyAda(obi, 'post', post);
  await notifyAda({ id: 'usr_gone' }, 'profile', 'usr_gone');

  const list = async (query = '') => (await api(`GET /api/notifications${query}`, ada)).data;
  const byId = Object.fromEntries((await list()).map((record: { id: string }) => [record.id, record]));
  expect(byId).toMatchObject({
    n_reel: { postId: reel, commentId: null, isReel: true, mediaThumbnail: '/poster.jpg', isRead: false },
    n_comment: { postId: reel, commentId: 'cmt_1', isReel: true, mediaThumbnail: '/poster.jpg', targetId: 'cmt_1' },
    n_post: { postId: post, isReel: false, mediaThumbnail: '/first.jpg' },
    n_profile: { postId: null, mediaThumbnail: null, actor: null, text: 'x' },
  });
  expect(byId.n_reel.actor).toEqual({ id: obi.id, username: 'obi', name: 'obi', avatar: '/kelumi-logo.png', isVerified: false });
  expect(await list('?limit=0')).toHaveLength(1);

  const unread = async () => (await api('GET /api/notifications/unread-count', ada)).data.count;
  expect((await api('POST /api/notifications/n_reel/read', obi)).data).toEqual({ success: true });
  expect(await unread()).toBe(4);
  await api('POST /api/notifications/n_reel/read', ada);
  expect(await unread()).toBe(3);
  await api('POST /api/notifications/read-all', ada);
  expect(await unread()).toBe(0);
  await api('DELETE /api/notifications', obi);
  expect((await api('DELETE /api/notifications/', ada)).status).toBe(404);
  expect(await list()).toHaveLength(4);
  await api('DELETE /api/notifications', ada);
  expect(await list()).toEqual([]);
  expect((await api('GET /api/notifications/x')).error).toEqual({ code: 'UNAUTHORIZED', message: 'Authentication required.' });
});

test('merges repeated likes, keeps the newest 20 comments of a user, and hides them only from who blocked that user', async () => {
  const { api, person, db } = createTestApp();
  const [ada, obi, pest] = [await person('ada'), await person('obi'), await person('pest')];
  const post = await insertPost(db, ada.id);
  const act = (who: object, body: object) => api(`POST /api/posts/${post}/engagement`, { ...who, body });
  const shown = async () => {
    const list: { actor: { username: string }; type: string; isRead: boolean }[] = (await api('GET /api/notifications', ada)).data;
    expect((await api('GET /api/notifications/unread-count', ada)).data.count).toBe(list.filter(({ isRead }) => !isRead).length);
    return list.map(({ actor, type }) => `${actor.username} ${type}`);
  };
  await api('POST /api/social/ada/follow', obi);
  for (let round = 0; round < 22; round += 1) {
    for (const liked of [true, false]) await act(pest, { action: 'like', liked });
    await act(pest, { action: 'comment', text: 'Look at me' });
  }
  expect((await shown()).sort()).toEqual(['obi follow', ...Array(20).fill('pest comment'), 'pest like']);
  await api('POST /api/notifications/read-all', ada);
  await Promise.all([1, 2, 3].map(() => act(pest, { action: 'like', liked: true })));
  expect((await shown())[0]).toBe('pest like');

  await db.blockUser(pest.id, ada.id);
  expect(await shown()).toHaveLength(22);
  await db.blockUser(ada.id, pest.id);
  expect(await shown()).toEqual(['obi follow']);
});

test('works with the index of a later version, which replaces one more type', async () => {
  const { api, person, db } = createTestApp();
  const [ada, obi] = [await person('ada'), await person('obi')];
  const post = await insertPost(db, ada.id);
  await db.change('DROP INDEX idx_notifications_replaced');
  await db.change(`CREATE UNIQUE INDEX idx_notifications_replaced ON notifications (recipient_id, type, target_id, actor_id)
    WHERE type IN ('like', 'follow', 'comment')`);
  for (const text of ['First', 'Second'])
    expect((await api(`POST /api/posts/${post}/engagement`, { ...obi, body: { action: 'comment', text } })).error).toBeUndefined();
  expect((await api('GET /api/notifications', ada)).data).toHaveLength(1);
});

test('lively chats leave half of the list to everything else', async () => {
  const { api, person, db } = createTestApp();
  const ada = await person('ada');
  await api('POST /api/social/ada/follow', await person('obi'));
  for (const name of ['kemi', 'tayo', 'zara']) {
    const actor = await person(name);
    for (let n = 0; n < 20; n += 1)
      await notify(db.db, {
        id: `${name}_${n}`,
        recipientId: ada.id,
        actorId: actor.id,
        type: 'message',
        text: 'x',
        targetType: 'conversation',
        targetId: name,
      });
  }
  const types = (await api('GET /api/notifications', ada)).data.map(({ type }: { type: string }) => type);
  expect(types).toEqual([...Array(25).fill('message'), 'follow']);
});

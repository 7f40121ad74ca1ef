import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { MessageRecord } from '../../../shared/wire/messages.ts';
import { createMessagingApp, type MessagingApp, recordingRooms } from '../../testing/messages.ts';

describe('a conversation', () => {
  const rooms = recordingRooms();
  let app: MessagingApp;
  beforeAll(async () => {
    app = await createMessagingApp({ MESSAGING_ROOM: rooms });
  });
  afterAll(() => app.close());
  beforeEach(() => {
    rooms.published.length = 0;
  });

  const inboxRow = async () => (await app.api('GET /api/messages/conversations', app.obi)).data[0];

  test('is created once per pair, even when both users open it at the same time', async () => {
    const { api, person, ada, obi, conversationId } = app;
    const ike = await person('ike');
    const opened = await Promise.all([
      api(`POST /api/messages/conversations/${ike.id}`, ada),
      api(`POST /api/messages/conversations/${ada.id}`, ike),
    ]);
    expect(new Set(opened.map(({ data }) => data.id)).size).toBe(1);
    expect(opened.map(({ status, data }) => [status, data.created]).sort()).toEqual([
      [200, false],
      [201, true],
    ]);
    expect((await api(`POST /api/messages/conversations/${ada.id}`, obi)).data).toEqual({ id: conversationId, created: false });

    await app.db.change("UPDATE users SET status = 'suspended' WHERE id = ?", ike.id);
    for (const [id, status] of [
      [ada.id, 400],
      ['a%2Fb', 400],
      ['x'.repeat(129), 400],
      [ike.id, 404],
    ] as const) {
      expect([id, (await api(`POST /api/messages/conversations/${id}`, ada)).status]).toEqual([id, status]);
    }
  });

  test('counts messages as unread until the thread is read', async () => {
    const { api, ada, obi, conversationId, send, read } = app;
    const first = await send(ada, '  Good morning  ');
    const reaction = await send(ada, { type: 'status_reaction', replyToId: first.id });
    expect(reaction).toMatchObject({ text: ' ', type: 'status_reaction', mediaUrl: null, isRead: false, replyToId: first.id });
    expect(rooms.published).toEqual([1, 2].flatMap(() => [`${conversationId} message:new`, `inbox_${obi.id} inbox:message:new`]));
    expect(await inboxRow()).toMatchObject({
      id: conversationId,
      partner_id: ada.id,
      partner_name: 'ada',
      last_message_text: ' ',
      last_message_at: reaction.createdAt,
      unread_count: 2,
    });
    expect((await api('GET /api/messages/unread-count', obi)).data).toEqual({ count: 2 });
    expect((await api('GET /api/notifications', obi)).data[0]).toMatchObject({
      type: 'message',
      text: 'sent you a message',
      targetId: conversationId,
    });

    rooms.published.length = 0;
    const reply_to = { senderId: ada.id, type: 'text', text: 'Good morning' };
    expect(await read(obi, '?limit=0')).toMatchObject([{ id: reaction.id, is_read: 0, sender_username: 'ada', reactions: [], reply_to }]);
    expect(rooms.published).toEqual([`${conversationId} messages:read`, `inbox_${obi.id} inbox:messages:read`]);
    expect((await read(obi)).map((row: MessageRecord) => [row.message_text, row.is_read])).toEqual([
      ['Good morning', 1],
      [' ', 1],
    ]);
    expect(rooms.published).toHaveLength(2);
    expect((await api('GET /api/messages/unread-count', obi)).data).toEqual({ count: 0 });
  });

  test.each([
    ['[]', 'Invalid message payload.'],
    ['{"text":', 'Invalid message payload.'],
    [{ text: 'a', type: 'poll' }, 'Unsupported message type.'],
    [{ text: 'a', mediaType: 'pdf' }, 'Unsupported attachment type.'],
    [{ text: '   ' }, 'A message must contain text or media.'],
    [{ text: 'a'.repeat(5001) }, 'Messages cannot exceed 5,000 characters.'],
    [{ text: 'a', replyToId: 'a/b' }, 'Invalid reply target.'],
    [{ text: 'a', replyToId: 'msg_other' }, "The message you're replying to is unavailable."],
  ])('rejects %j', async (body, message) => {
    const { status, error } = await app.api(`POST ${app.thread}`, { ...app.ada, body });
    expect([status, error]).toEqual([400, { code: 'INVALID_REQUEST', message }]);
  });

  test('pages back through 10,000 messages without a gap or a repeat, using only indexes', async () => {
    const { db, database, ada, obi, conversationId, send, read } = app;
    await db.change(
      `INSERT INTO direct_messages (id, conversation_id, sender_id, recipient_id, message_text, created_at, updated_at)
       WITH RECURSIVE old(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM old WHERE n < 9800)
       SELECT 'old_' || n, ?, ?, ?, 'old', n, n FROM old`,
      conversationId,
      ada.id,
      obi.id,
    );
    // All in one millisecond.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000);
    const sent = await Promise.all(Array.from({ length: 200 }, (_, index) => send(index % 2 ? ada : obi, `${index}`)));
    clock.mockRestore();
    expect((await inboxRow()).last_message_at).toBe(Math.max(...sent.map(({ createdAt }) => createdAt)));

    const prepare = vi.spyOn(database, 'prepare');
    const seen: string[] = [];
    for (let before = ''; ; ) {
      const page: MessageRecord[] = await read(ada, `?limit=100${before}`);
      if (page.length === 0) break;
      seen.push(...page.map(({ id }) => id).reverse());
      before = `&before=${page[0]?.created_at}`;
    }
    const total = await db.first('SELECT COUNT(*) AS n FROM direct_messages WHERE conversation_id = ?', conversationId);
    expect([seen.length, new Set(seen).size]).toEqual([total?.n, total?.n]);

    const statements = new Set(prepare.mock.calls.map(([sql]) => sql));
    prepare.mockRestore();
    for (const sql of statements) {
      const plan = database.engine.prepare(`EXPLAIN QUERY PLAN ${sql}`).all();
      expect(plan.map(({ detail }) => detail).join('\n')).not.toMatch(/SCAN|TEMP B-TREE/);
    }
  });

  test('lets senders edit for five minutes and delete, and keeps the inbox preview current', async () => {
    const { api, db, ada, obi, thread, send } = app;
    const older = await send(ada, 'older');
    const last = await send(ada, 'last');
    const edit = (id: string, text: string, who = ada) => api(`PATCH ${thread}/${id}`, { ...who, body: { text } });

    await edit(older.id, 'older, edited');
    expect((await inboxRow()).last_message_text).toBe('last');
    const { editedAt } = (await edit(last.id, ' first edit ')).data;
    expect(await inboxRow()).toMatchObject({ last_message_text: 'first edit', last_message_at: editedAt });
    await edit(last.id, 'second edit');
    expect(await inboxRow()).toMatchObject({ last_message_text: 'second edit', last_message_at: editedAt });
    await api(`DELETE ${thread}/${older.id}`, ada);
    expect((await inboxRow()).last_message_text).toBe('second edit');

    expect((await edit(last.id, 'x', obi)).error?.message).toBe('You can only edit your own messages.');
    expect((await edit(last.id, ' ')).error?.message).toBe('Enter a message of 1–5,000 characters.');
    const clock = vi.spyOn(Date, 'now');
    clock.mockReturnValue(last.createdAt + 300_000);
    expect((await edit(last.id, 'in time')).status).toBe(200);
    clock.mockReturnValue(last.createdAt + 300_001);
    expect((await edit(last.id, 'late')).error?.message).toBe('Messages can only be edited within 5 minutes of sending.');
    clock.mockRestore();

    expect((await api(`DELETE ${thread}/${last.id}`, obi)).status).toBe(403);
    rooms.published.length = 0;
    for (let times = 0; times < 2; times++) {
      expect((await api(`DELETE ${thread}/${last.id}`, ada)).data).toEqual({ id: last.id, deleted: true });
    }
    expect(rooms.published).toHaveLength(2);
    expect((await edit(last.id, 'back')).error?.message).toBe('Deleted messages cannot be edited.');
    const row = await db.first('SELECT message_text, is_edited FROM direct_messages WHERE id = ?', last.id);
    expect(row).toEqual({ message_text: '', is_edited: 1 });
    expect((await app.read(obi, '?limit=1'))[0]).toMatchObject({ message_text: 'This message was deleted', media_url: null });
    expect(await inboxRow()).toMatchObject({ last_message_text: 'This message was deleted', last_message_at: editedAt });
  });

  test('keeps one reaction and one report per user and message', async () => {
    const { api, ada, obi, thread, send, read } = app;
    const { id } = await send(ada, 'hello');
    const react = async (reaction: string) =>
      (await api(`POST /api/messages/messages/${id}/reactions`, { ...obi, body: { reaction } })).data;
    expect([await react('love'), await react('love'), await react('love'), await react('sad')].map(({ active }) => active)).toEqual([
      true,
      false,
      true,
      true,
    ]);
    expect((await read(ada, '?limit=1'))[0].reactions).toEqual([{ reaction: 'sad', userId: obi.id }]);
    expect(await react('Like')).toBeUndefined();
    const both = await Promise.all([react('pray'), react('wow')]);
    expect(both.map(({ active }) => active)).toEqual([true, true]);
    expect((await read(ada, '?limit=1'))[0].reactions).toHaveLength(1);

    const report = (who = obi) =>
      api(`POST /api/messages/messages/${id}/report`, { ...who, body: { reason: 'scam', details: 'x'.repeat(1500) } });
    const responses = await Promise.all([report(), report()]);
    expect(responses.map(({ status }) => status).sort()).toEqual([200, 201]);
    expect(new Set(responses.map(({ data }) => data.id)).size).toBe(1);
    expect((await report(ada)).error?.message).toBe('You cannot report your own message.');

    await api(`DELETE ${thread}/${id}`, ada);
    expect((await api(`POST /api/messages/messages/${id}/reactions`, { ...obi, body: { reaction: 'love' } })).status).toBe(400);
  });

  test.each([
    ['PUT', '/conversations/a.b/messages', 400],
    ['PUT', 'THREAD', 404],
    ['GET', '/conversations/', 404],
    ['POST', '/media/users/a/messages/b/c.png', 404],
  ])('%s %s responds %i, and 401 without a session', async (method, path, status) => {
    const line = `${method} ${path === 'THREAD' ? app.thread : `/api/messages${path}`}`;
    expect((await app.api(line, app.ada)).status).toBe(status);
    expect((await app.api(line)).status).toBe(401);
  });
});

/*
 * Tests the inbox list and its unread badge through the API, against one app that all the tests
 * share. Messages and conversations from earlier tests stay, so the exact counts depend on the
 * order of the tests or on users of their own. Where the API cannot produce a state, such as an
 * old date or a hundred partners, SQL writes it directly. The badge and the list are separate
 * queries, and several tests compare the two.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { ConversationRecord } from '../../../shared/wire/messages.ts';
import type { TestPerson } from '../../testing/api.ts';
import { createMessagingApp, type MessagingApp, recordingRooms } from '../../testing/messages.ts';

describe('the inbox', () => {
  // Takes the place of the room binding and keeps what is published, so that a test can also prove
  // that nothing was sent.
  const rooms = recordingRooms();
  let app: MessagingApp;
  beforeAll(async () => {
    app = await createMessagingApp({ MESSAGING_ROOM: rooms });
  });
  afterAll(() => app.close());

  const inbox = async (who: TestPerson): Promise<ConversationRecord[]> => (await app.api('GET /api/messages/conversations', who)).data;
  const badge = async (who: TestPerson): Promise<number> => (await app.api('GET /api/messages/unread-count', who)).data.count;
  // Sums the list's own counts, which must agree with the number from `badge`.
  const unread = async (who: TestPerson) => (await inbox(who)).reduce((sum, row) => sum + row.unread_count, 0);
  /** Sends a message from a new user, and returns the conversation's id. */
  const hearFrom = async (name: string, to: TestPerson): Promise<string> => {
    const sender = await app.person(name);
    const { data } = await app.api(`POST /api/messages/conversations/${to.id}`, sender);
    await app.api(`POST /api/messages/conversations/${data.id}/messages`, { ...sender, body: { text: 'Hello' } });
    return data.id;
  };

  test('a block hides the chat from the badge too, and lets both correct earlier messages without telling the other', async () => {
    const { api, ada, obi, thread, send, read } = app;
    const [first, second] = [await send(ada, 'from Ada'), await send(ada, 'a mistake')];
    const reply = await send(obi, 'from Obi');
    expect([await badge(ada), await badge(obi)]).toEqual([1, 2]);

    await api(`POST /api/social/${ada.id}/block`, obi);
    expect([await badge(ada), await badge(obi)]).toEqual([0, 0]);
    // Empties the same array in place, which drops the events sent before the block.
    rooms.published.length = 0;
    const changes = [
      await api(`PATCH ${thread}/${first.id}`, { ...ada, body: { text: 'corrected by Ada' } }),
      await api(`DELETE ${thread}/${second.id}`, ada),
      await api(`PATCH ${thread}/${reply.id}`, { ...obi, body: { text: 'corrected by Obi' } }),
      await api(`POST /api/messages/messages/${first.id}/reactions`, { ...obi, body: { reaction: 'sad' } }),
    ];
    expect(changes.map(({ status }) => status)).toEqual([200, 200, 200, 200]);
    expect(rooms.published).toEqual([]);

    await api(`DELETE /api/social/${ada.id}/block`, obi);
    // Obi goes from 2 to 1 because Ada's second message is now deleted. Ada stays at 1, as an edit
    // does not change whether a message is read.
    expect([await badge(ada), await badge(obi)]).toEqual([1, 1]);
    for (const who of [ada, obi])
      expect(await read(who)).toMatchObject([
        { message_text: 'corrected by Ada', reactions: [{ reaction: 'sad', userId: obi.id }] },
        { message_text: 'This message was deleted' },
        { message_text: 'corrected by Obi' },
      ]);
  });

  test('each message has a notification, which reading the thread reads too', async () => {
    const { api, send, read, ada } = app;
    const unreadNotifications = async () => (await api('GET /api/notifications/unread-count', ada)).data.count;
    await hearFrom('another', ada);
    await read(ada);
    // The message from the other conversation is still unread here. Ending at `before` instead of
    // 0 shows that reading one thread leaves the notifications of others alone.
    const before = await unreadNotifications();
    for (const text of ['one', 'two', 'three']) await send(app.obi, text);
    expect(await unreadNotifications()).toBe(before + 3);
    await read(ada);
    expect(await unreadNotifications()).toBe(before);
  });

  test('shows which partners are verified', async () => {
    const { db, ada, obi } = app;
    await db.change(
      `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, starts_at, expires_at, updated_at)
       VALUES (?, 'creator_tools', 'creator_badge', 0, ?, 0)`,
      ada.id,
      Date.now() + 3_600_000,
    );
    const marks = async (who: TestPerson) => (await inbox(who)).map((row) => [row.partner_name, row.partner_is_verified]);
    expect(await marks(obi)).toEqual([['ada', 1]]);
    // Ada's inbox also holds the conversation from the previous test, so this looks for one row
    // instead of comparing the whole list.
    expect(await marks(ada)).toContainEqual(['obi', 0]);
  });

  test('lists every unread conversation, however many are newer', async () => {
    const { db, eve } = app;
    const oldest = await hearFrom('first', eve);
    await db.change('UPDATE conversations SET last_message_at = 1 WHERE id = ?', oldest);
    // Adds 121 users, a100 to a220. Starting at 100 gives each id three digits, which the pattern
    // 'a___' below relies on.
    await db.change(
      `WITH RECURSIVE n(i) AS (SELECT 100 UNION ALL SELECT i + 1 FROM n WHERE i < 220)
       INSERT INTO users (id, username, display_name, created_at, updated_at) SELECT 'a' || i, 'a' || i, 'a' || i, 0, 0 FROM n`,
    );
    await db.change(
      `INSERT INTO conversations (id, participant_one_id, participant_two_id, last_message_at, created_at)
       SELECT 'conv_' || id, id, ?, 1000 + rowid, 0 FROM users WHERE id LIKE 'a___'`,
      eve.id,
    );
    const rows = await inbox(eve);
    // Of 122 conversations, the page holds the newest 100, and the unread one joins as number 101
    // although it is the oldest.
    expect([rows.length, rows.at(-1)?.id]).toEqual([101, oldest]);
    expect([await badge(eve), await unread(eve)]).toEqual([1, 1]);
    const older = await app.api(`GET /api/messages/conversations?before=${rows[99]?.last_message_at}`, eve);
    // `before` is inclusive: the 22 conversations outside the newest 100, plus row 99 itself, make
    // 23.
    expect([older.data.length, older.data[0].id, older.data.at(-1).id]).toEqual([23, rows[99]?.id, oldest]);

    // Gives each of the 121 conversations one unread message to Eve. With the one from `first`
    // that makes 122, so the list must go beyond its usual 100 to match the badge.
    await db.change(
      `INSERT INTO direct_messages (id, conversation_id, sender_id, recipient_id, message_text, created_at, updated_at)
       SELECT id, id, participant_one_id, ?, 'Hello', 0, 0 FROM conversations WHERE id LIKE 'conv_a___'`,
      eve.id,
    );
    expect([await badge(eve), await unread(eve)]).toEqual([122, 122]);
  });

  test('a message from a time when the clock was ahead does not stay on top', async () => {
    const tope = await app.person('tope');
    const today = Date.now();
    // One day ahead, far beyond the minute that `CLOCK_TOLERANCE_MS` allows.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(today + 86_400_000);
    const ahead = await hearFrom('early', tope);
    clock.mockReturnValue(today);
    const order = async () => (await inbox(tope)).map(({ id }) => id);
    // This read also has an effect: listing moves the conversation's date to just before `today`.
    // Rows are sorted before that correction, so without this call the next list would still show
    // `ahead` on top.
    expect(await order()).toEqual([ahead]);
    const later = await hearFrom('later', tope);
    expect(await order()).toEqual([later, ahead]);

    clock.mockReturnValue(today + 100_000);
    // A reply must lift the corrected conversation above `later`, but only to the time of the
    // reply, so that `latest` still passes it. The future date of its first message no longer
    // counts.
    await app.api(`POST /api/messages/conversations/${ahead}/messages`, { ...tope, body: { text: 'Tomorrow?' } });
    clock.mockReturnValue(today + 200_000);
    const latest = await hearFrom('latest', tope);
    expect(await order()).toEqual([latest, ahead, later]);
    clock.mockRestore();
  });
});

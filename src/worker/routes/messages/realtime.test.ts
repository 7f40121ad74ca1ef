/*
 * Tests live messaging end to end: a real host listens on a loopback port, and requests and
 * sockets go through the network. The tests share one app and one conversation, so messages from
 * earlier tests remain. Sockets are opened with tickets fetched over HTTP, and their collected
 * frames are compared with what the calls should have caused.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { createHost, type Host } from '../../../host/app.ts';
import { LocalRooms } from '../../../host/rooms.ts';
import type { RealtimeEvent } from '../../../shared/wire/messages.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import type { TestPerson } from '../../testing/api.ts';
import { createMessagingApp, type MessagingApp, png } from '../../testing/messages.ts';

describe('live messaging over the host', () => {
  // The callback reads `app` only when it is called, so the rooms can be created before the app
  // that is built with them. Nothing may call it before `beforeAll` has assigned `app`.
  const rooms = new LocalRooms((ids) => app.db.listLiveSessionIds(ids));
  let app: MessagingApp;
  let host: Host;
  let port: number;
  beforeAll(async () => {
    // The app's environment and the host share the same rooms, so events published by a route
    // reach the sockets that the host accepted.
    app = await createMessagingApp({ MESSAGING_ROOM: rooms });
    host = await createHost({ env: app.env, port: 0, clientFolder: '/nowhere', rooms });
    // Port 0 lets the system choose a free port, which is read back from the server's address.
    await new Promise<void>((resolve) => host.server.listen(0, '127.0.0.1', resolve));
    port = (host.server.address() as { port: number }).port;
  });
  afterAll(async () => {
    // The host closes first, because its rooms still use the app's database.
    await host.close();
    app.close();
  });

  async function call(line: string, { token }: TestPerson, body: unknown = {}) {
    const [method, path] = line.split(' ');
    // `fetch` throws if a GET request has a body, so the body is left out for that method.
    const response = await fetch(`http://127.0.0.1:${port}${path}`, {
      method,
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: method === 'GET' ? undefined : JSON.stringify(body),
    });
    return { status: response.status, ...(await response.json()) };
  }

  const ticketOf = async (who: TestPerson, room: 'conversation' | 'inbox') => {
    const [path, body] = room === 'inbox' ? ['realtime-inbox-ticket', {}] : ['realtime-ticket', { conversationId: app.conversationId }];
    // A refused request has no `data`, so the result is then undefined instead of an exception.
    return (await call(`POST /api/messages/${path}`, who, body)).data?.ticket;
  };

  /** Opens a socket and collects its frames, or returns the status that rejected the upgrade. */
  async function listen(ticket: string): Promise<{ frames: RealtimeEvent[]; rejected?: number; closed: Promise<unknown> }> {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/api/messages/realtime?ticket=${ticket}`);
    const frames: RealtimeEvent[] = [];
    // Registered at once, so that a close is noticed even if the test awaits it much later. It
    // resolves with the close code.
    const closed = new Promise((resolve) => socket.on('close', resolve));
    return new Promise((resolve) => {
      // The first frame settles the promise. Later frames are still added to the same array, so
      // callers see them arrive in `frames`.
      socket.on('message', (frame) => {
        frames.push(JSON.parse(String(frame)));
        resolve({ frames, closed });
      });
      // With this listener, `ws` leaves the refused response to the caller and raises no error
      // itself. Draining the response lets its connection finish.
      socket.on('unexpected-response', (_, response) => {
        response.resume();
        resolve({ frames, closed, rejected: response.statusCode });
      });
    });
  }

  test('both participants receive typing, message, reaction and read events in order', async () => {
    const { ada, obi, conversationId, thread } = app;
    const adaLive = await listen(await ticketOf(ada, 'conversation'));
    const obiLive = await listen(await ticketOf(obi, 'conversation'));
    const obiInbox = await listen(await ticketOf(obi, 'inbox'));

    const type = (typing: unknown) => call('POST /api/messages/typing', ada, { conversationId, typing });
    await type(true);
    // Only the boolean `true` starts typing. The string 'true' counts as a stop, which gives the
    // `typing:stop` event below.
    await type('true');
    const first = (await call(`POST ${thread}`, ada, { text: 'How far?' })).data;
    // Fetching the thread marks Ada's message as read, which causes `messages:read` in the
    // conversation and `inbox:messages:read` in Obi's inbox.
    await call(`GET ${thread}`, obi);
    const second = (await call(`POST ${thread}`, obi, { text: 'I dey' })).data;
    await call(`POST /api/messages/messages/${first.id}/reactions`, obi, { reaction: 'love' });
    await call(`PATCH ${thread}/${first.id}`, ada, { text: 'How far now?' });
    await call(`DELETE ${thread}/${first.id}`, ada);

    const expected = [
      { type: 'connection:ready' },
      { type: 'typing:start', senderId: ada.id },
      { type: 'typing:stop', senderId: ada.id },
      { type: 'message:new', messageId: first.id, senderId: ada.id },
      { type: 'messages:read' },
      { type: 'message:new', messageId: second.id, senderId: obi.id },
      { type: 'message:reaction', messageId: first.id, senderId: obi.id },
      { type: 'message:edited', messageId: first.id, senderId: ada.id },
      { type: 'message:deleted', messageId: first.id, senderId: ada.id },
    ].map((event) => ({ ...event, conversationId, emittedAt: expect.any(Number) }));
    const delivery = { timeout: 10_000 };
    // Frames can arrive after the HTTP responses, so the check is retried. Comparing whole arrays
    // also fails on a wrong order or a duplicate.
    await vi.waitFor(() => expect([adaLive.frames, obiLive.frames]).toEqual([expected, expected]), delivery);
    // Obi's inbox hears of Ada's message but not of his own, which is announced to Ada's inbox.
    // Inbox frames carry the inbox room's name as their `conversationId`.
    await vi.waitFor(
      () =>
        expect(obiInbox.frames.map((frame) => [frame.type, frame.conversationId])).toEqual(
          ['connection:ready', 'inbox:message:new', 'inbox:messages:read'].map((name) => [name, `inbox_${obi.id}`]),
        ),
      delivery,
    );
  });

  test('a non-participant has no access', async () => {
    const { ada, eve, conversationId, thread, send, upload } = app;
    const { id } = await send(ada, 'for Obi');
    const lines = [
      `GET ${thread}`,
      `POST ${thread}`,
      `PATCH ${thread}/${id}`,
      `DELETE ${thread}/${id}`,
      `POST /api/messages/messages/${id}/reactions`,
      `POST /api/messages/messages/${id}/report`,
      'POST /api/messages/typing',
      'POST /api/messages/realtime-ticket',
    ];
    // One body that suits every route, so that a refusal comes from Eve's missing membership and
    // not from invalid input.
    const body = { conversationId, text: 'x', reaction: 'love', reason: 'spam', typing: true };
    // Pairing the status with its route makes a failure show which route it was.
    for (const line of lines) expect([line, (await call(line, eve, body)).status]).toEqual([line, 404]);
    expect((await upload(eve, png())).status).toBe(404);
    expect((await call('GET /api/messages/conversations', eve)).data).toEqual([]);

    const inbox = await ticketOf(eve, 'inbox');
    const { rejected } = await listen(eve.token);
    // A session token, an altered ticket and an empty ticket are all refused as tickets.
    expect([rejected, (await listen(`${inbox}x`)).rejected, (await listen('')).rejected]).toEqual([401, 401, 401]);
    // The reverse also holds: a real-time ticket does not work as a session token.
    expect((await call('GET /api/messages/conversations', { ...eve, token: inbox })).status).toBe(401);
    // The missing upgrade is reported before the ticket is looked at.
    expect((await call('GET /api/messages/realtime', eve)).status).toBe(426);
  });

  test('a socket needs a realtime ticket that is less than a minute old', async () => {
    const { ada, send, upload } = app;
    const { mediaUrl } = await send(ada, (await upload(ada, png())).data);
    // The ticket in a media link has another `typ` and names no session, so it cannot open a
    // socket.
    expect((await listen(new URL(mediaUrl).searchParams.get('ticket') ?? '')).rejected).toBe(401);
    const ticket = await ticketOf(ada, 'conversation');
    expect((await listen(ticket)).rejected).toBeUndefined();
    // The host runs in this process, so the mocked clock applies to it too. A ticket lasts 60
    // seconds, so 61 is just past its end. The clock is restored before the assertion, so a
    // failure cannot affect later tests.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
    const { rejected } = await listen(ticket);
    clock.mockRestore();
    expect(rejected).toBe(401);
  });

  test("signing out closes the session's sockets and no others, and its tickets stop working", async () => {
    const { ada, obi, db, env, send } = app;
    const user = await db.findUserById(ada.id);
    if (!user) throw new Error('Ada is missing.');
    // A second session for the same user, which can be signed out while Ada's first session stays
    // live.
    const phone = { ...ada, token: await issueAuthSession(db, user, resolveJwtSecret(env), new Request('http://app.test')) };
    const ended = await Promise.all([listen(await ticketOf(phone, 'inbox')), listen(await ticketOf(phone, 'conversation'))]);
    const stays = await listen(await ticketOf(ada, 'conversation'));
    // Issued before the sign-out and still within its minute, so only the ended session can be the
    // reason for its refusal.
    const ticket = await ticketOf(phone, 'inbox');

    await call('POST /api/auth/logout', phone);
    expect(await Promise.all(ended.map(({ closed }) => closed))).toEqual([1008, 1008]);
    expect((await listen(ticket)).rejected).toBe(401);
    await send(obi, 'Only for those who are signed in');
    // Once the remaining socket has the new message, the closed ones are checked to have received
    // nothing beyond their first frame.
    await vi.waitFor(() => expect(stays.frames.at(-1)?.type).toBe('message:new'));
    expect(ended.map(({ frames }) => frames.map(({ type }) => type))).toEqual([['connection:ready'], ['connection:ready']]);
  });

  test('a block denies both the conversation until it is lifted', async () => {
    const { api, ada, obi, conversationId, thread, send, read, upload } = app;
    const { mediaUrl } = (await upload(ada, png())).data;
    await send(ada, { mediaUrl, mediaType: 'image' });
    // The link and the ticket below are obtained before the block, to show that it also applies to
    // what was already issued.
    const [{ media_url: link }] = await read(obi, '?limit=1');
    const old = await ticketOf(ada, 'conversation');
    // Without this follow, the zero counts checked later would prove nothing: Obi's `following`
    // would be 1 if the block did not remove it.
    await api(`POST /api/social/${ada.id}/follow`, obi);
    await api('POST /api/social/@Ada/block', obi);

    const routes = [
      `GET ${thread}`,
      `POST ${thread}`,
      `POST /api/messages/conversations/${ada.id}`,
      `POST /api/messages/conversations/${obi.id}`,
      'POST /api/messages/typing',
      `POST /api/social/${ada.id}/follow`,
      `POST /api/social/${obi.id}/follow`,
    ];
    const statuses = async (who: TestPerson) => {
      // Leaves out the routes aimed at the person themselves, such as following their own account.
      const own = routes.filter((line) => !line.includes(who.id));
      return Promise.all(own.map(async (line) => [line, (await call(line, who, { conversationId, text: 'x' })).status]));
    };
    for (const who of [ada, obi]) {
      for (const [line, status] of await statuses(who)) expect([line, status]).toEqual([line, 403]);
      expect((await upload(who, png())).status).toBe(403);
      expect((await call('GET /api/messages/conversations', who)).data).toEqual([]);
    }
    expect((await api(`GET ${link.replace('http://app.test', '')}`)).status).toBe(403);
    // Obi can still get a ticket after the block, because blocks are checked when the socket
    // connects.
    expect([(await listen(old)).rejected, (await listen(await ticketOf(obi, 'conversation'))).rejected]).toEqual([403, 403]);
    expect((await api(`GET /api/social/${obi.id}/counts`, ada)).data).toEqual({ followers: 0, following: 0 });
    await api(`DELETE /api/social/${ada.id}/block`, obi);
    expect((await call(`GET ${thread}`, ada)).status).toBe(200);
  });
});

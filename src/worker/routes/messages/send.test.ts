import { expect, onTestFinished, test } from 'vitest';
import type { TestPerson } from '../../testing/api.ts';
import { createMessagingApp, png, recordingRooms } from '../../testing/messages.ts';

test('a repeated send returns the first message and changes nothing', async () => {
  const rooms = recordingRooms();
  const app = await createMessagingApp({ MESSAGING_ROOM: rooms });
  onTestFinished(app.close);
  const { api, ada, obi, eve, thread, send, read } = app;
  const quoted = await send(obi, 'Are you coming?');
  const post = (body: object, { from = ada, to = thread, key = 'key 1' }: { from?: TestPerson; to?: string; key?: string } = {}) =>
    api(`POST ${to}`, { ...from, body, headers: { 'Idempotency-Key': key } });
  // Looking up the attachment takes long enough for all requests to get past the search for an earlier message.
  const { mediaUrl, mediaType } = (await app.upload(ada, png())).data;
  const message = { text: 'On my way', mediaUrl, mediaType, type: 'image', replyToId: quoted.id };

  rooms.published.length = 0;
  const [first, ...repeats] = await Promise.all([post(message), post(message), post(message)]);
  expect(first).toMatchObject({ status: 201, data: { text: 'On my way', replyToId: quoted.id } });
  for (const { status, data } of [...repeats, await post(message)])
    expect({ status, data }).toEqual({ status: 201, data: { ...first?.data, mediaUrl: expect.stringContaining(mediaUrl) } });
  expect(rooms.published).toHaveLength(2);
  expect((await api('GET /api/messages/unread-count', obi)).data).toEqual({ count: 1 });

  const id = first?.data.id;
  const keyFor = async (reader: TestPerson) => (await read(reader, '?limit=1'))[0].idempotency_key;
  expect([await keyFor(ada), await keyFor(obi)]).toEqual(['key 1', null]);

  // Neither the message nor what it replied to has to be as it was.
  await api(`DELETE ${thread}/${quoted.id}`, obi);
  await api(`PATCH ${thread}/${id}`, { ...ada, body: { text: 'Almost there' } });
  expect((await post(message)).data).toMatchObject({ id, text: 'Almost there', isRead: true });
  await api(`DELETE ${thread}/${id}`, ada);
  // The sender has to learn that it arrived, even after a block.
  await api(`POST /api/social/${ada.id}/block`, obi);
  expect(await post(message)).toMatchObject({ status: 201, data: { id, text: 'This message was deleted', mediaUrl: null } });
  expect((await post({ text: 'Still there?' }, { key: 'key 3' })).status).toBe(403);
  await api(`DELETE /api/social/${ada.id}/block`, obi);

  // A key stands for one message of one sender.
  expect((await post({ text: 'Mine' }, { from: obi })).data.id).not.toBe(id);
  // Half an emoji: the database stores a replacement character.
  const cut = { text: 'Lunch? \ud83c' };
  expect((await post(cut, { key: 'key 2' })).data).toEqual((await post(cut, { key: 'key 2' })).data);
  const other = (await api(`POST /api/messages/conversations/${eve.id}`, ada)).data.id;
  for (const refused of [
    await post({ text: 'Dinner?' }, { key: 'key 2' }),
    await post(cut, { key: 'key 2', to: `/api/messages/conversations/${other}/messages` }),
    await post(cut, { key: 'k'.repeat(256) }),
  ])
    expect(refused.status).toBe(400);
  expect(await read(ada)).toHaveLength(4);
});

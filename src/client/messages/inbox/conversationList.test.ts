import { expect, test } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

fakePage();
const { setIdentity } = await import('#/services/accountScope.ts');
const { unsentMessages } = await import('#/services/unsentMessages.ts');
const { conversationList, loadOlderConversations, refreshConversations, withUnsent } = await import('./conversationList.ts');

test('older conversations stay listed while the newest ones are refreshed, and move up when they become active', async () => {
  const times = Array.from({ length: 250 }, (_, index) => [`conv_${index}`, 250 - index] as const);
  const server = new Map(times);
  fakeApi(({ path }) => {
    const before = Number(new URL(path, 'https://kelumi.test').searchParams.get('before') ?? Number.POSITIVE_INFINITY);
    const rows = [...server].filter(([, time]) => time <= before).sort(([, a], [, b]) => b - a);
    return rows.slice(0, 100).map(([id, last_message_at]) => ({ id, partner_name: id, last_message_at }));
  });
  setIdentity('amara', 'amara');
  const listed = () => conversationList.get().dialogues.map(({ id }) => id);

  await refreshConversations();
  expect(listed()).toHaveLength(100);
  await loadOlderConversations();
  await loadOlderConversations();
  expect([listed(), conversationList.get().cursor]).toEqual([[...server.keys()], null]);

  server.set('conv_240', 300);
  await refreshConversations();
  expect([listed().length, listed()[0], conversationList.get().cursor]).toEqual([250, 'conv_240', null]);
});

test('a first message that waits for the network is listed until the server has it', async () => {
  const server: object[] = [];
  fakeApi(() => server);
  const content = { type: 'text', text: 'Hello' } as const;
  unsentMessages('ada')
    .entry('key')
    .write({ key: 'key', partnerId: 'tobi', partnerName: 'Tobi', timestamp: 1, content, failure: ['', ''] });
  setIdentity('ada', 'ada');
  const listed = () => withUnsent(conversationList.get()).dialogues.map(({ name, previewText }) => `${name}: ${previewText}`);
  // Also while the list itself cannot be loaded.
  expect(listed()).toEqual(['Tobi: Hello']);
  await refreshConversations();
  expect(listed()).toEqual(['Tobi: Hello']);
  server.push({ id: 'conv', partner_id: 'tobi', partner_name: 'Tobi Ade' });
  await refreshConversations();
  expect(listed()).toEqual(['Tobi Ade: Hello']);
  server[0] = { ...server[0], last_message_text: 'Hello', last_message_at: 2 };
  await refreshConversations();
  expect(listed()).toEqual(['Tobi Ade: Hello']);
  setIdentity('obi', 'obi');
  server.length = 0;
  await refreshConversations();
  expect(listed()).toEqual([]);
});

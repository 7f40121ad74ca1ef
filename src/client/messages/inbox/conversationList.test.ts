import { expect, test } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

fakePage();
const { setIdentity } = await import('#/services/accountScope.ts');
const { conversationList, loadOlderConversations, refreshConversations } = await import('./conversationList.ts');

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

import { expect, test } from 'vitest';
import { type ChatMessage, deletedLook } from '../chatMessage.ts';
import { mergeThread } from './mergeThread.ts';

const NOW = 1_000_000;

const theirs = (id: string, age: number, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  sender: 'tobi',
  type: 'text',
  text: id,
  time: '',
  timestamp: NOW - age,
  status: 'sent',
  ...more,
});
const mine = (id: string, age: number, more: Partial<ChatMessage> = {}) => theirs(id, age, { sender: 'me', ...more });
const pending = (text: string, age: number) => mine(text, age, { clientPendingId: text, status: 'sending' });

test.each<[string, ChatMessage[], ChatMessage[], string[]]>([
  ['slow sends stay last', [pending('x', 90_000), pending('y', 80_000)], [theirs('a', 95_000), theirs('b', 0)], ['a', 'b', 'x', 'y']],
  ['a send that the page contains takes its place', [pending('x', 5)], [mine('a', 0, { clientPendingId: 'x' })], ['a']],
  ['another message with the same text does not', [pending('x', 5)], [mine('a', 0, { text: 'x' })], ['a', 'x']],
  ['a confirmed send stays until it is listed', [mine('a', 90_000)], [], ['a']],
  ['an earlier page goes before the list', [theirs('b', 5)], [theirs('a', 9), theirs('b', 5)], ['a', 'b']],
  ['listed messages come first at equal times', [mine('a', 0)], [theirs('b', 0)], ['b', 'a']],
])('%s', (_, current, page, ids) => {
  expect(mergeThread(current, page).map(({ id }) => id)).toEqual(ids);
});

test('reading a message reads those before it, which the page may not contain', () => {
  const earlier = [mine('a', 9), theirs('b', 8), mine('c', 1)];
  const statuses = mergeThread(earlier, [mine('d', 5, { status: 'read' })]).map(({ id, status }) => `${id} ${status}`);
  expect(statuses).toEqual(['a read', 'b sent', 'd read', 'c sent']);
});

test.each([{ reaction: '🔥' }, { text: 'edited', isEdited: true }, deletedLook(NOW)])(
  'the change %o wins over older requests only',
  (patch) => {
    const row = mine('a', 0, { url: 'link' });
    const overrides = [{ id: 'a', patch, lastStaleRequest: 4 }];
    expect(mergeThread([], [row], 4, overrides)).toEqual([{ ...row, ...patch }]);
    expect(mergeThread([], [row], 5, overrides)).toEqual([row]);
  },
);

test('unchanged messages keep their identity, and changed ones what only this device knows', () => {
  const sent = mine('b', 5, { clientPendingId: 'pending_b' });
  const current = [theirs('a', 9), { ...sent, duration: '0:07' }];
  expect(mergeThread(current, [theirs('a', 9), sent])).toBe(current);

  const [a, b] = mergeThread(current, [theirs('a', 9), { ...sent, status: 'read' }, theirs('c', 0)]);
  expect(a).toBe(current[0]);
  expect(b).toEqual({ ...current[1], status: 'read' });
});

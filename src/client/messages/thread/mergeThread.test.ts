import { expect, test } from 'vitest';
import { type ChatMessage, deletedLook } from '../chatMessage.ts';
import { mergeThread, type Override } from './mergeThread.ts';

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
const pending = (text: string, age: number, more: Partial<ChatMessage> = {}) =>
  mine(`pending_${text}`, age, { text, status: 'sending', ...more });

const merge = (
  current: ChatMessage[],
  rows: ChatMessage[],
  { request = 1, overrides = [] as Override[], confirmed = [] as string[] } = {},
) => mergeThread(current, rows, { request, overrides, pendingSends: new Set(confirmed), now: NOW });

test.each<[string, ChatMessage[], ChatMessage[], string[], string[]?]>([
  ['a slow send stays, in order of time', [pending('x', 90_000)], [theirs('a', 95_000), theirs('b', 0)], ['a', 'pending_x', 'b']],
  ['a send that the list already has is not doubled', [pending('x', 5)], [mine('a', 0, { text: 'x' })], ['pending_x']],
  ['nor is a photo', [pending('x', 5, { type: 'image' })], [mine('a', 0, { type: 'image', text: 'Image' })], ['pending_x']],
  ['an earlier message with the same text stays', [mine('x', 9), pending('x', 5)], [mine('x', 9)], ['x', 'pending_x']],
  ["so does the partner's", [pending('x', 5)], [theirs('x', 0)], ['pending_x', 'x']],
  ['a confirmed send stays until it is listed', [mine('a', 90_000)], [], ['a'], ['a']],
  ['other own messages stay for a minute', [mine('a', 60_000), mine('b', 59_999)], [], ['b']],
  ['unlisted messages of the partner, and local cards, go', [theirs('a', 0), mine('b', 0, { timestamp: undefined })], [], []],
  ['listed messages come first at equal times', [mine('a', 0)], [theirs('b', 0)], ['b', 'a']],
])('%s', (_, current, rows, ids, confirmed) => {
  expect(merge(current, rows, { confirmed }).map(({ id }) => id)).toEqual(ids);
});

test.each([{ reaction: '🔥' }, { text: 'edited', isEdited: true }, deletedLook(NOW)])(
  'the change %o wins over older requests only',
  (patch) => {
    const row = mine('a', 0, { url: 'link' });
    const overrides = [{ id: 'a', patch, lastStaleRequest: 4 }];
    expect(merge([], [row], { request: 4, overrides })).toEqual([{ ...row, ...patch }]);
    expect(merge([], [row], { request: 5, overrides })).toEqual([row]);
  },
);

test('unchanged messages keep their identity, and changed ones what only this device knows', () => {
  const current = [theirs('a', 9), mine('b', 5, { clientPendingId: 'pending_b', duration: '0:07' })];
  expect(merge(current, [theirs('a', 9), mine('b', 5)])).toBe(current);

  const [a, b] = merge(current, [theirs('a', 9), mine('b', 5, { status: 'read' }), theirs('c', 0)]);
  expect(a).toBe(current[0]);
  expect(b).toEqual({ ...current[1], status: 'read' });
});

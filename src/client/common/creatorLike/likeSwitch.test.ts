import { expect, test } from 'vitest';
import { createLikeSwitch, type LikeState } from './likeSwitch.ts';

/** A like whose server answers when the test says so. */
function setUp(start: LikeState) {
  const sent: { liked: boolean; answer(count?: number): void; refuse(): void }[] = [];
  const told: string[] = [];
  let shown = start;
  const like = createLikeSwitch(start, () => ({
    send: (liked) => new Promise((resolve, reject) => sent.push({ liked, answer: resolve, refuse: () => reject(new Error('No.')) })),
    show: (state) => {
      shown = state;
    },
    onSaved: (liked) => told.push(liked ? 'liked' : 'unliked'),
    onFailed: () => told.push('failed'),
  }));
  const settled = () => new Promise((resolve) => setImmediate(resolve));
  return { like, sent, told, settled, shown: () => shown };
}

test("shows the like at once and takes over the server's count", async () => {
  const { like, sent, told, settled, shown } = setUp({ liked: false, count: 0 });
  like.set(true);
  expect(shown()).toEqual({ liked: true, count: 1 });
  expect(told).toEqual([]);
  sent[0]?.answer(42);
  await settled();
  expect(shown()).toEqual({ liked: true, count: 42 });

  like.set(false);
  sent[1]?.answer();
  await settled();
  expect(shown()).toEqual({ liked: false, count: 41 });
  expect(told).toEqual(['liked', 'unliked']);
});

test('a refusal brings back what the server holds, also below a count that was never negative', async () => {
  const { like, sent, told, settled, shown } = setUp({ liked: true, count: 0 });
  like.set(false);
  expect(shown()).toEqual({ liked: false, count: 0 });
  sent[0]?.refuse();
  await settled();
  expect(shown()).toEqual({ liked: true, count: 0 });
  expect(told).toEqual(['failed']);
});

test('quick presses send one request at a time and end with the last wish', async () => {
  const { like, sent, told, settled, shown } = setUp({ liked: false, count: 5 });
  like.set(true);
  like.set(false);
  expect(sent.map(({ liked }) => liked)).toEqual([true]);
  like.adopt(true, 6);
  expect(shown()).toEqual({ liked: false, count: 5 });
  sent[0]?.answer(6);
  await settled();
  expect(sent.map(({ liked }) => liked)).toEqual([true, false]);
  sent[1]?.answer(5);
  await settled();
  expect(shown()).toEqual({ liked: false, count: 5 });
  expect(told).toEqual(['unliked']);
});

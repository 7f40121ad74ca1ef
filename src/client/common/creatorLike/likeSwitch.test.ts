import { expect, test } from 'vitest';
import { createLikeSwitch, type LikeState } from './likeSwitch.ts';

/** A like switch whose requests the test resolves or rejects by hand. */
function setUp(start: LikeState) {
  const sent: { liked: boolean; resolve(count?: number): void; reject(): void }[] = [];
  const events: string[] = [];
  let shown = start;
  const like = createLikeSwitch(start, () => ({
    send: (liked) => new Promise((resolve, reject) => sent.push({ liked, resolve: resolve, reject: () => reject(new Error('No.')) })),
    show: (state) => {
      shown = state;
    },
    onSaved: (liked) => events.push(liked ? 'liked' : 'unliked'),
    onFailed: () => events.push('failed'),
  }));
  const settled = () => new Promise((resolve) => setImmediate(resolve));
  return { like, sent, events, settled, shown: () => shown };
}

test("shows the like at once, then adopts the server's count", async () => {
  const { like, sent, events, settled, shown } = setUp({ liked: false, count: 0 });
  like.set(true);
  expect(shown()).toEqual({ liked: true, count: 1 });
  expect(events).toEqual([]);
  sent[0]?.resolve(42);
  await settled();
  expect(shown()).toEqual({ liked: true, count: 42 });

  like.set(false);
  sent[1]?.resolve();
  await settled();
  expect(shown()).toEqual({ liked: false, count: 41 });
  expect(events).toEqual(['liked', 'unliked']);
});

test('a failure restores the saved state, and the count is never negative', async () => {
  const { like, sent, events, settled, shown } = setUp({ liked: true, count: 0 });
  like.set(false);
  expect(shown()).toEqual({ liked: false, count: 0 });
  sent[0]?.reject();
  await settled();
  expect(shown()).toEqual({ liked: true, count: 0 });
  expect(events).toEqual(['failed']);
});

test('rapid clicks send one request at a time and end in the last wanted state', async () => {
  const { like, sent, events, settled, shown } = setUp({ liked: false, count: 5 });
  like.set(true);
  like.set(false);
  expect(sent.map(({ liked }) => liked)).toEqual([true]);
  like.adopt(true, 6);
  expect(shown()).toEqual({ liked: false, count: 5 });
  sent[0]?.resolve(6);
  await settled();
  expect(sent.map(({ liked }) => liked)).toEqual([true, false]);
  sent[1]?.resolve(5);
  await settled();
  expect(shown()).toEqual({ liked: false, count: 5 });
  expect(events).toEqual(['unliked']);
});

/*
 * Covers the memory limit and the pause timer of request bodies with bare streams cast to
 * requests, so neither needs a network connection.
 */
import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { BodyMemory, readBody } from './requestBodies.ts';

test('when memory is used up, the largest body that is still arriving is cut off', () => {
  const body = (complete: boolean) => Object.assign(new Readable(), { complete }) as unknown as IncomingMessage;
  const [complete, stalled, small] = [body(true), body(false), body(false)];
  const memory = new BodyMemory(100);
  // The held total goes 50, 99, 101. At 101 the complete body is passed over although it is
  // largest, so the 49 bytes of the stalled one are released, leaving 52. The last 40 bytes bring
  // it to 92, within the limit.
  memory.hold(complete, 50);
  memory.hold(stalled, 49);
  memory.hold(small, 2);
  memory.hold(small, 40);
  expect([complete, stalled, small].map(({ destroyed }) => destroyed)).toEqual([false, true, false]);
});

test('a sender is disconnected after a pause of a minute, but not for being slow', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const request = new Readable({ read() {} });
    const reader = readBody(request as IncomingMessage).stream.getReader();
    for (let count = 0; count < 3; count++) {
      const piece = reader.read();
      // Three pauses of 59,999 ms add up to almost three minutes, so a timer that spanned several
      // chunks would fire here.
      await vi.advanceTimersByTimeAsync(59_999);
      request.push('x');
      expect((await piece).value).toHaveLength(1);
    }
    const next = reader.read();
    const rejected = expect(next).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(60_000);
    await rejected;
    expect(request.destroyed).toBe(true);
  } finally {
    vi.useRealTimers();
  }
});

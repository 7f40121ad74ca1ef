import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { BodyMemory, readBody } from './requestBodies.ts';

test('when memory is used up, the client that holds most of it is refused, and others are not', () => {
  const memory = new BodyMemory(100);
  memory.hold('attacker', 60);
  memory.hold('attacker', 40);
  expect(() => memory.hold('attacker', 1)).toThrow('Service Unavailable');
  memory.hold('ada', 40);
  expect(() => memory.hold('attacker', 1)).toThrow('Service Unavailable');
  memory.release('attacker', 102);
  memory.hold('attacker', 60);
});

test.each([
  ['a buffered body', new BodyMemory(), 15_000],
  ['an upload', undefined, 60_000],
])('the sender of %s is disconnected after a pause, but not for being slow', async (_, memory, pause) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const request = new Readable({ read() {} });
    const reader = readBody(request as IncomingMessage, { client: 'ada', memory }).stream.getReader();
    for (let count = 0; count < 3; count++) {
      const piece = reader.read();
      await vi.advanceTimersByTimeAsync(pause - 1);
      request.push('x');
      expect((await piece).value).toHaveLength(1);
    }
    const next = reader.read();
    const rejected = expect(next).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(pause);
    await rejected;
    expect(request.destroyed).toBe(true);
  } finally {
    vi.useRealTimers();
  }
});

import { afterEach, expect, test, vi } from 'vitest';
import { signJwt, verifyJwt } from './crypto.ts';

afterEach(() => void vi.useRealTimers());

test('a token that was accepted before is still rejected under another secret and after it expires', async () => {
  const exp = Math.floor(Date.now() / 1000) + 60;
  const token = await signJwt({ sub: 'ada', exp }, 'secret');
  expect(await verifyJwt(token, 'secret')).toEqual({ sub: 'ada', exp });
  expect(await verifyJwt(token, 'other secret')).toBeNull();
  expect(await verifyJwt(token, 'secret')).toEqual({ sub: 'ada', exp });
  vi.useFakeTimers({ now: (exp + 1) * 1000 });
  expect(await verifyJwt(token, 'secret')).toBeNull();
});

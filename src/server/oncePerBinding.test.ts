import { expect, test, vi } from 'vitest';
import { LocalD1Database } from './localD1.ts';
import { oncePerBinding } from './oncePerBinding.ts';

test('a setup that hangs or fails is run again, and one that has succeeded is not', async () => {
  const db = new LocalD1Database();
  const loser = Promise.withResolvers<void>();
  const create = vi
    .fn()
    .mockReturnValueOnce(loser.promise)
    .mockRejectedValueOnce(new Error('database is locked'))
    .mockResolvedValue(undefined);
  const ensure = oncePerBinding(create);

  const pending = ensure(db);
  await expect(ensure(db)).rejects.toThrow('database is locked');
  await ensure(db);
  await ensure(db);
  expect(create).toHaveBeenCalledTimes(3);

  loser.reject(new Error('duplicate column name'));
  await expect(pending).resolves.toBeUndefined();
});

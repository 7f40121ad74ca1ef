import { beforeEach, expect, test } from 'vitest';
import { wallet } from '#/services/state/wallet.ts';
import { fund, walletDemo, withdraw } from './walletDemo.ts';

beforeEach(() => {
  wallet.set({ balance: 500 });
  walletDemo.reset();
});

test.each([
  ['funding', '12.5', 12.5],
  ['funding', '-3', 0],
  ['funding', 'Infinity', 0],
  ['withdrawal', '500', -500],
  ['withdrawal', '501', 0],
] as const)('a %s of "%s" moves %d, and never the real balance', (field, text, moved) => {
  walletDemo.set({ [field]: text });
  ({ funding: fund, withdrawal: withdraw })[field]();
  expect(walletDemo.get()).toMatchObject({ moved, [field]: moved ? '' : text });
  expect(wallet.get().balance).toBe(500);
});

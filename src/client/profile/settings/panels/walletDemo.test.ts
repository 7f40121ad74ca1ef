/*
 * Checks which typed amounts are accepted against a balance of 500, and that the real wallet keeps
 * that balance.
 */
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
] as const)('a %s of "%s" lists %d, and never changes the real balance', (field, text, listed) => {
  walletDemo.set({ [field]: text });
  ({ funding: fund, withdrawal: withdraw })[field]();
  const state = walletDemo.get();
  // A `listed` of 0 stands for a refused amount: the text stays in its field and no "Just Now"
  // record is found.
  expect(state[field]).toBe(listed ? '' : text);
  expect(state.transactions.find(({ date }) => date === 'Just Now')?.amount ?? 0).toBe(listed);
  expect(wallet.get().balance).toBe(500);
});

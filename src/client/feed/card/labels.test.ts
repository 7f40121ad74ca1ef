import { expect, test } from 'vitest';
import { shortCaption } from './CardCaption.tsx';
import { cardHandle, choosePromoteLabel, countViews, formatEngagement, priceLabel } from './labels.ts';

test('counts are abbreviated in thousands only', () => {
  expect([0, 999, 1000, 12_345, 1_250_000].map(formatEngagement)).toEqual(['0', '999', '1.0k', '12.3k', '1250.0k']);
  expect([-3, 7.9, 'many', undefined].map(countViews)).toEqual([0, 7, 0, 0]);
});

test('a price is shown in naira', () => {
  expect(['15000', '15k', '₦200'].map(priceLabel)).toEqual(['₦15,000', '₦15k', '₦200']);
});

test('the promote goal depends only on the post id', () => {
  expect(['abc', 'abd', 'abe'].map((id) => choosePromoteLabel(id).goal)).toEqual(['tips', 'reach', 'followers']);
});

test.each([
  [{ username: 'ada' }, '@ada'],
  [{ username: '@ada' }, '@ada'],
  [{ username: '', id: 'usr_1' }, '@usr_1'],
  [{}, '@user'],
])('the handle of %o', (creator, handle) => {
  expect(cardHandle(creator)).toBe(handle);
});

test('a long caption is cut after 110 characters', () => {
  const exact = 'x'.repeat(110);
  expect(shortCaption(exact)).toBe(exact);
  expect(shortCaption(`${exact}y`)).toBe(`${exact}...`);
});

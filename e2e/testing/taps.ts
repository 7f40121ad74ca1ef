// Gestures for the walk through the screens, where a tap on a named control is not enough.
import type { Page } from 'playwright-core';
import type { Tap } from './screenWalk.ts';

export const gesture = (name: string, perform: (page: Page) => Promise<unknown>): Tap =>
  Object.defineProperty(perform, 'name', { value: name });

export const type = (label: string, text: string) =>
  gesture(`type "${text}"`, (page) => page.getByLabel(label, { exact: true }).fill(text));

/** For a button that a tap would miss: right after a scroll the feed ignores taps, and some buttons are invisible until focused. */
export const pressEnter = (name: string | RegExp) =>
  gesture(String(name), (page) => page.getByRole('button', { name }).first().press('Enter'));

export const chooseFiles = (button: string, ...files: string[]) =>
  gesture(button, async (page) => {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole('button', { name: button, exact: true }).click(),
    ]);
    await chooser.setFiles(files.map((file) => `public/demo/${file}`));
  });

export const choose = (label: string, option: string) => gesture(option, (page) => page.getByLabel(label).selectOption(option));

/** A button on the author's first card, wherever the ranking has put it. */
export const onCardOf = (author: string, name: string | RegExp) =>
  gesture(`${name} on ${author}'s post`, (page) => {
    const card = page.getByRole('article', { name: `Post by ${author}` }).first();
    return card.getByRole('button', { name }).first().press('Enter');
  });

/** Posts by the same person are behind the results. */
export const openResult = (name: RegExp) =>
  gesture(`result ${name}`, (page) => page.locator('[data-search-area]').getByRole('button', { name }).click());

export const selectMessage = (text: string) =>
  gesture(`select "${text}"`, (page) =>
    page.getByRole('article').filter({ hasText: text }).getByRole('button', { name: 'Select message' }).press('Enter'),
  );

import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { openFromInbox, startConversation } from './testing/chat.ts';
import { clickButton, openHome, openSettings } from './testing/home.ts';

const START = '/api/health';
const dialog = (page: Page, name: string | RegExp) => page.getByRole('dialog', { name });
const seeHome = (page: Page) => page.locator('[aria-current]').getByText('Home', { exact: true }).waitFor();

async function leave(page: Page): Promise<void> {
  await page.goBack();
  expect(new URL(page.url()).pathname).toBe(START);
}

describeInBrowser('Back', serveDemo, ({ visit }) => {
  test('closes what is on top, then returns to the previous places and to Home, and leaves only from there', async () => {
    const { page, errors } = await visit(START);
    await startConversation(page, 'sipho', 'halima');
    await openFromInbox(page, 'halima', 'sipho');
    const chat = page.getByRole('region', { name: /^Conversation with Sipho/ });
    const openInfo = chat.getByRole('button', { name: /^Sipho/ });
    await openInfo.click();
    await dialog(page, 'Contact Info').getByRole('button', { name: 'Profile', exact: true }).click();
    await page.getByRole('button', { name: 'Message', exact: true }).waitFor();
    await page.goBack();
    await openInfo.click();
    await dialog(page, 'Contact Info').waitFor();
    await page.goBack();
    await dialog(page, 'Contact Info').waitFor({ state: 'detached' });
    await page.goBack();
    await page.getByRole('region', { name: 'Inbox' }).waitFor();
    await page.goBack();
    await seeHome(page);

    await clickButton(page, 'Editorial');
    const articles = dialog(page, 'Kelumi Editorial').getByRole('link', { name: 'He Sold His Car to Buy a Bicycle' });
    await articles.click();
    await articles.waitFor({ state: 'detached' });
    await page.goBack();
    await articles.waitFor();
    await page.goBack();
    await dialog(page, 'Kelumi Editorial').waitFor({ state: 'detached' });
    await leave(page);
    expect(errors).toEqual([]);
  });

  test('counts quick presses, and no press is lost to a reload, the bottom bar or a sheet that has closed', async () => {
    const { page, errors } = await visit(START);
    await openHome(page, 'tobi');
    await openSettings(page);
    await clickButton(page, 'Accessibility');
    await dialog(page, 'accessibility').waitFor();
    await page.evaluate(() => {
      for (const delay of [0, 20, 40]) setTimeout(() => history.back(), delay);
    });
    await seeHome(page);

    await openSettings(page);
    await dialog(page, 'Settings').waitFor();
    // Closing the drawer must not cancel the reload.
    const closeAndReload = () => {
      document.querySelector<HTMLElement>('[aria-label="Close Sidebar"]')?.click();
      location.reload();
    };
    await Promise.all([page.waitForEvent('load'), page.evaluate(closeAndReload).catch(() => {})]);
    await seeHome(page);
    await clickButton(page, 'Store');
    await openSettings(page);
    await page.keyboard.press('Escape');
    await dialog(page, 'Settings').waitFor({ state: 'detached' });
    await page.goBack();
    await seeHome(page);
    await leave(page);
    expect(errors).toEqual([]);
  });

  test('does not keep a guest on the sign-up sheet', async () => {
    const { page } = await visit(START);
    await openHome(page);
    await clickButton(page, 'Messages');
    await dialog(page, 'Welcome to Kelumi').waitFor();
    await leave(page);
  });
});

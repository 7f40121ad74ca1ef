/*
 * Checks that the browser's Back button undoes what the user opened, one layer at a time, in the
 * served demo. Each test enters from an address outside the app, opens sheets, chats or posts, and
 * steps back while looking at what reappears. Where a test ends with `leave`, a single further
 * step must reach the starting address, which exposes surplus history entries. `goBack` waits a
 * frame before it steps, so that the entry of whatever has just opened exists.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { openFromInbox, startConversation } from './testing/chat.ts';
import { cards, chooseFile, clickButton, openHome, openSettings } from './testing/home.ts';
import { nextFrame } from './testing/touch.ts';

/**
 * An address on the same server that does not show the app. Arriving there again is the sign that
 * Back has left the app.
 */
const START = '/api/health';
const dialog = (page: Page, name: string | RegExp) => page.getByRole('dialog', { name });
/**
 * Looks for the word inside the element marked as current, because the mere label 'Home' is
 * visible from other places too.
 */
const seeHome = (page: Page) => page.locator('[aria-current]').getByText('Home', { exact: true }).waitFor();

/** What has just opened gets its history entry a moment after it is visible. */
async function goBack(page: Page): Promise<void> {
  await nextFrame(page);
  await page.goBack();
}

/**
 * Takes exactly one step. If a closed sheet had left an entry behind, the address would still be
 * the app's and the wait would time out.
 */
async function leave(page: Page): Promise<void> {
  await goBack(page);
  await page.waitForURL(`**${START}`);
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
    const startChat = page.getByRole('button', { name: 'Message', exact: true });
    // Opens from the profile the same chat that led there. The steps back must then pass the
    // profile, the chat and the inbox in turn, without merging the two visits to the chat.
    await startChat.click();
    await openInfo.waitFor();
    await goBack(page);
    await startChat.waitFor();
    await goBack(page);
    // Opens the contact info again over the chat, to see that Back closes just this sheet and
    // keeps the chat underneath.
    await openInfo.click();
    await dialog(page, 'Contact Info').waitFor();
    await goBack(page);
    await dialog(page, 'Contact Info').waitFor({ state: 'detached' });
    await goBack(page);
    await page.getByRole('region', { name: 'Inbox' }).waitFor();
    await goBack(page);
    await seeHome(page);

    await clickButton(page, 'Editorial');
    const articles = dialog(page, 'Kelumi Editorial').getByRole('link', { name: 'He Sold His Car to Buy a Bicycle' });
    await articles.click();
    await articles.waitFor({ state: 'detached' });
    // The article had replaced the list of the editorial. The first step brings the list back, and
    // only the second closes the dialog.
    await goBack(page);
    await articles.waitFor();
    await goBack(page);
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
    await nextFrame(page);
    // Three presses for three layers: the accessibility sheet, the settings and the profile, which
    // ends on Home. They are timed inside the page, 20 ms apart, because Playwright's own call
    // waits for each navigation and could never be this quick.
    await page.evaluate(() => {
      for (const delay of [0, 20, 40]) setTimeout(() => history.back(), delay);
    });
    await seeHome(page);

    await openSettings(page);
    // Closing the drawer must not cancel the reload.
    const closeAndReload = () => {
      document.querySelector<HTMLElement>('[aria-label="Close Sidebar"]')?.click();
      location.reload();
    };
    // The reload can tear down the page while `evaluate` is still running, so its rejection is
    // expected and ignored. The wait for the load begins first so as not to miss it.
    await Promise.all([page.waitForEvent('load'), page.evaluate(closeAndReload).catch(() => {})]);
    await seeHome(page);
    await clickButton(page, 'Store');
    await openSettings(page);
    await nextFrame(page);
    await page.keyboard.press('Escape');
    await dialog(page, 'Settings').waitFor({ state: 'detached' });
    // Unlike Playwright's, it takes into account that the closed drawer's entry is just being left.
    await page.evaluate(() => history.back());
    // One step leads from the profile to Home although the store was visited before: moving along
    // the bottom bar does not pile up places.
    await seeHome(page);
    await leave(page);
    expect(errors).toEqual([]);
  });

  test('returns to the rooms from the form that they opened, closes the reaction recorder, and asks before it discards a post', async () => {
    const { page, errors } = await visit(START);
    await openHome(page, 'tobi');
    await clickButton(page, 'Kelumi Rooms');
    await clickButton(page, 'Host');
    await dialog(page, 'Host a Kelumi Room').waitFor();
    await goBack(page);
    await dialog(page, 'Host a Kelumi Room').waitFor({ state: 'detached' });
    await goBack(page);
    await dialog(page, 'Kelumi Rooms').waitFor({ state: 'detached' });

    await clickButton(page, 'Reels');
    const recorder = page.getByRole('region', { name: 'Reaction recorder' });
    // Near its end, a playing reel covers its buttons.
    for (const name of ['Pause Reel', 'Reaction Recorder']) await page.getByRole('button', { name, exact: true }).first().press('Enter');
    await recorder.waitFor();
    await goBack(page);
    await recorder.waitFor({ state: 'detached' });
    await goBack(page);
    await seeHome(page);

    await clickButton(page, 'Create');
    await chooseFile(page, 'Upload', 'public/demo/kora.jpg');
    await page.getByRole('button', { name: /^Continue to Edit/ }).waitFor();
    // With a picture chosen there is something to lose, so Back brings up a question, and the
    // sheet closes only after 'Discard'.
    await goBack(page);
    await clickButton(page, 'Discard');
    await dialog(page, 'Create').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('returns from a post to the notifications or the profile, and from there to the place on Home', async () => {
    const { page, errors } = await visit(START);
    await openHome(page, 'amara');
    // Tells the old place from the top with a wide margin: the page is scrolled to 6000, and the
    // limit is 3000, so small shifts in the layout do not matter.
    const isFarDown = () => page.evaluate(() => scrollY > 3000);
    await page.evaluate(() => scrollTo(0, 6000));
    await clickButton(page, /^Notifications/);
    const notifications = dialog(page, 'Notifications');
    const like = notifications.getByRole('button', { name: /liked your post/ }).first();
    await like.click();
    await expect.poll(isFarDown).toBe(false);
    await goBack(page);
    await like.waitFor();
    await goBack(page);
    await notifications.waitFor({ state: 'detached' });
    // Read at once, without polling: the place on Home must already be right when the
    // notifications are gone.
    expect(await isFarDown()).toBe(true);

    await clickButton(page, /^Notifications/);
    const comment = notifications.getByRole('button', { name: /commented on your post/ }).first();
    await comment.click();
    await dialog(page, /comments$/).waitFor();
    await goBack(page);
    await dialog(page, /comments$/).waitFor({ state: 'detached' });
    // A trial click checks that the button is visible and not covered, but does not press it. So
    // the list is usable again, and no comments open.
    await comment.click({ trial: true });
    await goBack(page);
    await notifications.waitFor({ state: 'detached' });

    // Cards that are far away have no buttons.
    await cards(page)
      .getByRole('button', { name: /@(?!amara)/ })
      .last()
      .click();
    // The profile of another user than the one signed in, opened from a card far down on Home. Its
    // tiles are recognised by their number of views.
    const tile = page.getByRole('button', { name: / views$/ }).first();
    await tile.click();
    await tile.waitFor({ state: 'detached' });
    await goBack(page);
    await tile.waitFor();
    await goBack(page);
    await expect.poll(isFarDown).toBe(true);
    await leave(page);
    expect(errors).toEqual([]);
  });

  test('does not keep a guest on the sign-up sheet', async () => {
    const { page } = await visit(START);
    await openHome(page);
    await clickButton(page, 'Messages');
    // The sheet must not take a history entry of its own: a single step back from here leaves the
    // app instead of only closing the sheet.
    await dialog(page, 'Welcome to Kelumi').waitFor();
    await leave(page);
  });
});

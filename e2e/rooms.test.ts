/*
 * Plays a live room through from start to replay with two accounts that take turns in one browser
 * page. One account hosts, and the other listens anonymously, joins again by name and asks to
 * speak. After each switch of account the room has to be entered again from Home. The host then
 * approves the request and ends the room, which the replay depends on.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { PASSWORD } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { clickButton, openApp } from './testing/home.ts';

/** Switches to the account that `choose` picks in the switcher, and returns to Home. */
async function switchAccount(page: Page, choose: () => Promise<void>): Promise<void> {
  await clickButton(page, 'Profile');
  await clickButton(page, 'Switch or add account');
  await choose();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await clickButton(page, 'Home');
}

async function enterRoom(page: Page, { anonymously = false } = {}): Promise<void> {
  await clickButton(page, /^Listen live/);
  // Set either way: a preview that is reopened at once still has its last choice.
  await page.getByRole('switch', { name: 'Listen anonymously' }).setChecked(anonymously);
  await clickButton(page, 'Start Listening');
}

describeInBrowser('live rooms', serveDemo, ({ visit }) => {
  test('two accounts of one device meet in a room: one hosts, the other asks to speak, and both are in the replay', async () => {
    const { page, errors } = await visit();
    const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
    const player = page.getByRole('region', { name: 'Active room' });
    await openApp(page, '/', 'amara');
    await clickButton(page, 'Kelumi Rooms');
    await clickButton(page, 'Host');
    await page.getByLabel('What do you want to talk about?').fill('Who owns the night economy?');
    // The double click checks that pressing twice still leads into one room.
    await button('Go Live Now').dblclick();
    await button('Mic On').waitFor();
    await page.keyboard.press('Escape');
    await player.getByRole('button', { name: 'Mute' }).waitFor();

    await switchAccount(page, async () => {
      await clickButton(page, /^Sign in to existing account/);
      await page.getByLabel('Username, Email, or Phone').fill('tobi');
      await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
      await clickButton(page, 'Sign In');
    });
    // `count` does not wait, so the host's player must already be gone once the switch is
    // complete.
    expect(await player.count()).toBe(0);
    await enterRoom(page, { anonymously: true });
    await page.getByText('Listening anonymously').waitFor();
    // The text above has to be there first. Otherwise the missing buttons could simply mean that
    // the room has not opened yet.
    expect(await button('Request').or(button('Send Reaction')).count()).toBe(0);
    await clickButton(page, 'Leave');
    await enterRoom(page);
    await clickButton(page, 'Request');
    await button('Hand Raised').waitFor();
    await clickButton(page, 'Minimize Room');

    // This account is already known to the device, so picking it is enough and no password is
    // asked for.
    await switchAccount(page, () => clickButton(page, /^amara/i));
    await clickButton(page, /^Listen live/);
    await clickButton(page, 'Start Listening');
    // The 1 in the name is the raised hand of the other account.
    await clickButton(page, 'Room Participants & Requests, 1');
    await clickButton(page, 'Approve');
    await page.getByText('Speaker • Muted').waitFor();
    await page.keyboard.press('Escape');
    await button('End Room').dblclick();
    await page.getByRole('dialog', { name: 'Live room' }).waitFor({ state: 'detached' });

    await page.reload();
    await clickButton(page, 'Kelumi Rooms');
    await page.getByRole('tab', { name: 'Replays' }).click();
    await clickButton(page, /Listen Replay/);
    // Two speakers are the host and the approved listener, who counts without having unmuted.
    await page.getByRole('heading', { name: 'Speakers in this Session (2)' }).waitFor();
    expect(errors).toEqual([]);
  });
});

/*
 * Plays one story through a real browser: a held mouse button drives the joystick until a
 * character can be spoken to, then keys pick the answer. The steps form one chain, because the
 * single piece of evidence looked for after re-entry comes from that answer, and the reset comes
 * last.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { actWhenOffered, countColours, openGame } from './testing/gameStage.ts';
import { clickButton } from './testing/home.ts';

/** By keyboard, since a click waits for several frames, which are slow without a graphics card. */
const leaveGame = (page: Page) => page.getByRole('button', { name: 'Games Hub' }).press('Enter');

describeInBrowser('the games', serveDemo, ({ visit }) => {
  test('the accusation is played by touch and by keyboard, and its progress is kept', async () => {
    const { page, errors } = await visit();
    await openGame(page, 'Resume Investigation');
    await expect.poll(() => countColours(page)).toBeGreaterThan(100);

    // The joystick is in the lower left corner, above the bottom bar.
    await page.mouse.move(42, 687);
    // The button stays down until the dialog is open, so the stick is held while the offer to talk
    // is awaited.
    await page.mouse.down();
    await actWhenOffered(page, 'Talk to Sunny Ekpo');
    // Waiting for focus inside the dialog matters because the Tab that follows starts from the
    // focused element.
    await page.getByRole('dialog', { name: 'Sunny Ekpo' }).and(page.locator(':focus-within')).waitFor();
    await page.mouse.up();
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    await page.locator(':focus', { hasText: 'Take the evidence and thank him' }).press('Enter');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await leaveGame(page);

    await clickButton(page, 'Resume Investigation');
    await page.getByRole('button', { name: 'Evidence (1)' }).waitFor();
    await leaveGame(page);
    await page.getByRole('button', { name: 'Reset Story' }).first().click();
    await page.getByText('Accusation progress reset to Chapter 1.').waitFor();
    expect(errors).toEqual([]);
  });
});

import { chromium, type Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { findBrowser } from '../scripts/findBrowser.ts';
import { describeInBrowser, serveDemo } from './browser.ts';
import { clickButton, openHome } from './home.ts';

async function openAccusation(page: Page): Promise<void> {
  await openHome(page, 'amara');
  await page.locator('#header-games-btn').click();
  await clickButton(page, 'Resume Investigation');
}

/** By keyboard, since a click waits for several frames, which are slow without a graphics card. */
const leaveGame = (page: Page) => page.getByRole('button', { name: 'Games Hub' }).press('Enter');

/** How many colours the 3D view shows. Read within a frame, since the picture is gone after it. */
const countColours = (page: Page) =>
  page.evaluate(async () => {
    await new Promise(requestAnimationFrame);
    const pen = new OffscreenCanvas(64, 64).getContext('2d') as OffscreenCanvasRenderingContext2D;
    pen.drawImage(document.querySelector('canvas') as HTMLCanvasElement, 0, 0, 64, 64);
    return new Set(new Uint32Array(pen.getImageData(0, 0, 64, 64).data.buffer)).size;
  });

describeInBrowser('the games', serveDemo, ({ visit }) => {
  test('the accusation is played by touch and by keyboard, and its progress is kept', async () => {
    const { page, errors } = await visit('/api/health');
    await openAccusation(page);
    await expect.poll(() => countColours(page)).toBeGreaterThan(100);

    // The joystick is in the lower left corner, above the bottom bar.
    await page.mouse.move(42, 687);
    await page.mouse.down();
    await page.getByRole('button', { name: 'Talk to Sunny Ekpo' }).waitFor({ timeout: 90_000 });
    await page.keyboard.press('e');
    await page.getByRole('dialog', { name: 'Sunny Ekpo' }).waitFor();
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

  test('a device without 3D says so and leads back', async () => {
    const { page: visited } = await visit('/api/health');
    const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-3d-apis'] });
    onTestFinished(() => browser.close());
    const page = await browser.newPage();
    const errors: string[] = [];
    page.on('pageerror', ({ message }) => errors.push(message));
    await page.goto(visited.url());
    await openAccusation(page);
    await page.getByRole('heading', { name: '3D is not available on this device.' }).waitFor();
    await leaveGame(page);
    await page.getByRole('heading', { name: 'Kelumi 3D Arcades' }).waitFor();
    expect(errors).toEqual([]);
  });
});

import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { countColours, openGame } from './testing/gameStage.ts';
import { clickButton } from './testing/home.ts';

/** Puts a finger on the button and returns how to lift it. */
async function touch(page: Page, name: string): Promise<() => Promise<unknown>> {
  const { x = 0, y = 0 } = (await page.getByRole('button', { name, exact: true }).boundingBox()) ?? {};
  const screen = await page.context().newCDPSession(page);
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 20, y: y + 20 }] });
  return () => screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/** The first number in the element whose text matches. */
async function readNumber(page: Page, text: RegExp): Promise<number> {
  return Number(/\d+/.exec((await page.getByText(text).textContent()) ?? '')?.[0]);
}
const metresToGo = (page: Page) => readNumber(page, /^NEXT · TRADE FAIR/);
const speed = (page: Page) => readNumber(page, /^\d+ KM\/H$/);

describeInBrowser('the hover race', serveDemo, ({ visit }) => {
  test('is driven by touch and by keyboard, pauses and closes', async () => {
    const { page, errors } = await visit();
    await openGame(page, 'LAUNCH TIRELESS HOVER PURSUIT');
    await clickButton(page, 'Launch Pursuit (Survive 3,000m)');

    await expect.poll(() => countColours(page)).toBeGreaterThan(100);

    const liftFinger = await touch(page, 'GAS');
    await expect.poll(() => metresToGo(page), { timeout: 90_000 }).toBeLessThan(3000);
    await liftFinger();

    await page.keyboard.press('Escape');
    await page.getByText('Paused', { exact: true }).waitFor();
    const coasting = await speed(page);
    await page.keyboard.press('p');
    await page.keyboard.down('w');
    await expect.poll(() => speed(page), { timeout: 90_000 }).toBeGreaterThan(coasting);

    await clickButton(page, 'Close');
    await page.locator('canvas').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('offers the way back on a device without 3D', async () => {
    const { page, errors } = await visit();
    await page.addInitScript(() => {
      const { getContext } = HTMLCanvasElement.prototype;
      HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...request: [string]) {
        return request[0].startsWith('webgl') ? null : getContext.apply(this, request);
      } as typeof getContext;
    });
    await openGame(page, 'LAUNCH TIRELESS HOVER PURSUIT');
    await page.getByText('3D is not available on this device.').waitFor();
    await clickButton(page, 'Back to arcades');
    await page.getByRole('button', { name: 'LAUNCH TIRELESS HOVER PURSUIT' }).waitFor();
    expect(errors).toEqual([]);
  });
});

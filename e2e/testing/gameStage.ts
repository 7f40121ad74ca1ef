import type { Page } from 'playwright-core';
import { clickButton, openApp } from './home.ts';

/** Opens a game with its button in the hub. */
export async function openGame(page: Page, startLabel: string): Promise<void> {
  await openApp(page, '/', 'amara');
  await page.locator('#header-games-btn').click();
  await clickButton(page, startLabel);
}

/**
 * Waits for the button with this text and presses the action key in the same frame: the player walks on, and on a busy machine would be
 * out of reach before a key from here arrived.
 */
export const actWhenOffered = (page: Page, text: string) =>
  page.waitForFunction(
    (wanted) => {
      const isOffered = [...document.querySelectorAll('button')].some(({ textContent }) => textContent.includes(wanted));
      if (isOffered) document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'e', bubbles: true }));
      return isOffered;
    },
    text,
    { timeout: 90_000 },
  );

/** How many colours the 3D view shows. Read within a frame that is drawn, since the browser clears the canvas after it. */
export const countColours = (page: Page) =>
  page.evaluate(async () => {
    const pen = new OffscreenCanvas(64, 64).getContext('2d') as OffscreenCanvasRenderingContext2D;
    let colours = 0;
    for (let frame = 0; frame < 60 && colours < 2; frame++) {
      await new Promise(requestAnimationFrame);
      pen.drawImage(document.querySelector('canvas') as HTMLCanvasElement, 0, 0, 64, 64);
      colours = new Set(new Uint32Array(pen.getImageData(0, 0, 64, 64).data.buffer)).size;
    }
    return colours;
  });

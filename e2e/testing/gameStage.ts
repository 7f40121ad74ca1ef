import type { Page } from 'playwright-core';
import { clickButton, openHome } from './home.ts';

/** Opens a game with its button in the hub. */
export async function openGame(page: Page, startLabel: string): Promise<void> {
  await openHome(page, 'amara');
  await page.locator('#header-games-btn').click();
  await clickButton(page, startLabel);
}

/** How many colours the 3D view shows. Read within a frame, since the browser clears the canvas after it. */
export const countColours = (page: Page) =>
  page.evaluate(async () => {
    await new Promise(requestAnimationFrame);
    const pen = new OffscreenCanvas(64, 64).getContext('2d') as OffscreenCanvasRenderingContext2D;
    pen.drawImage(document.querySelector('canvas') as HTMLCanvasElement, 0, 0, 64, 64);
    return new Set(new Uint32Array(pen.getImageData(0, 0, 64, 64).data.buffer)).size;
  });

/*
 * Paces gestures by the page's rendering: `swipe` sends raw touch events and waits with
 * `nextFrame` after each move, so the page can react in between.
 */
import type { Page } from 'playwright-core';

/**
 * Callbacks run before their frame is painted, so the second one runs only after the first frame
 * is done.
 */
export const nextFrame = (page: Page) =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));

/** Drags one finger across the screen, by the given pixels. */
export async function swipe(page: Page, { x, y }: { x: number; y: number }, dx: number, dy: number): Promise<void> {
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove', part: number) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + dx * part, y: y + dy * part }] });
  await touch('touchStart', 0);
  for (const part of [0.1, 0.25, 0.5, 0.75, 1]) {
    await touch('touchMove', part);
    await nextFrame(page);
  }
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

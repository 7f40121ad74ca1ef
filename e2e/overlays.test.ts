/*
 * Tests the shared behaviour of overlays on a gallery page that is built and served just for this
 * purpose. The page shows what happened in two elements, a click counter and the name of the
 * handler that ran last, and the tests read these instead of calling components. Dismissals are
 * plain functions taking the page, so the same checks run with the Escape key, a tap beside the
 * overlay or a drag. Positions are measured only after animations have ended, since a moving
 * overlay would give changing numbers.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { build, preview } from 'vite';
import { expect, test } from 'vitest';
import { describeInBrowser } from './testing/browser.ts';
import { clickButton, pressEscape } from './testing/home.ts';
import { nextFrame, swipe } from './testing/touch.ts';

/** Builds and serves the kit's gallery page, which the production build omits. */
async function serveKit() {
  const outDir = mkdtempSync(join(tmpdir(), 'kelumi-kit-'));
  // The output folder lies outside the project, where Vite does not empty it unless told to.
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: true, rolldownOptions: { input: 'kit.html' } } });
  // Port 0 lets the system pick a free port. The address Vite reports ends in a slash, which is
  // cut off so that a path like `/kit` can be appended.
  const server = await preview({ logLevel: 'error', build: { outDir }, preview: { port: 0 } });
  return {
    origin: server.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '',
    async stop() {
      await server.close();
      rmSync(outDir, { recursive: true });
    },
  };
}

/**
 * Waits a frame first, so that an animation triggered by the previous action has started and can
 * be seen. If no dialog is open, the condition is true at once.
 */
const animationsDone = async (page: Page) => {
  await nextFrame(page);
  await page.waitForFunction(() => !document.querySelector('[role=dialog]')?.getAnimations().length);
};

/** Drags the open overlay by its title with one finger. */
async function dragByTitle(page: Page, dx: number, dy: number): Promise<void> {
  const { x = 0, y = 0 } = (await page.getByRole('dialog').getByRole('heading').boundingBox()) ?? {};
  // The finger starts 30 px right of and 12 px below the heading's corner, and thus on the text
  // rather than on its edge.
  await swipe(page, { x: x + 30, y: y + 12 }, dx, dy);
}

const escapeKey = (page: Page) => page.keyboard.press('Escape');
/**
 * A point near the top left corner, which the overlays tested here leave uncovered.
 */
const tapBackdrop = (page: Page) => page.touchscreen.tap(8, 8);

describeInBrowser('overlays', serveKit, ({ visit }) => {
  test('stack in opening order, close one at a time, restore focus and stop clicks from bubbling', async () => {
    const { page, errors } = await visit('/kit');
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    const dialog = (name: string) => page.getByRole('dialog', { name });
    // Polls, because focus can return a moment after the overlay is gone. The name is passed as an
    // argument since the function runs in the browser and cannot see this scope.
    const focused = (name: string) => page.waitForFunction((text) => document.activeElement?.textContent === text, name);
    const clicks = page.locator('[data-clicks]');

    await button('Full screen').click();
    await dialog('Tip Amara').getByRole('button', { name: 'Forgot?' }).click();
    // The sheet comes before the full screen in the source but opened later, so it must be on top.
    await dialog('318 comments').getByRole('button', { name: 'More' }).first().click();
    await page.getByRole('menuitem', { name: 'Reply' }).click();

    // Only the topmost overlay can be found by role, because it hides the others from screen readers.
    for (const name of ['Delete this post?', '318 comments', 'Tip Amara']) await pressEscape(dialog(name));
    await focused('Full screen');
    // Four clicks were made, but the counter behind the overlays saw just the one on "Full
    // screen".
    expect(await clicks.textContent()).toBe('1');
    expect(errors).toEqual([]);
  });

  // Each row names the button that opens an overlay and the ways to dismiss it. The sheet is
  // dragged down and the drawer to the right, while the wide dialog has no drag.
  test.each([
    ['Short sheet', [escapeKey, tapBackdrop, (page: Page) => dragByTitle(page, 0, 190)]],
    ['Wide dialog', [escapeKey, tapBackdrop]],
    ['Side drawer', [escapeKey, tapBackdrop, (page: Page) => dragByTitle(page, 280, 0)]],
  ])('%s: dismissal closes it, is ignored or is routed apart from the close button', async (name, dismissals) => {
    const { page, errors } = await visit('/kit');
    const overlay = page.getByRole('dialog');
    const outcome = page.locator('[data-outcome]');
    const open = async () => {
      await clickButton(page, name);
      await overlay.waitFor();
      await animationsDone(page);
    };
    const expectClosedBy = async (handler: string) => {
      await overlay.waitFor({ state: 'detached' });
      expect(await outcome.textContent()).toBe(handler);
    };

    // The mode is chosen while no overlay covers its button. With three dismissals, the two modes
    // make six rounds of opening and closing.
    for (const [mode, handler] of [
      ['Closes', 'onClose'],
      ['Minimises', 'onDismiss'],
    ] as const) {
      await clickButton(page, mode);
      for (const dismiss of dismissals) {
        await open();
        await dismiss(page);
        await expectClosedBy(handler);
      }
    }
    // The mode is still "Minimises" here, so a dismissal would report `onDismiss`, yet the close
    // button must report `onClose`.
    await open();
    await clickButton(page, 'Close');
    await expectClosedBy('onClose');

    await clickButton(page, 'Is ignored');
    await open();
    // The overlay stays open through all dismissals below. Comparing its box with this one shows
    // that a drag springs back completely.
    const position = await overlay.boundingBox();
    for (const dismiss of dismissals) {
      await dismiss(page);
      await animationsDone(page);
      expect([await outcome.textContent(), await overlay.boundingBox()]).toEqual(['', position]);
    }
    await clickButton(page, 'Close');
    await expectClosedBy('onClose');
    expect(errors).toEqual([]);
  });

  test('the second click of a double click that closes an overlay does not reach the page behind it', async () => {
    const { page } = await visit('/kit');
    await clickButton(page, 'Side drawer');
    await animationsDone(page);
    await page.evaluate(() => {
      document.title = 'Clicks:';
      // `detail` is the browser's click count: 1 for a single click and 2 for the second click of
      // a double click.
      document.addEventListener('click', ({ detail }) => {
        document.title += detail;
      });
    });
    await page.getByRole('button', { name: 'Close', exact: true }).dblclick();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await clickButton(page, 'Side drawer');
    // The two ones are the first half of the double click and the click that reopened the drawer.
    // Had the second half reached the page, the title would contain a 2.
    expect(await page.title()).toBe('Clicks:11');
  });

  test("the side drawer stays inside the app's column, navigates back from a sub-panel and restores focus", async () => {
    const { page, errors } = await visit('/kit');
    await page.setViewportSize({ width: 1280, height: 800 });
    await clickButton(page, 'Side drawer');
    await clickButton(page, 'Privacy');
    await animationsDone(page);
    // The drawer ends at 500 + 380 = 880, which leaves 400 px of the 1280 px window free on its
    // right.
    expect(await page.getByRole('dialog', { name: 'Privacy' }).boundingBox()).toEqual({ x: 500, y: 0, width: 380, height: 800 });
    await clickButton(page, 'Back');
    await page.getByRole('dialog', { name: 'Settings' }).waitFor();
    // This point is to the right of the drawer and outside the column, and must still count as the
    // backdrop.
    await page.mouse.click(1200, 400);
    await page.waitForFunction(() => document.activeElement?.textContent === 'Side drawer');
    expect(errors).toEqual([]);
  });
});

/*
 * Plays the cadet game end to end in a real browser page. A save is planted in local storage so
 * that the player starts near the commandant, then the test opens the game, aborts a drill,
 * completes the convoy scenario and reads the same storage entry back. The entry's key derives
 * from the account's id, so the order matters: fetch the account, plant the save, then open the
 * game.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { GameSaveStore } from '#/client/games/save/GameSaveStore.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { actWhenOffered } from './testing/gameStage.ts';
import { apiAs, clickButton, openHome } from './testing/home.ts';

/** Pushes the joystick up until the commandant can be talked to, and does so. */
async function walkToCommandant(page: Page): Promise<void> {
  const view = await page.getByRole('img', { name: 'training grounds' }).boundingBox();
  if (!view) throw new Error('The 3D view is not visible.');
  // The middle of the joystick.
  const [x, y] = [view.x + 72, view.y + view.height - 72];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Screen y grows downwards, so subtracting 22 pushes the stick up. The mouse button stays down
  // until the action has been taken, which keeps the player walking in the meantime.
  await page.mouse.move(x, y - 22);
  await actWhenOffered(page, 'Tactical Scenario');
  await page.mouse.up();
}

/** Clicks until the page has no such button, because the game can take a click for the rest of a double tap. */
async function choose(page: Page, label: string): Promise<void> {
  // Without this wait, a button that has not appeared yet would count as already gone, and the
  // function below would finish without a click.
  await page.getByRole('button', { name: label }).waitFor();
  await page.waitForFunction((text) => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent.includes(text));
    button?.click();
    return !button;
  }, label);
}

describeInBrowser('the cadet game', serveDemo, ({ visit }) => {
  test('a cadet walks to the commandant, commands the convoy, and keeps the promotion', async () => {
    const { page, errors } = await visit();
    const amara = await apiAs(page, 'amara');
    const key = GameSaveStore.getKey((await amara('GET', '/api/auth/me')).user.id);
    // Close to the commandant.
    const save = { version: 1, military: { playerPos: [10, 0, -7] } };
    // The function runs inside the page and cannot see the test's variables, so key and text
    // travel as its argument.
    await page.evaluate(([name, text]) => localStorage.setItem(name, text), [key, JSON.stringify(save)] as const);
    await openHome(page, 'amara');
    await page.setViewportSize({ width: 320, height: 480 });
    await clickButton(page, 'Kelumi Games');
    await clickButton(page, 'Enter Academy');
    await page.getByText('Military Academy · Recruit').waitFor();
    // An empty view compresses to a few kilobytes.
    await expect.poll(async () => (await page.locator('canvas').screenshot()).length).toBeGreaterThan(50_000);

    await clickButton(page, 'Start Agility Drill');
    const [clock, notice] = await Promise.all(
      [/^Drill Time: /, /^Obstacle Agility Drill Initiated/].map((text) => page.getByText(text).boundingBox()),
    );
    // The notice's bottom edge has to lie above the clock's top edge, so that the two do not
    // overlap in a window 320 pixels wide.
    expect((notice?.y ?? 0) + (notice?.height ?? 0)).toBeLessThan(clock?.y ?? 0);
    await choose(page, 'Abort Drill');

    await walkToCommandant(page);
    await choose(page, 'northern ridge');
    await choose(page, 'Confirm Command Report');
    await page.getByText('Military Academy · Officer Cadet').waitFor();
    await clickButton(page, 'Games Hub');
    await page.locator('canvas').waitFor({ state: 'detached' });

    const { military } = JSON.parse((await page.evaluate((name) => localStorage.getItem(name), key)) ?? '');
    expect(military).toMatchObject({ rank: 'Officer Cadet', trainingScore: 200 });
    expect(errors).toEqual([]);
  });
});

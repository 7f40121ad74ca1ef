import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { GameSaveStore } from '#/client/games/save/GameSaveStore.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, clickButton, openHome } from './testing/home.ts';

/** Pushes the joystick up until the commandant can be talked to. */
async function walkToCommandant(page: Page): Promise<void> {
  const view = await page.getByRole('img', { name: 'training grounds' }).boundingBox();
  if (!view) throw new Error('The 3D view is not visible.');
  // The middle of the joystick.
  const [x, y] = [view.x + 72, view.y + view.height - 72];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Half of the full speed, so that he stays in reach for a while.
  await page.mouse.move(x, y - 22);
  await page.getByRole('button', { name: /Tactical Scenario/ }).waitFor();
  await page.mouse.up();
}

/** Clicks again if the game took the click for the rest of a double tap. */
async function choose(page: Page, name: string | RegExp): Promise<void> {
  const button = page.getByRole('button', { name });
  await button.click();
  while (await button.isVisible()) await button.click({ timeout: 1000 }).catch(() => {});
}

describeInBrowser('the cadet game', serveDemo, ({ visit }) => {
  test('a cadet walks to the commandant, commands the convoy, and keeps the promotion', async () => {
    const { page, errors } = await visit('/api/health');
    const amara = await apiAs(page, 'amara');
    const key = GameSaveStore.getKey((await amara('GET', '/api/auth/me')).user.id);
    // Software rendering reaches only a few frames per second: the way is short, and the view small.
    const save = { version: 1, military: { playerPos: [10, 0, -7] } };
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
    expect((notice?.y ?? 0) + (notice?.height ?? 0)).toBeLessThan(clock?.y ?? 0);
    await clickButton(page, 'Abort Drill');

    await walkToCommandant(page);
    await page.keyboard.press('e');
    await choose(page, /northern ridge/);
    await choose(page, 'Confirm Command Report');
    await page.getByText('Military Academy · Officer Cadet').waitFor();
    await clickButton(page, 'Games Hub');
    await page.locator('canvas').waitFor({ state: 'detached' });

    const { military } = JSON.parse((await page.evaluate((name) => localStorage.getItem(name), key)) ?? '');
    expect(military).toMatchObject({ rank: 'Officer Cadet', trainingScore: 200 });
    expect(errors).toEqual([]);
  });
});

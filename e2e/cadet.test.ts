import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './browser.ts';
import { clickButton, openHome } from './home.ts';

/** Walks from the flagpole towards the commandant, until the cadet can talk to him. */
async function walkToCommandant(page: Page): Promise<void> {
  const view = await page.getByRole('img', { name: 'training grounds' }).boundingBox();
  if (!view) throw new Error('The 3D view is not visible.');
  // The middle of the joystick.
  const [x, y] = [view.x + 72, view.y + view.height - 72];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Half of the full speed, so that he stays in reach for a while.
  await page.mouse.move(x + 16, y - 16);
  await page.getByRole('button', { name: /Tactical Scenario/ }).waitFor();
  await page.mouse.up();
}

describeInBrowser('the cadet game', serveDemo, ({ visit }) => {
  test('a cadet walks to the commandant, commands the convoy, and keeps the promotion', async () => {
    const { page, errors } = await visit('/api/health');
    await openHome(page, 'amara');
    await clickButton(page, 'Kelumi Games');
    await clickButton(page, 'Enter Academy');
    await page.getByText('Military Academy · Recruit').waitFor();
    // An empty view compresses to a few kilobytes.
    await expect.poll(async () => (await page.locator('canvas').screenshot()).length).toBeGreaterThan(100_000);

    await walkToCommandant(page);
    await page.keyboard.press('e');
    await clickButton(page, /northern ridge/);
    await clickButton(page, 'Confirm Command Report');
    await clickButton(page, 'Games Hub');

    await clickButton(page, 'Enter Academy');
    await page.getByText('Military Academy · Officer Cadet').waitFor();
    await page.getByText('Points: 200').waitFor();
    await clickButton(page, 'Games Hub');
    await page.locator('canvas').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });
});

import { expect, test } from 'vitest';
import { describeInBrowser, serveProduct } from './testing/browser.ts';

describeInBrowser('the built product', serveProduct, ({ visit }) => {
  test('starts on a phone, loads the feed and lets a guest browse the public tabs', async () => {
    const { page, errors } = await visit('/api/health');
    // Paused, so that the splash screen cannot time out while the page is still loading.
    await page.clock.install({ time: Date.now() - 600_000 });
    await page.clock.pauseAt(Date.now());
    await page.goto(new URL('/', page.url()).href);
    const clickButton = (name: string) => page.getByRole('button', { name, exact: true }).click();
    // The splash screen covers the app for the first seconds.
    const splash = page.getByRole('img', { name: 'KELUMI', exact: true });
    await splash.waitFor();
    await page.clock.resume();
    await page.getByText('No posts to show yet.').waitFor();
    await page.clock.fastForward(5400);
    await splash.waitFor({ state: 'detached' });

    await clickButton('Reels');
    await page.getByRole('heading', { name: 'No Reels available right now.' }).waitFor();
    await clickButton('Home');
    await clickButton('Creator Wallet & Earnings');
    await page.getByRole('dialog').waitFor();
    expect(errors).toEqual([]);
  });
});

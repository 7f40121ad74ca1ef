import { expect, test } from 'vitest';
import { describeInBrowser, serveProduct } from './browser.ts';

describeInBrowser('the built product', serveProduct, ({ visit }) => {
  test('starts on a phone, reaches its API and shows guests what is open to them', async () => {
    const { page, errors } = await visit('/api/health');
    await page.clock.install();
    await page.goto(new URL('/', page.url()).href);
    const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
    await page.getByText('No posts to show yet.').waitFor();
    // The hello covers everything for its first seconds.
    const hello = page.getByRole('img', { name: 'KELUMI', exact: true });
    expect(await hello.isVisible()).toBe(true);
    await page.clock.fastForward(5400);
    await hello.waitFor({ state: 'detached' });

    await press('Reels');
    await page.getByRole('heading', { name: 'Reels is not here yet' }).waitFor();
    await press('Home');
    await press('Creator Wallet & Earnings');
    await page.getByRole('dialog').waitFor();
    expect(errors).toEqual([]);
  });
});

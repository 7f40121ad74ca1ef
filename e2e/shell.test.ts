import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { PASSWORD } from '../scripts/demo/world.ts';
import { describeInBrowser, serveDemo } from './browser.ts';
import { cards, enter, join, press } from './home.ts';

const signUp = (page: Page) => page.getByRole('dialog', { name: 'Welcome to Kelumi' });
const likes = (page: Page, pressed: boolean) => page.getByRole('button', { name: /^Like,/, pressed });
/** The demo's posts fill several pages of this size. */
const inSmallPages = (page: Page) =>
  page.route('**/api/posts/feed?*', (route) => route.continue({ url: route.request().url().replace('limit=20', 'limit=4') }));

describeInBrowser('the shell', serveDemo, ({ visit }) => {
  test('a guest pages through Home, and is asked to sign up for what members have and after five posts', async () => {
    const { page, errors } = await visit('/api/health');
    await inSmallPages(page);
    await enter(page);
    await press(page, 'Messages');
    await signUp(page).waitFor();

    await page.reload();
    await cards(page).first().waitFor();
    expect(await signUp(page).count()).toBe(0);
    while ((await signUp(page).count()) === 0) await page.mouse.wheel(0, 300);
    const tops = await cards(page).evaluateAll((all) => all.map((card) => card.getBoundingClientRect().top));
    expect(tops.filter((top) => top < 844).length).toBeGreaterThanOrEqual(5);
    expect(errors).toEqual([]);
  });

  test('a member pages to the end of the feed, and hears why a like was refused', async () => {
    const { page, errors } = await visit('/api/health');
    await inSmallPages(page);
    await enter(page, 'tobi');
    const all = await page.evaluate(async () => (await (await fetch('/api/posts/feed?limit=50')).json()).data.count);
    expect(all).toBeGreaterThan(10);
    const reachEnd = async () => {
      await cards(page).last().scrollIntoViewIfNeeded();
      return cards(page).count();
    };
    await expect.poll(reachEnd, { timeout: 6000 }).toBe(all);

    // The session was ended on another device.
    await page.evaluate(async () => {
      const headers = { Authorization: `Bearer ${localStorage.getItem('kelumi_token')}` };
      await fetch('/api/auth/logout', { method: 'POST', headers });
    });
    const before = await likes(page, false).count();
    await likes(page, false).first().click();
    await page.getByText('Authentication required.').waitFor();
    expect(await likes(page, false).count()).toBe(before);
    expect(errors).toEqual([]);
  });

  test('a shared link opens its post on top, until a pull refreshes the feed', async () => {
    const { page, errors } = await visit('/api/health');
    await enter(page);
    const ids = await cards(page).evaluateAll((all) => all.map(({ id }) => id));
    const topId = () => cards(page).first().getAttribute('id');
    await page.goto(new URL(`/?post=${ids.at(-1)?.replace('post-card-', '')}`, page.url()).href);
    await expect.poll(topId, { timeout: 6000 }).toBe(ids.at(-1));

    const screen = await page.context().newCDPSession(page);
    // A pull right after a movement of the page does not count.
    const pull = async () => {
      await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 250, y: 110 }] });
      for (const y of [150, 200, 260]) await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: 250, y }] });
      await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
      await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      return topId();
    };
    await expect.poll(pull, { timeout: 6000 }).toBe(ids[0]);
    expect(errors).toEqual([]);
  });

  test('a lost network is told, and what cannot be opened without it takes nothing else away', async () => {
    const { page } = await visit('/api/health');
    // Under "localhost" the network is taken for granted. Without the offline worker nothing was fetched ahead.
    await page.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'serviceWorker'));
    await page.goto(page.url().replace('localhost', '127.0.0.1'));
    await enter(page, 'zainab');
    await page.context().setOffline(true);
    await page.getByText('You are offline').waitFor();
    await press(page, /^Notifications/);
    await page.getByText('Could not open this. Check your connection and try again.').waitFor();
    expect(await cards(page).first().isVisible()).toBe(true);

    await page.context().setOffline(false);
    await page.getByText('You are offline').waitFor({ state: 'detached' });
    await press(page, /^Notifications/);
    await page.getByRole('dialog', { name: 'Notifications' }).waitFor();
  });

  test('two accounts on one device keep apart', async () => {
    const { page, errors } = await visit('/api/health');
    await join(page, 'new_here');
    await enter(page, 'amara');
    await press(page, /^Messages, \d/);
    await press(page, 'Profile');
    await press(page, 'Switch or add account');
    await press(page, /^Sign in to existing account/);
    await page.getByLabel('Username, Email, or Phone').fill('new_here');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await press(page, 'Sign In');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await press(page, 'Home');
    await likes(page, false).first().waitFor();
    expect(await likes(page, true).count()).toBe(0);
    await press(page, 'Messages');

    await press(page, 'Profile');
    await press(page, 'Switch or add account');
    await press(page, /^amara/);
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await press(page, 'Home');
    await likes(page, true).first().waitFor();
    expect(errors).toEqual([]);
  });
});

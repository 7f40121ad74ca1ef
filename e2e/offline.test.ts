import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './browser.ts';
import { cards, enter, press } from './home.ts';

/** Under "localhost" no offline worker runs. */
async function serveByNumber() {
  const product = await serveDemo();
  return { ...product, address: product.address.replace('localhost', '127.0.0.1') };
}

const WITHIN = { timeout: 10_000 };

const keptPaths = (page: Page) =>
  page.evaluate(async () => {
    const caching = (await caches.keys()).map(async (name) => (await caches.open(name)).keys());
    return (await Promise.all(caching)).flat().map(({ url }) => url.replace(location.origin, ''));
  });

const loadedAssets = (page: Page) =>
  page.evaluate(() => performance.getEntriesByType('resource').flatMap(({ name }) => /\/assets\/.+/.exec(name) ?? []));

describeInBrowser('the offline worker', serveByNumber, ({ visit }) => {
  test('starts the app without a network after a single visit', async () => {
    const { page, errors } = await visit();
    const { origin } = new URL(page.url());
    await cards(page).first().waitFor();
    const app = ['/', ...(await loadedAssets(page))];
    await expect.poll(() => keptPaths(page), WITHIN).toEqual(expect.arrayContaining(app));

    await page.context().setOffline(true);
    await page.goto(`${origin}/?post=from-a-link`);
    await page.getByRole('button', { name: 'Home', exact: true }).waitFor();
    await page.goto(`${origin}/never-seen`);
    await page.getByRole('heading', { name: "You're Offline" }).waitFor();
    expect(errors).toEqual([]);
  });

  test('lets a screen that was never loaded wait for the network', async () => {
    const { page, errors } = await visit();
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    await enter(page, 'amara');

    await page.context().setOffline(true);
    await press(page, 'Editorial');
    await page.getByRole('status', { name: 'Opening' }).waitFor();
    await page.context().setOffline(false);
    await page.getByRole('dialog', { name: 'Kelumi Editorial' }).waitFor();
    expect(errors).toEqual([]);
  });

  test('keeps nothing of an account', async () => {
    const { page } = await visit('/api/health');
    const { origin } = new URL(page.url());
    await enter(page, 'amara');
    await page.waitForFunction(() => navigator.serviceWorker.controller);

    // The page that ends a sign-in holds its session, and leads back to the app.
    await page.goto(`${origin}/api/auth/google/callback?error=access_denied`);
    await page.waitForURL((url) => url.pathname === '/');
    await page.goto(`${origin}/register?oauth_handoff=one-time-code`);
    await cards(page).first().waitFor({ state: 'attached' });
    await expect.poll(() => keptPaths(page), WITHIN).toContain('/register');
    expect((await keptPaths(page)).filter((path) => /^\/api\/(?!posts\/media\/|avatars\/)|oauth/.test(path))).toEqual([]);
  });
});

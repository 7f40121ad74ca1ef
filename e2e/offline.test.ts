import { expect, test } from 'vitest';
import { describeInBrowser, serveProduct } from './browser.ts';

/** Under "localhost" no offline worker runs. */
async function serveByNumber() {
  const product = await serveProduct();
  return { ...product, address: product.address.replace('localhost', '127.0.0.1') };
}

describeInBrowser('the offline worker', serveByNumber, ({ visit }) => {
  test('starts the app without a network and keeps nothing of an account', async () => {
    const { page } = await visit();
    const origin = new URL(page.url()).origin;
    await page.waitForFunction(() => navigator.serviceWorker.controller);

    // The page that ends a sign-in holds its session, and leads back to the app.
    await page.goto(`${origin}/api/auth/google/callback?error=access_denied`);
    await page.waitForURL((url) => url.pathname === '/');
    await page.evaluate(() => fetch('/api/auth/me', { headers: { Authorization: 'Bearer secret' } }));
    await page.goto(`${origin}/?oauth_handoff=one-time-code`);
    await page.getByRole('button', { name: 'Home', exact: true }).waitFor();
    await page.waitForFunction(() => caches.match('/'));
    const kept = await page.evaluate(async () => {
      const caching = (await caches.keys()).map(async (name) => (await caches.open(name)).keys());
      return (await Promise.all(caching)).flat().map(({ url }) => url);
    });
    expect(kept.filter((url) => /\/api\/auth|oauth/.test(url))).toEqual([]);

    await page.context().setOffline(true);
    await page.goto(`${origin}/?post=from-a-link`);
    await page.getByRole('button', { name: 'Home', exact: true }).waitFor();
    await page.goto(`${origin}/never-seen`);
    await page.getByRole('heading', { name: "You're Offline" }).waitFor();
  });
});

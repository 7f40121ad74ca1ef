/*
 * Tests the service worker against a built client: starting without a network, loading screens
 * late, keeping account data out of the caches and moving an open page to a new build. The tests
 * mostly compare two lists, the paths held in Cache Storage and the assets the page has loaded.
 * Because the worker fills its caches in the background, they poll until the caches are complete
 * before going offline. The deployment test serves its own copy of the client from a temporary
 * folder, which `deploy` then rebuilds under the open page.
 */
import { cpSync, existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { buildClient } from '../scripts/clientBuild.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { cards, clickButton, openHome, openSettings, pressEscape } from './testing/home.ts';

/** The service worker is disabled on "localhost". */
async function serveOnLoopbackIp(folder?: string) {
  const product = await serveDemo({}, folder);
  // Browsers treat the loopback address as a secure context as well, which a service worker needs
  // to register without HTTPS.
  return { ...product, origin: product.origin.replace('localhost', '127.0.0.1') };
}

const cachedPaths = (page: Page) =>
  page.evaluate(async () => {
    // Collects the keys of all caches of the origin, whatever their names. Stripping the origin
    // leaves path and query, such as `/register`, while an entry from another origin would keep
    // its full URL.
    const caching = (await caches.keys()).map(async (name) => (await caches.open(name)).keys());
    return (await Promise.all(caching)).flat().map(({ url }) => url.replace(location.origin, ''));
  });

/**
 * `exec` returns an array with the matched part, which `flatMap` unpacks: an entry ending in
 * `/assets/index-a1.js` yields that path, and an entry without `/assets/` yields nothing.
 */
const loadedAssets = (page: Page) =>
  page.evaluate(() => performance.getEntriesByType('resource').flatMap(({ name }) => /\/assets\/.+/.exec(name) ?? []));

describeInBrowser('the service worker', serveOnLoopbackIp, ({ visit }) => {
  test('starts the app without a network after a single visit', async () => {
    const { page, errors } = await visit('/');
    const { origin } = new URL(page.url());
    await cards(page).first().waitFor();
    const app = ['/', ...(await loadedAssets(page))];
    await expect.poll(() => cachedPaths(page)).toEqual(expect.arrayContaining(app));

    await page.context().setOffline(true);
    // This address was not visited before, so its query must not keep the worker from answering
    // with the app. The unknown path below gets the offline page instead.
    await page.goto(`${origin}/?post=from-a-link`);
    await page.getByRole('button', { name: 'Home', exact: true }).waitFor();
    await page.goto(`${origin}/never-seen`);
    await page.getByRole('heading', { name: "You're Offline" }).waitFor();
    expect(errors).toEqual([]);
  });

  test('lets a screen that was never loaded wait for the network', async () => {
    const { page, errors } = await visit('/');
    // The controller stays null until a worker has taken over the page, and requests made before
    // that bypass it.
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    await openHome(page, 'amara');

    await page.context().setOffline(true);
    // The spinner can show before the worker has tried the network.
    const failedInWorker = page
      .context()
      .waitForEvent('requestfailed', (request) => Boolean(request.serviceWorker()) && request.url().includes('JournalOverlay'));
    // The wait for the failure starts together with the click, so a quick failure is not missed.
    // Going online any earlier could let the first attempt succeed, and nothing would have been
    // tested.
    await Promise.all([failedInWorker, clickButton(page, 'Editorial')]);
    await page.getByRole('status', { name: 'Opening' }).waitFor();
    await page.context().setOffline(false);
    await page.getByRole('dialog', { name: 'Kelumi Editorial' }).waitFor();
    expect(errors).toEqual([]);
  });

  test('opens the search and the tabs offline, although they were never opened before', async () => {
    const { page } = await visit();
    await openHome(page, 'amara');
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    const chunks = async () => (await cachedPaths(page)).filter((path) => /(SearchPanel|ProfilePage|KelumiSidebar)-.*\.js$/.test(path));
    await expect.poll(chunks).toHaveLength(3);
    // What they import can arrive after them.
    for (const path of await chunks()) await page.evaluate(`import('${path}').then(() => {})`);
    // The imports above add their dependencies to the page's resource entries, so this also waits
    // until those are cached.
    await expect.poll(() => cachedPaths(page)).toEqual(expect.arrayContaining(await loadedAssets(page)));

    await page.context().setOffline(true);
    await page.getByPlaceholder('Search').click();
    await page.getByRole('heading', { name: 'Recent Searches' }).waitFor();
    await page.keyboard.press('Escape');
    await openSettings(page);
    await clickButton(page, 'Log Out');
    await expect.poll(() => page.evaluate(() => localStorage.getItem('kelumi_token'))).toBeNull();
  });

  test('caches no account data', async () => {
    const { page } = await visit();
    const { origin } = new URL(page.url());
    await openHome(page, 'amara');
    await page.waitForFunction(() => navigator.serviceWorker.controller);

    // The sign-in callback page can contain a session token, and redirects to the app.
    await page.goto(`${origin}/api/auth/google/callback?error=access_denied`);
    await page.waitForURL((url) => url.pathname === '/');
    await page.goto(`${origin}/register?oauth_handoff=one-time-code`);
    await cards(page).first().waitFor({ state: 'attached' });
    // Seeing `/register` in a cache, without its query, shows that the worker has dealt with this
    // visit. Without this wait, the check below could pass simply because it ran too early.
    await expect.poll(() => cachedPaths(page)).toContain('/register');
    // Lists forbidden entries: `/api/posts/feed` would be reported, `/api/avatars/a.jpg` would
    // not, and any path containing `oauth` would be, including one kept in a query.
    expect((await cachedPaths(page)).filter((path) => /^\/api\/(?!posts\/media\/|avatars\/)|oauth/.test(path))).toEqual([]);
  });
});

/**
 * Shared by `serveOwnCopy`, which fills and finally deletes it, and `deploy`, which builds into
 * it.
 */
const installation = mkdtempSync(join(tmpdir(), 'kelumi-deployment-'));

async function serveOwnCopy() {
  // Needs a finished build in `dist`. The copy keeps that build intact for the comparison at the
  // end of the test.
  cpSync('dist', join(installation, 'dist'), { recursive: true });
  const { origin, stop } = await serveOnLoopbackIp(installation);
  return { origin, stop: () => stop().then(() => rmSync(installation, { recursive: true })) };
}

/** Replaces the served client by a new build, here of a page with nothing but a heading. */
async function deploy(): Promise<void> {
  cpSync('public/sw.js', join(installation, 'public/sw.js'));
  writeFileSync(
    join(installation, 'index.html'),
    '<html lang="en"><h1>Second build</h1><script type="module">document.title = 2</script></html>',
  );
  await buildClient({ root: installation, configFile: false });
}

describeInBrowser('a deployment', serveOwnCopy, ({ visit }) => {
  test('leaves an open page working, which offers the new version', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'amara');
    // A browser that has just started postpones updates of service workers.
    await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()));
    await deploy();

    // The dialog is opened after the deployment, so whatever it still has to load belongs to the
    // first build.
    await cards(page)
      .first()
      .getByRole('button', { name: /comments/ })
      .click();
    await pressEscape(page.getByRole('dialog', { name: /comments/ }));
    // The page looks for a new version whenever the user returns to it.
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await page.getByText('New Version Available').waitFor();
    await clickButton(page, 'Update now');
    await page.getByRole('heading', { name: 'Second build' }).waitFor();
    // The untouched `dist` tells which cached assets are from the first build:
    // `/assets/index-a1.js` is old if `dist/assets/index-a1.js` exists.
    const isOld = (path: string) => path.startsWith('/assets/') && existsSync(`dist${path}`);
    await expect.poll(async () => (await cachedPaths(page)).filter(isOld)).toEqual([]);
    expect(errors).toEqual([]);
  });
});

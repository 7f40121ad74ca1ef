import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { describeInBrowser, serveProduct } from './testing/browser.ts';
import { NEWER_BUILT_INS } from './testing/oldestBrowser.ts';

test('calls no function that the oldest supported browsers lack', () => {
  // Methods of instances cannot be found by name. The other browser tests run without them.
  const functions = Object.entries(NEWER_BUILT_INS).flatMap(([owner, names]) => names.map((name) => `${owner}.${name}`));
  const newer = new RegExp(`\\b(${functions.join('|').replaceAll('.', '\\.')})\\b`, 'g');
  expect(newer.test('Promise.withResolvers()')).toBe(true);
  // The folder also holds the scripts of earlier builds.
  const chunks = Object.values<{ file: string }>(JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8')));
  expect(chunks.length).toBeGreaterThan(0);
  expect(chunks.flatMap(({ file }) => readFileSync(`dist/${file}`, 'utf8').match(newer) ?? [])).toEqual([]);
});

describeInBrowser('the built product', serveProduct, ({ visit }) => {
  test('starts on a phone, loads the feed and lets a guest browse the public tabs', async () => {
    const { page, errors } = await visit();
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

  test('asks for an update in a browser that cannot run the app', async () => {
    const { page } = await visit();
    await page.addInitScript(() => Reflect.deleteProperty(Array.prototype, 'findLast'));
    await page.goto(new URL('/', page.url()).href);
    await page.getByRole('alert').getByText('Please update your browser').waitFor();
  });
});

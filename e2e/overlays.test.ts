import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, preview } from 'vite';
import { expect, test } from 'vitest';
import { describeInBrowser } from './browser.ts';

/** The page of the design system, which is no part of the product. */
async function serveKit() {
  const outDir = mkdtempSync(join(tmpdir(), 'kelumi-kit-'));
  await build({ logLevel: 'error', build: { outDir, emptyOutDir: true, rolldownOptions: { input: 'kit.html' } } });
  const server = await preview({ logLevel: 'error', build: { outDir }, preview: { port: 0 } });
  return {
    address: server.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '',
    async stop() {
      await server.close();
      rmSync(outDir, { recursive: true });
    },
  };
}

describeInBrowser('overlays', serveKit, ({ visit }) => {
  test('lie in the order of opening, close one by one, return the focus and keep their presses', async () => {
    const { page, errors } = await visit('/kit');
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    const dialog = (name: string) => page.getByRole('dialog', { name });
    const focused = (name: string) => page.waitForFunction((text) => document.activeElement?.textContent === text, name);
    const presses = page.locator('[data-presses]');

    await button('Full screen').click();
    await dialog('Tip Amara').getByRole('button', { name: 'Forgot?' }).click();
    // Opened last though it stands before the full screen in the source, so it must take the press.
    await dialog('318 comments').getByRole('button', { name: 'More' }).first().click();
    await page.getByRole('menuitem', { name: 'Reply' }).click();

    // Only the top one can be found by its name: it hides the others from screen readers.
    for (const name of ['Delete this post?', '318 comments', 'Tip Amara']) {
      await dialog(name).waitFor();
      await page.keyboard.press('Escape');
      await dialog(name).waitFor({ state: 'detached' });
    }
    await focused('Full screen');
    expect(await presses.textContent()).toBe('1');
    expect(errors).toEqual([]);
  });
});

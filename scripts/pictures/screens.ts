/*
 * Photographs several app screens in a phone-sized page and joins them into one picture. The phone
 * page signs in through the API and keeps the token in its storage, so the later loads find it
 * there. Each screen starts from a fresh load, which keeps the taps of one from affecting the
 * next. The caller's page is used only at the end, to lay out the screenshots.
 */
import type { Page } from 'playwright-core';
import { PASSWORD } from '../demo/client.ts';

const ORIGIN = 'http://localhost:3000';
const PHONE = { width: 390, height: 844 };
const GAP = 28;

/** The taps that lead to each screen, in the order of the strip. */
const SCREENS: string[][] = [[], ['Reels'], ['Messages', 'Amara Okafor'], ['Games'], ['Wallet']];

/** Renders the README's strip of screenshots. The demo must be running on port 3000. */
export async function renderScreens(page: Page, path: string): Promise<void> {
  const phone = await page.context().browser()?.newPage({ viewport: PHONE, deviceScaleFactor: 1.25, hasTouch: true, isMobile: true });
  if (!phone) throw new Error('The browser was closed.');
  // Storage belongs to an origin and the login URL is relative, so the app must be open before the
  // next step.
  await phone.goto(ORIGIN);
  await phone.evaluate(async (password) => {
    const body = JSON.stringify({ identifier: 'tobi', password });
    const response = await fetch('/api/auth/login', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
    localStorage.setItem('kelumi_token', (await response.json()).data.token);
    sessionStorage.setItem('kelumi_splash_shown', 'true');
  }, PASSWORD);

  const pictures: string[] = [];
  for (const taps of SCREENS) {
    await phone.goto(ORIGIN, { waitUntil: 'networkidle' });
    for (const name of taps) await phone.getByRole('button', { name }).first().click();
    await phone.waitForLoadState('networkidle');
    await phone.waitForTimeout(1500);
    const screenshot = await phone.screenshot({ type: 'jpeg', quality: 95 });
    pictures.push(`<img src="data:image/jpeg;base64,${screenshot.toString('base64')}">`);
  }
  await phone.close();

  // Five phones with gaps around them: 5 * (390 + 28) + 28 = 2118 wide and 844 + 56 = 900 high.
  const size = { width: SCREENS.length * (PHONE.width + GAP) + GAP, height: PHONE.height + 2 * GAP };
  await page.setViewportSize(size);
  await page.setContent(`<style>
    body { margin: 0; display: flex; gap: ${GAP}px; padding: ${GAP}px; background: radial-gradient(#3a1c05, #0b0907) }
    img { width: ${PHONE.width}px; border-radius: 36px; box-shadow: 0 0 0 1px #fff3 }
  </style>${pictures.join('')}`);
  await page.screenshot({ path });
}

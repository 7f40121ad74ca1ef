import type { Page, Request } from 'playwright-core';

/** The accessible name of what is tapped, or a function for any other gesture. */
export type Tap = string | RegExp | ((page: Page) => Promise<unknown>);

/** A tap, a text on the screen that it opens, and what to visit from there. A tap on its own only leads on to the next screen. */
export type Screen = Tap | [tap: Tap, shows: string | RegExp, ...next: Screen[]];

const TAPPABLE = ['tab', 'menuitem', 'link', 'switch', 'radio', 'combobox'] as const;

const OVERLAYS = '[role=dialog], [role=alertdialog], [role=menu]';

/** The topmost overlay, or the page if there is none. Overlays are added to the body in opening order. */
export const topLayer = (page: Page) => page.locator(`body, :is(${OVERLAYS}):visible`).last();

async function tap(page: Page, target: Tap): Promise<void> {
  if (typeof target === 'function') return void (await target(page));
  const options = { name: target, exact: true };
  const layer = topLayer(page);
  await TAPPABLE.reduce((found, role) => found.or(layer.getByRole(role, options)), layer.getByRole('button', options))
    .first()
    .click();
}

/** On a busy machine, a 3D game renders a frame in seconds. */
const MAX_SETTLE_MS = 90_000;

/** Returns a function that waits until nothing is loading or moving. Streamed media may load for ever. */
function watchActivity(page: Page): () => Promise<void> {
  const pending = new Set<Request>();
  page.on('request', (request) => request.resourceType() !== 'media' && pending.add(request));
  page.on('requestfinished', (request) => pending.delete(request));
  page.on('requestfailed', (request) => pending.delete(request));
  const settle = async () => {
    do {
      await Promise.allSettled([...pending].map(async (request) => (await request.response())?.finished()));
      await page.evaluate(async () => {
        const endsByItself = ({ playState, effect }: Animation) =>
          playState === 'running' && effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
        const nextFrame = () => new Promise(requestAnimationFrame);
        await nextFrame();
        // Not the animations' `finished`, which stays pending if one is paused meanwhile.
        do await nextFrame();
        while (document.getAnimations().some(endsByItself));
      });
    } while (pending.size > 0);
  };
  return async () => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const expired = new Promise<never>((_, reject) => {
      timer = setTimeout(() => {
        const loading = [...pending].map((request) => request.url()).join(', ');
        reject(new Error(`The screen still ${loading ? `loads ${loading}` : 'moves'} after ${MAX_SETTLE_MS / 1000} s.`));
      }, MAX_SETTLE_MS);
    });
    await Promise.race([settle(), expired]).finally(() => clearTimeout(timer));
  };
}

/** Closes the topmost overlay as a user would, or with Escape if it has no button for that. */
async function leave(page: Page): Promise<void> {
  const top = topLayer(page);
  const layer = await top.elementHandle();
  const button = top.getByRole('button', { name: /^Close\b/ });
  if (await button.count()) await button.first().click();
  else await page.keyboard.press('Escape');
  await layer?.waitForElementState('hidden');
}

/** Visits the screens one after the other, and closes the overlays that each of them has opened. */
export async function visitScreens(page: Page, screens: Screen[], visit: (name: string) => Promise<void>): Promise<void> {
  const settle = watchActivity(page);
  const overlays = page.locator(OVERLAYS).filter({ visible: true });
  let lastTap = '';
  async function walk(steps: Screen[], path: string[]): Promise<void> {
    for (const step of steps) {
      const [target, shows, ...next] = Array.isArray(step) ? step : [step];
      const taps = [...path, typeof target === 'function' ? target.name : String(target)];
      lastTap = taps.join(' > ');
      const open = await overlays.count();
      await tap(page, target);
      if (shows) await topLayer(page).getByText(shows).filter({ visible: true }).first().waitFor();
      await settle();
      if (!shows) continue;
      await visit(lastTap);
      await walk(next, taps);
      while ((await overlays.count()) > open) await leave(page);
    }
  }
  try {
    await walk(screens, []);
  } catch (cause) {
    throw new Error(`Could not go on from "${lastTap}".`, { cause });
  }
}

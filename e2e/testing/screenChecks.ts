import axe from 'axe-core';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './browser.ts';
import { openHome } from './home.ts';
import { type Screen, topLayer, visitScreens } from './screenWalk.ts';

/** By default axe skips the contrast of short texts, and of everything inside an element with a coloured `::after`, as all sheets have. */
const AXE_OPTIONS = {
  resultTypes: ['violations'] satisfies axe.resultGroups[],
  selectors: false,
  preload: false,
  // Many buttons show only a count, and their name says what they do: "Like Reel".
  rules: { 'label-content-name-mismatch': { enabled: false } },
  checks: { 'color-contrast': { options: { ignoreLength: true, ignorePseudo: true } } },
};

/** Axe cannot measure the contrast on a gradient, so the surfaces show a plain colour during the check. */
const PLAIN_SURFACES =
  '.accent { background: var(--color-orange) !important; transition: none !important } .glow { background-image: none !important }';

/** Runs in the page. Returns what is wrong inside `layer`. */
async function inspect(layer: Element, [options, plainSurfaces]: [axe.RunOptions, string]): Promise<string[]> {
  const style = document.head.appendChild(document.createElement('style'));
  style.textContent = plainSurfaces;
  // Axe also measures what is behind an overlay, which would double its time.
  const behind =
    layer === document.body ? [] : [...document.querySelectorAll<HTMLElement>('body > *')].filter((element) => !element.contains(layer));
  for (const element of behind) element.style.visibility = 'hidden';
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(layer, options);
  for (const element of behind) element.style.visibility = '';
  style.remove();
  const barriers = violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html, any, all, none }) => `${id}: ${[...any, ...all, ...none][0]?.message} ${html}`));

  const scrollers = [document.documentElement, ...layer.querySelectorAll('.overflow-y-auto')];
  const overflows = scrollers.flatMap((scroller) => {
    const excess = scroller.scrollWidth - scroller.clientWidth;
    if (excess <= 0) return [];
    const edge = scroller.getBoundingClientRect().left + scroller.clientWidth;
    const culprit = [...scroller.querySelectorAll('*')].find((element) => element.getBoundingClientRect().right > edge + 0.5);
    return `${excess} px too wide: ${(culprit ?? scroller).outerHTML}`;
  });

  return [...barriers, ...overflows].map((problem) => problem.slice(0, 400));
}

/** Failures of the server, values that were never set, and ids. */
const INTERNAL_TEXT =
  /.*(?:Endpoint .+ not found|\b(?:undefined|NaN)\b|\[object |\b(?:usr|post|reel|status|cmt|msg|conv|notif|tx)_[0-9a-z]{6}).*/g;

async function findProblems(page: Page, hasOtherColours: boolean): Promise<string[]> {
  const layer = topLayer(page);
  const options: axe.RunOptions = hasOtherColours ? { ...AXE_OPTIONS, runOnly: 'color-contrast' } : AXE_OPTIONS;
  const problems = await layer.evaluate(inspect, [options, PLAIN_SURFACES] as [axe.RunOptions, string]);
  const fields = layer.locator('input, textarea');
  const entries = await fields.evaluateAll((all: HTMLInputElement[]) => all.flatMap(({ value, placeholder }) => [value, placeholder]));
  const leaks = [await layer.innerText(), ...entries].flatMap((text) => text.match(INTERNAL_TEXT) ?? []);
  return [...problems, ...leaks.map((text) => `internal text: ${text}`)];
}

interface Area {
  area: string;
  /** A guest if there is none. */
  user?: string;
  screens: Screen[];
}

/** The tap after which the screens that were checked before show again in the light theme. */
export const LIGHT_THEME = 'Dark Mode';

/** On a machine without a graphics card, the 3D games can take minutes when it is busy. */
const STEP_TIMEOUT_MS = 180_000;
const TIMEOUT_MS = 600_000;

/** Visits every screen of the areas as a user would, and checks it. */
export function testScreens(areas: Area[]): void {
  describeInBrowser('every screen', serveDemo, ({ visit }) => {
    test.each(areas)(
      '$area: accessible, not too wide, without internal texts and errors',
      async ({ user, screens }) => {
        const { page, errors, logged } = await visit();
        page.setDefaultTimeout(STEP_TIMEOUT_MS);
        await page.setViewportSize({ width: 360, height: 800 });
        await page.addInitScript(axe.source);
        await openHome(page, user);
        await visitScreens(page, screens, async (name) => {
          // There is no payment provider here.
          const failed = logged.splice(0).filter((line) => !line.includes('/api/wallet/fund/reconcile'));
          const problems = await findProblems(page, name.includes(`${LIGHT_THEME} > `));
          expect.soft([...problems, ...errors.splice(0), ...failed], name).toEqual([]);
        });
      },
      TIMEOUT_MS,
    );
  });
}

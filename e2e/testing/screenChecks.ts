import axe from 'axe-core';
import type { Page } from 'playwright-core';
import { topLayer } from './screenWalk.ts';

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
async function inspect(layer: Element, [options, plainSurfaces]: [typeof AXE_OPTIONS, string]): Promise<string[]> {
  const style = document.head.appendChild(document.createElement('style'));
  style.textContent = plainSurfaces;
  const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(layer, options);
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

/** Must be called before the page loads. */
export const prepareChecks = (page: Page) => page.addInitScript(axe.source);

export async function findProblems(page: Page): Promise<string[]> {
  const layer = topLayer(page);
  const problems = await layer.evaluate(inspect, [AXE_OPTIONS, PLAIN_SURFACES] as [typeof AXE_OPTIONS, string]);
  const fields = layer.locator('input, textarea');
  const entries = await fields.evaluateAll((all: HTMLInputElement[]) => all.flatMap(({ value, placeholder }) => [value, placeholder]));
  const leaks = [await layer.innerText(), ...entries].flatMap((text) => text.match(INTERNAL_TEXT) ?? []);
  return [...problems, ...leaks.map((text) => `internal text: ${text}`)];
}

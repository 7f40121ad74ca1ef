import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { PASSWORD } from '../../scripts/demo/client.ts';

export const clickButton = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

/** Waits for a text on the page. A string must match the whole text. */
export const see = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).waitFor();

declare global {
  interface Window {
    unseenToasts?: string[];
  }
}

/**
 * Runs in the page. Looks for a toast with this text, and forgets it, so that a test sees each toast once. The first call starts to record
 * the toasts, because on a busy machine one can be gone before the test looks for it.
 */
function takeToast(text: string | RegExp): boolean {
  if (!window.unseenToasts) {
    const unseen: string[] = [];
    const known = new WeakSet<Element>();
    const record = () => {
      for (const toast of document.querySelectorAll('[aria-live] > *')) {
        if (!known.has(toast)) unseen.push(toast.textContent);
        known.add(toast);
      }
    };
    record();
    new MutationObserver(record).observe(document, { childList: true, subtree: true });
    window.unseenToasts = unseen;
  }
  const index = window.unseenToasts.findIndex((toast) => (typeof text === 'string' ? toast === text : text.test(toast)));
  return index >= 0 && window.unseenToasts.splice(index, 1).length > 0;
}

const recordToasts = (page: Page) => page.addInitScript(takeToast, '');

/** Waits for a toast, or finds one that has already faded out. A string must match the whole text. */
export const seeToast = (page: Page, text: string | RegExp) =>
  expect.poll(() => page.evaluate(takeToast, text), { message: `the toast "${text}"` }).toBe(true);

/** Closes an overlay with Escape. It listens to the key from when it has the focus, which can be later than it is visible. */
export async function pressEscape(overlay: Locator): Promise<void> {
  const page = overlay.page();
  await overlay.and(page.locator(':focus-within')).waitFor();
  await page.keyboard.press('Escape');
  await overlay.waitFor({ state: 'detached' });
}

export const cards = (page: Page) => page.locator('[id^=post-card-]');

/** Waits until the first page's cards have replaced their placeholders, which they do one by one. */
export const waitForCards = (page: Page) =>
  page.waitForFunction(() => {
    const firstPage = [...document.querySelectorAll('[id^=post-card-]')].slice(0, 20);
    return firstPage.length > 0 && firstPage.every((card) => !card.hasAttribute('data-placeholder'));
  });

/** Loads a member's Home and waits for the ranked page, which arrives after the first one and replaces the cards below the screen. */
async function loadRankedHome(page: Page, navigate: () => Promise<unknown>): Promise<void> {
  const isRankedFirstPage = ({ searchParams }: URL) => searchParams.has('ranked') && !searchParams.has('cursor');
  const ranked = page.waitForResponse((response) => isRankedFirstPage(new URL(response.url())));
  const [response] = await Promise.all([ranked, navigate()]);
  const ids: string[] = (await response.json()).data.posts.map(({ id }: { id: string }) => `post-card-${id}`);
  await expect.poll(() => cards(page).evaluateAll((all) => all.map(({ id }) => id))).toEqual(expect.arrayContaining(ids));
  await waitForCards(page);
}

/** Reloads Home for a member. */
export const reloadHome = (page: Page) => loadRankedHome(page, () => page.reload());

/** Opens the app as the given user or as a guest, without the splash screen, which would cover it for several seconds. */
export async function openApp(page: Page, path = '/', username?: string): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await recordToasts(page);
  await page.evaluate(
    async ([identifier, password]) => {
      sessionStorage.setItem('kelumi_splash_shown', 'true');
      if (!identifier) return;
      const headers = { 'Content-Type': 'application/json' };
      const response = await fetch('/api/auth/login', { method: 'POST', headers, body: JSON.stringify({ identifier, password }) });
      localStorage.setItem('kelumi_token', (await response.json()).data.token);
    },
    [username, PASSWORD],
  );
  await page.goto(new URL(path, page.url()).href);
}

/** Clicks a button that opens a file chooser, and chooses the file. */
export async function chooseFile(
  page: Page,
  button: string,
  file: string | { name: string; mimeType: string; buffer: Buffer },
): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), clickButton(page, button)]);
  await chooser.setFiles(file);
}

/** Opens Home as the given user or as a guest, and waits for its posts. A test that goes on to another screen is faster with `openApp`. */
export async function openHome(page: Page, username?: string): Promise<void> {
  const open = () => openApp(page, '/', username);
  await (username ? loadRankedHome(page, open) : open());
  await cards(page).first().waitFor();
  await waitForCards(page);
}

/** Opens the settings drawer. A link to one of its panels, followed before, gives it that panel's title. */
export async function openSettings(page: Page, title = 'Settings'): Promise<void> {
  await clickButton(page, 'Profile');
  await clickButton(page, 'Menu');
  await page.getByRole('dialog', { name: title, exact: true }).waitFor();
}

/** Creates a new, onboarded account through the API. */
export async function createAccount(page: Page, username: string): Promise<void> {
  await page.evaluate(
    async ([name, password]) => {
      const send = async (method: string, path: string, body: object, token = '') => {
        const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
        return (await (await fetch(path, { method, headers, body: JSON.stringify(body) })).json()).data;
      };
      const person = { username: name, password, confirmPassword: password, birth_date: '1990-01-01', gender: 'female' };
      const { token } = await send('POST', '/api/auth/register', person);
      await send('PUT', '/api/auth/onboarding', { step: 'completed' }, token);
    },
    [username, PASSWORD] as const,
  );
}

/** An API client signed in as the given user, standing in for another device. */
export async function apiAs(page: Page, identifier: string) {
  let token = '';
  const call = async (method: string, path: string, data?: object) => {
    const headers = { Authorization: `Bearer ${token}` };
    const body = data instanceof FormData ? { multipart: data } : { data };
    const response = await page.request.fetch(new URL(path, page.url()).href, { method, headers, ...body });
    expect([path, response.ok()]).toEqual([path, true]);
    return (await response.json()).data;
  };
  ({ token } = await call('POST', '/api/auth/login', { identifier, password: PASSWORD }));
  return call;
}

/*
 * Signs users in and prepares pages for the browser tests. The helpers that run inside the page
 * call the API with relative URLs and write to the page's storage, so the page must already be at
 * the app's origin. The API client instead sends its requests from outside the page and takes just
 * the origin from the page's current address.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { PASSWORD } from '../scripts/demo/client.ts';

/**
 * With a string the whole name must match; for a regular expression Playwright ignores exact.
 */
export const clickButton = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
export const cards = (page: Page) => page.locator('[id^=post-card-]');

/** Opens Home as the given user or as a guest, skipping the splash screen. */
export async function openHome(page: Page, username?: string): Promise<void> {
  page.setDefaultTimeout(20_000);
  await page.emulateMedia({ reducedMotion: 'reduce' });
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
  // The app is loaded after the token is stored, so it starts up signed in. Without a username, a
  // token from an earlier call stays in place.
  await page.goto(new URL('/', page.url()).href);
  await cards(page).first().waitFor();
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
  // Empty during the login call itself. The function below reads the variable anew at each
  // request, so later requests carry the real token.
  let token = '';
  const call = async (method: string, path: string, data?: object) => {
    const headers = { Authorization: `Bearer ${token}` };
    const response = await page.request.fetch(new URL(path, page.url()).href, { method, data, headers });
    // Comparing pairs puts the path into the failure message.
    expect([path, response.ok()]).toEqual([path, true]);
    return (await response.json()).data;
  };
  ({ token } = await call('POST', '/api/auth/login', { identifier, password: PASSWORD }));
  return call;
}

import type { Page } from 'playwright-core';
import { apiAs, clickButton, openApp } from './home.ts';

export const rows = (page: Page) => page.getByRole('log', { name: 'Messages' }).getByRole('article');
export const row = (page: Page, text: string) => rows(page).filter({ hasText: text });
export const composer = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true });

export async function send(page: Page, text: string): Promise<void> {
  await composer(page).fill(text);
  await composer(page).press('Enter');
}

/** Starts a conversation through the API with the message "Hello". Every test uses its own pair of users. */
export async function startConversation(page: Page, from: string, to: string) {
  const [sender, recipient] = await Promise.all([apiAs(page, from), apiAs(page, to)]);
  const { id } = await sender('POST', `/api/messages/conversations/${(await recipient('GET', '/api/auth/me')).user.id}`);
  const say = (text: string) => sender('POST', `/api/messages/conversations/${id}/messages`, { text });
  await say('Hello');
  return say;
}

export async function openFromInbox(page: Page, user: string, partner: string): Promise<void> {
  await openApp(page, '/', user);
  await clickButton(page, /^Messages/);
  await page
    .getByRole('region', { name: 'Inbox' })
    .getByRole('button', { name: new RegExp(`^${partner}`, 'i') })
    .click();
  await row(page, 'Hello').waitFor();
}

export async function pickFromGallery(page: Page, ...paths: string[]): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await clickButton(page, /^Open Internal Gallery/);
  // The sheet opens a chooser by itself, but the browser refuses that if the sheet took long to load.
  await clickButton(page, /^Select Photos or Videos/);
  await (await chooser).setFiles(paths);
}

/** The microphone ignores presses for a moment after it appears. */
export const startVoiceNote = (page: Page) =>
  page.waitForFunction(() => {
    document.querySelector<HTMLElement>('[aria-label$="record voice note"]')?.click();
    return document.querySelector('[aria-label="Send voice note"]') !== null;
  });

/*
 * Works through the creation dialog: `pick` opens it and uploads files, then `describePost` goes
 * on from the selection to the caption, without publishing.
 */
import type { Page } from 'playwright-core';
import { clickButton } from './home.ts';

export const wizard = (page: Page) => page.getByRole('dialog', { name: 'Create' });
export const press = (page: Page, name: string | RegExp) => wizard(page).getByRole('button', { name, exact: true }).click();

export async function pick(page: Page, ...files: string[]): Promise<void> {
  await clickButton(page, 'Create');
  // The wait has to start before the click, or the chooser could open unnoticed. Both settle
  // together, and `setFiles` replaces the system's file dialog.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Upload')]);
  await chooser.setFiles(files);
}

export async function describePost(page: Page, caption: string): Promise<void> {
  await press(page, /^Continue to Edit \(/);
  // A step takes over the focus, which the previous one's button had.
  await wizard(page).getByRole('heading', { name: 'Editor Studio' }).and(page.locator(':focus')).waitFor();
  await press(page, 'Next');
  await wizard(page).getByRole('textbox', { name: 'Post Description' }).fill(caption);
}

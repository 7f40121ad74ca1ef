/*
 * Walks through the help, policy, safety and preference panels as a member and as a guest,
 * checking which input survives navigation and which is cleared. Panels open on top of one
 * another, so Back buttons are often looked up within a named dialog. The last test replaces the
 * browser's print function and then inspects a real PDF of the page.
 */
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { clickButton, openApp, openHome, openSettings, seeToast } from './testing/home.ts';

/** The tabs, the titles, and how many cards follow the header. */
const DOCUMENTS = [
  ['Guidelines', 'COMMUNITY GUIDELINES', 12],
  ['Terms', 'TERMS OF SERVICE', 26],
  ['Privacy', 'PRIVACY POLICY', 12],
  ['Copyright', 'COPYRIGHT POLICY', 18],
] as const;

describeInBrowser('the help panels', serveDemo, ({ visit }) => {
  test('a reader finds an answer and opens each document', async () => {
    const { page, errors } = await visit();
    await openApp(page, '/', 'zainab');
    await openSettings(page);
    await clickButton(page, 'Help Center & FAQs');
    // Locators are resolved again at each use, so these two keep working after the panel is closed
    // and reopened.
    const search = page.getByPlaceholder('Search Help Center topics...');
    const openAnswers = page.locator('details[open]');
    await search.fill('fee');
    await page.getByText('What are Tips?').click();
    await page.getByText('Is there a withdrawal fee?').click();
    await page.getByText('Any fee is shown before you confirm').waitFor();
    // Two questions were clicked but one answer is open, so opening the second has closed the
    // first.
    await expect.poll(() => openAnswers.count()).toBe(1);
    // The caret goes to the end so that the next key extends "fee" to "fees"; fill would replace
    // the text. Changing the query must close the open answer.
    await search.press('End');
    await search.pressSequentially('s');
    await expect.poll(() => openAnswers.count()).toBe(0);

    await page.getByRole('dialog', { name: 'Help Centre & FAQ' }).getByRole('button', { name: 'Back', exact: true }).click();
    await clickButton(page, 'Help Center & FAQs');
    // The query outlives closing and reopening the panel.
    await page.getByRole('heading', { name: 'Search Results for "fees"' }).waitFor();

    for (const [tab, title, cards] of DOCUMENTS) {
      await clickButton(page, tab);
      // Only sections directly under the article count as cards, so headings of sections nested
      // deeper are left out.
      const headings = page.getByRole('article', { name: title }).locator('> section').getByRole('heading', { level: 4 });
      // The title is in both arrays so that a failure shows which document has the wrong number of
      // cards.
      await expect.poll(async () => [title, await headings.count()]).toEqual([title, cards]);
    }
    await clickButton(page, 'Open Source Licenses');
    await page.getByRole('link', { name: 'https://react.dev' }).waitFor();
    await clickButton(page, 'Help Center & FAQ');
    await page.getByRole('heading', { name: 'Browse Categories' }).waitFor();
    // Unlike the reopening above, returning from the licences by this button starts with an empty
    // search.
    expect(await search.inputValue()).toBe('');
    expect(errors).toEqual([]);
  });

  test('a guest reads the help and the terms without losing the sign-up form', async () => {
    const { page, errors } = await visit();
    await openHome(page);
    await clickButton(page, 'Profile');
    await clickButton(page, 'Help Center');
    await page.getByRole('heading', { name: 'Browse Categories' }).waitFor();
    await clickButton(page, 'Back');

    await clickButton(page, 'Store');
    await page.getByLabel('Username').fill('amina');
    await clickButton(page, 'Terms of Service');
    await page.getByRole('article', { name: 'TERMS OF SERVICE' }).waitFor();
    await clickButton(page, 'Back');
    // The terms opened over the sign-up dialog, which must still hold the typed name.
    expect(await page.getByRole('dialog', { name: 'Welcome to Kelumi' }).getByLabel('Username').inputValue()).toBe('amina');
    expect(errors).toEqual([]);
  });

  test('no one is promised help that does not come, and the data saver is stored', async () => {
    const { page, errors } = await visit();
    await openApp(page, '/', 'tobi');
    await openSettings(page);
    await clickButton(page, 'Community Guidelines');
    await clickButton(page, 'Find Hotline');
    await seeToast(page, 'Call your local emergency number now. In Nigeria, dial 112.');
    await page.getByRole('dialog', { name: 'Community Guidelines' }).getByRole('button', { name: 'Back', exact: true }).click();

    await clickButton(page, 'Report Problem & Scam');
    await page.getByLabel('Full Description').fill('Someone took my money');
    await clickButton(page, 'Submit Emergency Ticket');
    await seeToast(page, 'Not available yet. Nothing was sent.');
    // Since nothing was sent, the description stays in place for the reader to reuse.
    expect(await page.getByLabel('Full Description').inputValue()).toBe('Someone took my money');
    await page.getByRole('dialog', { name: 'safety help' }).getByRole('button', { name: 'Back', exact: true }).click();

    await clickButton(page, 'Download Preferences');
    await page.getByLabel('Word to hide').fill('Spoilers');
    await clickButton(page, 'Add');
    await seeToast(page, 'Not available yet. No change was made.');
    // Matching on the checked state also asserts that the saver is on to begin with.
    await page.getByRole('switch', { name: 'Data Saver Mode', checked: true }).click();
    await seeToast(page, 'Data Saver Disabled');
    // Only a stored choice survives the reload, after which the switch must be off.
    await page.reload();
    await openSettings(page);
    await clickButton(page, 'Download Preferences');
    await page.getByRole('switch', { name: 'Data Saver Mode', checked: false }).waitFor();

    await page.getByRole('dialog', { name: 'content prefs' }).getByRole('button', { name: 'Back', exact: true }).click();
    await clickButton(page, 'Report Problem & Scam');
    await page.getByLabel('Full Description').fill('Someone took my money');
    await page.evaluate(() => {
      localStorage.removeItem('kelumi_token');
      // Browsers send storage events to other tabs, not to the one that made the change.
      // Dispatching it by hand makes this tab react as if the sign-out had happened elsewhere.
      window.dispatchEvent(new StorageEvent('storage', { key: 'kelumi_token' }));
    });
    // The next person at this device must not read it.
    await expect.poll(() => page.getByLabel('Full Description').inputValue()).toBe('');
    expect(errors).toEqual([]);
  });

  test('a policy prints whole, without the app around it', async () => {
    const { page } = await visit();
    await openApp(page, '/', 'zainab');
    await openSettings(page);
    await clickButton(page, 'Privacy Policy');
    // The wait starts before the click and is awaited after it, so a message logged straight away
    // is not missed.
    const printed = page.waitForEvent('console', (message) => message.text() === 'print');
    await page.evaluate(() => {
      // The replacement logs a message in place of opening a print dialog, which gives the test
      // something to wait for.
      window.print = () => console.info('print');
    });
    await clickButton(page, 'Download Privacy Policy Document (PDF)');
    await printed;
    // Latin-1 maps each byte to one character, so the binary file can be searched as text. The
    // word boundary keeps "/Type /Pages", the page tree, out of the count.
    const pages = (await page.pdf({ format: 'A4' })).toString('latin1').match(/\/Type \/Page\b/g);
    expect(pages?.length).toBeGreaterThan(3);
    // Role queries skip hidden elements, so under print styles the counts cover what would reach
    // paper: one title and no buttons.
    await page.emulateMedia({ media: 'print' });
    expect(await page.getByRole('heading', { name: 'PRIVACY POLICY' }).count()).toBe(1);
    expect(await page.getByRole('button').count()).toBe(0);
  });
});

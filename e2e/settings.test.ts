/*
 * Checks the settings drawer in a real browser against a demo server: profile editing, panels,
 * blocking, sign-ins and contact details. Most tests act through the page and then ask the
 * server's API whether the change was really stored, polling where the request may still be under
 * way. The server is started by serve, which also keeps it in a shared variable so that tests can
 * reach its address and data folder.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { PASSWORD } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { ageAccounts, mailedCode } from './testing/dataFolder.ts';
import { apiAs, clickButton, createAccount, openApp, openHome, openSettings } from './testing/home.ts';

/**
 * Set by serve before the tests run. It gives them the origin for direct requests and the data
 * folder from which mailed codes are read.
 */
let product: Awaited<ReturnType<typeof serveDemo>>;

/**
 * Passed to describeInBrowser in place of serveDemo, because the tests below need the started
 * server themselves and not only the pages that visit returns.
 */
async function serve() {
  product = await serveDemo();
  return product;
}

async function openPanel(page: Page, entry: string): Promise<void> {
  await openSettings(page);
  await clickButton(page, entry);
}

describeInBrowser('the settings drawer', serve, ({ visit }) => {
  test('a free account saves its profile and stays a personal account', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'free_reader');
    const api = await apiAs(page, 'free_reader');
    // Longer than the form's limit: it can still be shortened, but not extended.
    const { user: before } = await api('PUT', '/api/auth/profile', { bio: 'x'.repeat(200) });
    // The app is opened only after the API has stored the long bio, so that the form starts with
    // all 200 characters.
    await openApp(page, '/', 'free_reader');
    await openPanel(page, 'Edit Profile');
    // A click waits until the panel has opened and moved the focus into itself.
    await page.getByLabel('Bio / Slogan').click();
    // With 200 characters present, 'y' and 'z' must both be refused, and Backspace then removes
    // one 'x', leaving the 199 expected below. Had 'y' been accepted, the bio would end up longer
    // than that.
    await page.keyboard.press('End');
    await page.keyboard.type('yz');
    await page.keyboard.press('Backspace');
    await page.getByLabel('Display Name').fill(' Ifeoma Eze ');
    // The name belongs to another demo user, so the first save has to end in an alert. The form
    // stays open and the second save corrects only the username.
    await page.getByLabel('Username').fill('amara');
    await clickButton(page, 'Save Portfolio Details');
    await page.locator('[aria-live]').getByRole('alert').waitFor();
    await page.getByLabel('Username').fill('Ifeoma_.Eze');
    await clickButton(page, 'Save Portfolio Details');

    // The typed 'Ifeoma_.Eze' comes back in lower case and without the dot.
    await page.getByRole('dialog', { name: 'Settings' }).getByText('@ifeoma_eze').waitFor();
    const { user } = await api('GET', '/api/auth/me');
    // The spaces around the name are gone, and role, category and banner equal the values from
    // before the save: saving the form must not turn a personal account into another kind.
    expect(user).toMatchObject({
      name: 'Ifeoma Eze',
      bio: 'x'.repeat(199),
      role: before.role,
      category: before.category,
      bannerUrl: before.bannerUrl,
    });
    expect(errors).toEqual([]);
  });

  test('a Custom Like link starts on the subscriptions hub, and a closed drawer keeps its panel', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'yaw');
    // Changes the address without loading the page again, so the running app has to notice the
    // parameter when the drawer opens.
    await page.evaluate(() => history.replaceState(null, '', '/?creator_interaction=1'));
    await openSettings(page, 'Kelumi Subscriptions');
    await page.getByRole('dialog', { name: 'Kelumi Subscriptions' }).getByRole('button', { name: 'Back', exact: true }).click();
    await clickButton(page, 'Accessibility');
    await clickButton(page, /^left-handed/i);
    const yaw = await apiAs(page, 'yaw');
    // Polled, because the click returns before the setting has reached the server.
    await expect.poll(async () => (await yaw('GET', '/api/auth/me')).user.handedness).toBe('left');
    // A click beside the drawer closes it. Opening the menu again must show the Accessibility
    // panel at once, with the toggle still pressed, so no entry is chosen in between.
    await page.mouse.click(10, 400);
    await clickButton(page, 'Menu');
    await page.getByRole('button', { name: /^left-handed/i, pressed: true }).waitFor();
    expect(errors).toEqual([]);
  });

  test("the menu shows a creator's badge, and its entries lead to what they name", async () => {
    const { page } = await visit();
    await openApp(page, '/', 'lindiwe');
    await openPanel(page, 'Hidden Posts & Words');
    const words = page.getByRole('heading', { name: 'Hidden Words (Mute feed posts)' });
    // An element can count as visible while it is far below the fold, so the position is checked
    // instead. While there is no box the value is undefined, the comparison fails and the poll
    // tries again.
    await expect.poll(async () => (await words.boundingBox())?.y).toBeLessThan(700);
    await clickButton(page, 'Back');
    await page.getByRole('dialog', { name: 'Settings' }).getByRole('img', { name: 'Verified' }).waitFor();
    await clickButton(page, 'Saved Posts & Bookmarks');
    await clickButton(page, 'Open your saved posts');
    await page.getByRole('tab', { name: 'saved', selected: true }).waitFor();
  });

  test('a blocked account is listed and can be unblocked', async () => {
    const { page, errors } = await visit();
    const tobi = await apiAs(page, 'tobi');
    // Asks the server rather than the page, so that the test sees the stored relationship.
    const isBlocked = async () => (await tobi('GET', '/api/social/relationship/zainab')).blocked;
    await openHome(page, 'tobi');
    await page.getByRole('article', { name: 'Post by Zainab Bello' }).first().getByRole('button', { name: 'More options' }).click();
    await page.getByRole('menuitem', { name: 'Block' }).click();
    // Waits until the block is stored before the panel that lists it is opened.
    await expect.poll(isBlocked).toBe(true);

    await openPanel(page, 'Blocked Accounts');
    await clickButton(page, 'Unblock @zainab');
    await page.getByText('No blocked users listed.').waitFor();
    await expect.poll(isBlocked).toBe(false);
    expect(errors).toEqual([]);
  });

  test('ending the other sign-ins keeps this one', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'many_phones');
    // A sign-in made outside the page. Its token stands for another device and is the one that
    // must stop working.
    const login = await page.request.post(`${product.origin}/api/auth/login`, { data: { identifier: 'many_phones', password: PASSWORD } });
    const otherToken = (await login.json()).data.token;
    await openApp(page, '/', 'many_phones');
    await openPanel(page, 'Login Devices');
    const devices = page.getByRole('list', { name: 'Signed-in devices' }).getByRole('listitem');
    await expect.poll(() => devices.count()).toBe(3);
    await clickButton(page, 'Terminate All Others');
    await expect.poll(() => devices.count()).toBe(1);

    // A token counts as signed in if the server still answers a request for the session list made
    // with it.
    const isSignedIn = async (token: string | null) =>
      (await page.request.get(`${product.origin}/api/auth/sessions`, { headers: { Authorization: `Bearer ${token}` } })).ok();
    expect(await isSignedIn(otherToken)).toBe(false);
    // The page's own token is read from its storage. If ending the others had removed it, the
    // header would carry 'null' and the check would fail.
    expect(await isSignedIn(await page.evaluate(() => localStorage.getItem('kelumi_token')))).toBe(true);
    expect(errors).toEqual([]);
  });

  test('a user verifies an address, replaces it with the password, and keeps the calling code of an edited number', async () => {
    const { page, errors } = await visit();
    const kwame = await apiAs(page, 'kwame');
    await kwame('POST', '/api/auth/contact', { phone: '+233241234567' });
    await openApp(page, '/', 'kwame');
    await openPanel(page, 'Account & Security');
    // A locator is evaluated anew at each use. While both the email and the phone row show this
    // button, first() picks the email one.
    const sendButtons = page.getByRole('button', { name: 'Send OTP' });
    await page.getByLabel('Email Address').fill('kwame@mail.test');
    await sendButtons.first().click();
    await page.getByLabel('Verification code').fill(await mailedCode(product.data, 'kwame@mail.test'));
    await clickButton(page, 'Verify OTP');
    await page.getByRole('button', { name: 'Updated' }).waitFor();

    ageAccounts(product.data);
    await page.getByLabel('Email Address').fill('kwame@new.test');
    await sendButtons.first().click();
    const password = page.getByLabel('Confirm with your password');
    // Typed only to be abandoned. After leaving the panel and coming back, the password field must
    // be empty, whereas the new address is not typed again and still has to receive the code.
    await password.fill('left behind');
    await page.getByRole('dialog', { name: 'devices' }).getByRole('button', { name: 'Back', exact: true }).click();
    // Without this wait, the check below could read the old field while the panel is still
    // closing.
    await password.waitFor({ state: 'detached' });
    await clickButton(page, 'Account & Security');
    await sendButtons.first().click();
    expect(await password.inputValue()).toBe('');
    await password.fill(PASSWORD);
    // The first click only brought up the password field; this second one sends the request with
    // the password.
    await sendButtons.first().click();
    await page.getByLabel('Verification code').fill(await mailedCode(product.data, 'kwame@new.test'));
    await clickButton(page, 'Verify OTP');
    await page.getByRole('button', { name: 'Updated' }).waitFor();

    // The stored number is +233241234567, and the field shows it without the calling code.
    // Changing the last digit must give +233241234568, so the code has to be put back on saving.
    expect(await page.getByLabel('Phone Number').inputValue()).toBe('241234567');
    await page.getByLabel('Phone Number').fill('241234568');
    // Playwright refuses a click when a locator matches several elements, so this also requires
    // that the email row no longer offers the button.
    await sendButtons.click();
    await expect
      .poll(async () => (await kwame('GET', '/api/auth/me')).user)
      .toMatchObject({ emailVerified: true, phoneNumber: '+233241234568' });
    expect(errors).toEqual([]);
  });
});

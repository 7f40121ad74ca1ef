/*
 * Follows profiles through the whole app: editing, verifying an address, following, blocking,
 * saving posts and the extras of a paid plan. Most tests change something in the page and then ask
 * the server through `apiAs`, or open a second page, to see whether the change really arrived.
 * Some replace or abort single requests to see how the page copes with a failure. The running
 * server is kept in `product`, because tests need its origin to open addresses directly and its
 * data folder to read mailed codes.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { mailedCode } from './testing/dataFolder.ts';
import { watchDevices } from './testing/devices.ts';
import { apiAs, chooseFile, clickButton, createAccount, openApp, openHome, seeToast } from './testing/home.ts';

/**
 * Assigned when `serve` runs, so `goTo` and the mail lookups work only inside tests.
 */
let product: Awaited<ReturnType<typeof serveDemo>>;

async function serve() {
  product = await serveDemo();
  return product;
}

/**
 * Posts of the selected tab, found as the buttons in its panel.
 */
const tiles = (page: Page) => page.getByRole('tabpanel').getByRole('button');
const goTo = (page: Page, path: string) => page.goto(product.origin + path);

async function openEditor(page: Page, username: string): Promise<void> {
  await openApp(page, '/', username);
  await clickButton(page, 'Profile');
  await clickButton(page, 'Edit profile');
}

async function saveField(page: Page, field: string, text: string): Promise<void> {
  // The button's name consists of the field and its current value, such as "Username halima_dyes".
  // The `^` keeps "Name" from matching "Username". The field goes into the pattern unescaped, so
  // it must not contain special characters.
  await clickButton(page, new RegExp(`^${field} `));
  await page.getByRole('textbox', { name: field }).fill(text);
  await clickButton(page, 'Save');
}

async function chooseOption(page: Page, name: string): Promise<void> {
  await clickButton(page, 'Options');
  await page.getByRole('menuitem', { name, exact: true }).click();
}

describeInBrowser('profiles', serve, ({ visit }) => {
  test('a new photo, name and handle reach another account in its feed and its search', async () => {
    const { page, errors } = await visit();
    await openEditor(page, 'halima');
    const photo = page.getByRole('button', { name: 'Change photo' }).locator('img');
    const oldPhoto = await photo.getAttribute('src');

    // Name and type claim a JPEG, so the refusal has to come from the content.
    await chooseFile(page, 'Change photo', { name: 'notes.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('not a picture') });
    await seeToast(page, /^This file is not a picture that can be opened\./);
    // Answers one save with an error. The next attempt with the same picture goes through to the
    // server.
    await page.route(
      '**/api/auth/profile',
      (route) => route.fulfill({ status: 503, json: { success: false, error: { message: 'Try later.' } } }),
      { times: 1 },
    );
    await chooseFile(page, 'Change photo', 'public/demo/kora.jpg');
    await seeToast(page, 'Try later.');
    // The failed upload must leave the former picture in place, not the one that was chosen.
    await expect.poll(() => photo.getAttribute('src')).toBe(oldPhoto);
    await chooseFile(page, 'Change photo', 'public/demo/kora.jpg');
    await seeToast(page, 'Profile picture updated successfully');

    await saveField(page, 'Name', 'Halima the Dyer');
    await saveField(page, 'Username', 'amara');
    await seeToast(page, /already/);
    // The refused handle leaves the field open, so it is filled again directly. The new text is
    // also normalised: `Halima_.Dyes` loses its dot and its capitals and becomes `halima_dyes`.
    await page.getByRole('textbox', { name: 'Username' }).fill('Halima_.Dyes');
    await clickButton(page, 'Save');
    await page.getByRole('button', { name: 'Username halima_dyes' }).waitFor();
    await clickButton(page, 'Save');
    await page.getByRole('heading', { name: 'Halima the Dyer' }).waitFor();
    expect(errors).toEqual([]);

    const { page: reader } = await visit();
    await openHome(reader, 'zainab');
    const api = await apiAs(reader, 'zainab');
    const { posts } = await api('GET', '/api/posts/creator/halima_dyes');
    const { id } = posts.find((post: { id: string }) => post.id.startsWith('post_'));
    await goTo(reader, `/?post=${id}`);
    const author = reader.locator(`#post-card-${id}`).getByRole('button', { name: /^Halima the Dyer/ });
    const longerSide = (image: HTMLImageElement) => Math.max(image.naturalWidth, image.naturalHeight);
    // An image reports a size of 0 until it has loaded, hence the poll. The longer side is
    // compared, so the check holds for upright and wide pictures alike: 400 by 300 would pass, and
    // so would 300 by 400.
    await expect.poll(() => author.locator('img[src*="/api/avatars/"]').evaluate(longerSide)).toBe(400);
    // An incomplete handle is enough to find the account.
    await reader.getByPlaceholder('Search').fill('halima_dy');
    const results = reader.locator('[data-search-area]');
    await results.getByRole('button', { name: /^Halima the Dyer @halima_dyes/ }).click();
    await reader.getByRole('heading', { name: 'Halima the Dyer' }).waitFor();
  });

  test('a user verifies an address with the mailed code, then resets the password through it', async () => {
    const email = 'ada@mail.test';
    const { page } = await visit();
    await createAccount(page, 'ada');
    await openEditor(page, 'ada');
    await clickButton(page, 'Contact & Security Add');
    await page.getByLabel('Email Address').fill(email);
    await clickButton(page, 'Send OTP Code');
    await page.getByLabel('6-Digit OTP Code').fill(await mailedCode(product.data, email));
    await clickButton(page, 'Verify & Link');
    await clickButton(page, 'Edit profile');
    await page.getByRole('button', { name: 'Contact & Security Verified' }).waitFor();

    // Removes the stored session. The full page load that follows also discards what the app held
    // in memory, so the user is signed out.
    await page.evaluate(() => localStorage.clear());
    await goTo(page, '/register');
    await clickButton(page, 'Sign in');
    await page.getByLabel('Username, Email, or Phone').fill(email);
    // The address typed into the sign-in form is used for the reset as well; it is not entered
    // again.
    await clickButton(page, 'Forgot password?');
    await clickButton(page, 'Send me a code');
    // This is the second code mailed to the address, after the one used for verification above.
    await page.getByLabel('Code from the email').fill(await mailedCode(product.data, email, 2));
    await page.getByLabel('New password').fill('another long one');
    await clickButton(page, 'Save new password');
    // Without `exact`, the label would also match "New password". Signing in with the new password
    // proves that it was stored.
    await page.getByLabel('Password', { exact: true }).fill('another long one');
    await clickButton(page, 'Sign In to Kelumi');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await clickButton(page, 'Profile');
    await page.getByRole('heading', { name: 'ada', exact: true }).waitFor();
  });

  test('a user follows a suggestion, finds herself among its followers, and keeps its posts through a failed refresh', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'curious');
    const api = await apiAs(page, 'curious');
    await openHome(page, 'curious');
    const suggestions = page.getByRole('region', { name: 'Who to follow' });
    await suggestions.getByRole('button', { name: 'Contacts' }).click();
    await seeToast(page, /^Contact picking is not supported/);
    // Stands in for a contact picker and leaves a text in the page if it is opened. The dialog
    // must come first, and after "Not now" the text must be absent.
    await page.evaluate(() => Object.assign(navigator, { contacts: { select: () => document.body.append('The picker opened') } }));
    await suggestions.getByRole('button', { name: 'Contacts' }).click();
    await page.getByRole('dialog', { name: 'Nobody can be found yet' }).getByRole('button', { name: 'Not now' }).click();
    expect(await page.getByText('The picker opened').count()).toBe(0);
    await suggestions.getByRole('button', { name: 'Follow Amara Okafor' }).click();
    await expect.poll(async () => (await api('GET', '/api/social/relationship/amara')).following).toBe(true);
    await suggestions.getByRole('button', { name: /^Amara Okafor/ }).click();

    // The posts have to be there before requests start to fail, because the test is whether they
    // stay.
    await tiles(page).first().waitFor();
    await page.route('**/api/posts/creator/*', (route) => route.abort());
    // Waiting starts before the event that triggers the refresh. The message then proves that the
    // refresh was tried and failed, so the tiles found below have survived it.
    const failed = page.waitForEvent('console', (message) => message.text().includes('Could not refresh published creator posts'));
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    await failed;
    await page
      .getByRole('tabpanel')
      .getByRole('button', { name: /views$/ })
      .first()
      .waitFor();
    // Leaves a tab other than the first selected, so that returning to this profile can be told
    // from opening it afresh.
    await page.getByRole('tab', { name: 'about' }).click();

    await clickButton(page, /Followers$/);
    // Spaces around the text and its capitals must not matter: ` CURI ` finds `curious`.
    await page.getByPlaceholder('Search followers...').fill(' CURI ');
    await expect.poll(() => page.getByRole('dialog').getByRole('listitem').count()).toBe(1);
    await clickButton(page, /^curious @curious/);
    // The second profile starts on its own first tab instead of taking over "about" from the one
    // before. "Back" then restores "about" on Amara's profile.
    await page.getByRole('tab', { name: 'posts', selected: true }).waitFor();
    await page.getByRole('button', { name: '1 Following' }).waitFor();
    await clickButton(page, 'Back');
    await page.getByRole('tab', { name: 'about', selected: true }).waitFor();
    expect(errors).toEqual([]);
  });

  test('a profile link opens the profile; a block shows on another device, which can undo it', async () => {
    const { page } = await visit();
    await createAccount(page, 'wary');
    const api = await apiAs(page, 'wary');
    const isBlocked = async () => (await api('GET', '/api/social/relationship/kwame')).blocked;
    await openApp(page, '/@kwame', 'wary');
    await chooseOption(page, 'Report');
    await clickButton(page, 'Submit Report');
    await seeToast(page, 'Report submitted for review');
    await chooseOption(page, 'Block account');
    await page.getByText('You cannot see posts, reels, or profile content from @kwame.').waitFor();
    // The page can show the block before the server has stored it, so this has to be settled
    // before the second page loads.
    await expect.poll(isBlocked).toBe(true);

    const { page: other } = await visit();
    // Another form of profile link. This page learns of the block from the server, as it took no
    // part in it.
    await openApp(other, '/c/kwame', 'wary');
    await clickButton(other, 'Unblock Account');
    await tiles(other).first().waitFor();
    await expect.poll(isBlocked).toBe(false);
  });

  test('a saved post opens as it is: saved and liked', async () => {
    const { page } = await visit();
    await createAccount(page, 'collector');
    const api = await apiAs(page, 'collector');
    const { posts } = await api('GET', '/api/posts/creator/zainab');
    const { id } = posts.find(({ isVideo }: { isVideo: boolean }) => !isVideo);
    // Both marks are set before the app opens, so the page cannot know them from its own clicks.
    await api('POST', `/api/posts/${id}/engagement`, { action: 'bookmark', bookmarked: true });
    await api('POST', `/api/posts/${id}/engagement`, { action: 'like', liked: true });
    await openApp(page, '/', 'collector');
    await clickButton(page, 'Profile');
    await page.getByRole('tab', { name: 'saved' }).click();
    // A click on a locator fails if it matches several elements, so this also requires that a
    // single post is listed.
    await tiles(page).click();
    const viewer = page.getByRole('dialog', { name: 'Post Detail' });
    await viewer.getByRole('button', { name: /like/i, pressed: true }).waitFor();
    // `pressed: true` finds the button only while the post counts as saved, and the click then
    // removes it from the list.
    await viewer.getByRole('button', { name: /bookmark|save/i, pressed: true }).click();
    await expect.poll(async () => (await api('GET', '/api/posts/bookmarks')).count).toBe(0);
    await clickButton(page, 'Back to Profile');
    await page.getByText('Your saved items list is empty').waitFor();
  });

  test("a Pro account's banner and introduction are saved at once, and stay removed", async () => {
    const { page, errors } = await visit();
    const api = await apiAs(page, 'amara');
    const stored = async () => (await api('GET', '/api/auth/profile/amara')).user;
    // Starts without a banner, whatever the account had, so that the upload button is offered.
    await api('PUT', '/api/auth/profile', { bannerUrl: null });
    // The server knows her plan, but has no route that lists it.
    const subscriptions = [{ productType: 'creator_tools', planId: 'creator_pro', status: 'active', isTest: false }];
    // The page gets this answer for any subscription request, while its profile changes still go
    // to the real server.
    await page.route(/\/api\/subscriptions/, (route) => route.fulfill({ json: { success: true, data: { subscriptions } } }));
    await openEditor(page, 'amara');

    await chooseFile(page, 'Upload Banner or Video', 'public/demo/lagoon.jpg');
    await page.getByText('Image Banner').waitFor();
    const devices = await watchDevices(page);
    await clickButton(page, 'Record Intro (15s)');
    await devices.waitForData();
    // The pattern rejects a label whose number is 15 or 14 and accepts, for example, "Stop
    // Recording (13". The click therefore waits until the recording has some length.
    await page.getByRole('button', { name: /^Stop Recording \((?!15|14)/ }).click();
    await page.getByRole('button', { name: 'Play Test' }).waitFor();
    // No "Save" was clicked before this, so both must have been stored on their own. The banner is
    // kept as the address of an uploaded file, the recording as a data URL in the profile itself.
    expect(await stored()).toMatchObject({
      bannerUrl: expect.stringContaining('/api/posts/media/'),
      audioIntroUrl: expect.stringMatching(/^data:audio\//),
    });

    await clickButton(page, 'Remove banner or video');
    await page.getByRole('button', { name: 'Upload Banner or Video' }).waitFor();
    await clickButton(page, 'Delete audio introduction');
    await page.getByRole('button', { name: 'Record Intro (15s)' }).waitFor();
    // Both fields must be present and null; a missing field would not match.
    expect(await stored()).toMatchObject({ bannerUrl: null, audioIntroUrl: null });
    expect(errors).toEqual([]);
  });
});

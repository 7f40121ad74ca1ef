/*
 * Runs account journeys in a real browser against a served product and a test identity provider:
 * sign-up, sign-in, switching, ended sessions, password reset, passkeys and provider redirects.
 * `serve` must run first, since it fills the two shared variables that `api` and `visitProvider`
 * read. Tests usually prepare accounts and posts directly over HTTP with `api`, drive the page
 * through labels and buttons, and then ask the server again to confirm what the page shows. All
 * tests share one server and its data, so each uses usernames and post ids of its own. Most end by
 * checking that the visited page raised no errors.
 */
import { readFileSync } from 'node:fs';
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { startTestProvider } from '../src/worker/testing/identityProvider.ts';
import { describeInBrowser, serveProduct } from './testing/browser.ts';
import { ageAccounts, mailedCode } from './testing/dataFolder.ts';
import { clickButton, openApp, openSettings, seeToast } from './testing/home.ts';

/**
 * Assigned by `serve` and read when a helper runs, so no helper that talks to the server may be
 * called while the tests are still being declared.
 */
let provider: Awaited<ReturnType<typeof startTestProvider>>;
let product: Awaited<ReturnType<typeof serveProduct>>;

/**
 * The provider has to be up before the product, because the product is started with the provider's
 * settings. Stopping ends both, and waits for both.
 */
async function serve() {
  provider = await startTestProvider();
  product = await serveProduct(provider.settings as Record<string, string>);
  return { ...product, stop: () => Promise.all([product.stop(), provider.stop()]) };
}

// biome-ignore lint/suspicious/noExplicitAny: responses have many shapes
async function api(line: string, body?: object, token?: string): Promise<any> {
  // Splits at the space, so 'GET /api/auth/me' gives the method and the path. A path with a raw
  // space would lose everything after it.
  const [method = '', path = ''] = line.split(' ');
  const isForm = body instanceof FormData;
  // A form gets no content type here: `fetch` must set it itself, as it alone knows the multipart
  // boundary. Without a token there is no Authorization header at all, which makes the request a
  // guest's.
  const headers = { ...(!isForm && { 'Content-Type': 'application/json' }), ...(token && { Authorization: `Bearer ${token}` }) };
  const response = await fetch(product.origin + path, { method, headers, body: isForm ? body : body && JSON.stringify(body) });
  const { success, data, error } = (await response.json()) as { success: boolean; data: unknown; error?: { message: string } };
  // Success is judged by the `success` field of the JSON and not by the HTTP status. The thrown
  // message names the request, so a failed preparation step can be told from a failed expectation.
  if (!success) throw new Error(`${line}: ${error?.message}`);
  return data;
}

/**
 * Shared by `register` and `signIn`, so that any account made through the API can be signed in to
 * through the form.
 */
const PASSWORD = 'long enough';

/**
 * Leaves the onboarding open, so a later sign-in in the browser leads into it. Use `addUser` where
 * the onboarding would be in the way.
 */
const register = (username: string) =>
  api('POST /api/auth/register', { username, password: PASSWORD, confirmPassword: PASSWORD, birth_date: '1990-01-01', gender: 'female' });

/** Creates an onboarded account and returns its token. */
async function addUser(username: string): Promise<string> {
  const { token } = await register(username);
  // Without this step, the onboarding would stand between the sign-in and what the test wants to
  // see.
  await api('PUT /api/auth/onboarding', { step: 'completed' }, token);
  return token;
}

/**
 * Uploads the picture first, because the post refers to it by the URL that the upload returns.
 * Both requests carry the same id. A test that needs a second post on the shared server has to
 * pass an id of its own.
 */
async function addPost(token: string, id = 'post_first'): Promise<void> {
  const form = new FormData();
  // The path is relative to the working directory, so the tests have to be started from the
  // project's root.
  form.set('file', new Blob([readFileSync('public/demo/singer.jpg')], { type: 'image/jpeg' }), 'singer.jpg');
  form.set('postId', id);
  form.set('index', '0');
  const { mediaUrl } = await api('POST /api/posts/upload', form, token);
  await api('POST /api/posts', { id, caption: 'Tonight in Surulere', mediaUrls: [mediaUrl], mediaType: 'image', category: 'Music' }, token);
}

/**
 * Expects the sign-in form to be open already. It returns after the click without waiting for the
 * outcome, so callers must wait for what they expect, be it a closed dialog, a greeting or an
 * alert. The button's text is a parameter because the form for adding an account labels it
 * differently.
 */
async function signIn(page: Page, identifier: string, button = 'Sign In to Kelumi'): Promise<void> {
  await page.getByLabel('Username, Email, or Phone').fill(identifier);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await clickButton(page, button);
}

/** Completes the onboarding from the interests step. */
async function skipToTheEnd(page: Page): Promise<void> {
  // One click for each of three steps; the names only tell the reader which step is being skipped.
  // The text and the two buttons that follow cannot be skipped in this way.
  for (const _ of ['interests', 'future', 'content']) await clickButton(page, 'Skip');
  await page.getByRole('textbox').fill('Still here');
  await clickButton(page, 'I am never giving up on myself');
  await clickButton(page, 'Enter Kelumi');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function openSwitcher(page: Page): Promise<void> {
  // A background tab renders rarely, which slows down every click.
  await page.bringToFront();
  // The switcher is reached through the profile, so the page must belong to a signed-in user and
  // have no sheet covering the bottom bar.
  await clickButton(page, 'Profile');
  await clickButton(page, 'Switch or add account');
}

/** The username that the page's token belongs to, or null for a guest. */
async function signedInAs(page: Page): Promise<string | null> {
  // Reads the token from the page but asks the server from the test, so the answer shows whom the
  // server takes the token for, not what the page displays. A missing token becomes undefined, and
  // `api` then asks as a guest. A token that the server refuses with an error makes this throw
  // rather than return null.
  const token = await page.evaluate(() => localStorage.getItem('kelumi_token') ?? undefined);
  return (await api('GET /api/auth/me', undefined, token)).user?.username ?? null;
}

/** Starts a sign-in, authorises at the provider and returns to the callback: by GET from Google, by form POST from Apple. */
async function visitProvider(page: Page, name: 'google' | 'apple', intent: string, sub: string): Promise<void> {
  const { url, redirectUri } = await api(`GET /api/auth/${name}/url?intent=${intent}&client_origin=${product.origin}`);
  const { code, state, nonce } = await provider.authorize(url, { sub, email: `${sub}@mail.test`, name: 'Tobi Ade' });
  // The sign-in is started by `api` and not by a click in the page, so the page's record of
  // started sign-ins is written by hand. Storage belongs to an origin, so the page must still be
  // on the product when this runs, before the navigation below.
  await page.evaluate((started) => localStorage.setItem('kelumi_provider_nonces', started), JSON.stringify([nonce]));
  const fields = { code, state, user: '{"name":{"firstName":"Tobi","lastName":"Ade"}}' };
  // The values stand in single quotes because the `user` field is JSON and contains double quotes.
  const inputs = Object.entries(fields).map(([field, value]) => `<input name="${field}" value='${value}'>`);
  const method = name === 'apple' ? 'post' : 'get';
  const body = `<form method="${method}" action="${redirectUri}">${inputs.join('')}</form><script>document.forms[0].submit()</script>`;
  // The browser never loads the provider's own page: its URL is answered with a form that submits
  // itself to the callback. That makes the return a true browser navigation, with the method that
  // the provider uses.
  await page.route(url, (route) => route.fulfill({ contentType: 'text/html', body }));
  // The form may lead away before the page has loaded.
  await page.goto(url, { waitUntil: 'commit' });
}

describeInBrowser('accounts', serve, ({ visit }) => {
  test('a guest who likes a post signs up despite a lost response, and the like is applied', async () => {
    // This account owns the post to be liked and also occupies the handle that the guest tries
    // first. 'Amara' is refused because of 'amara', so the case of letters makes no difference.
    await addPost(await addUser('amara'));
    const { page, errors } = await visit();
    await openApp(page);
    await page.getByRole('button', { name: 'Like' }).click();

    await page.getByLabel('Username').fill('Amara');
    await page.getByLabel('Date of birth').fill('1999-05-04');
    await clickButton(page, 'female');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await page.getByLabel('Confirm Password').fill(PASSWORD);
    await clickButton(page, 'Next');
    await page.getByRole('alert').filter({ hasText: 'The handle @amara is already taken on Kelumi.' }).waitFor();
    // The field drops the period, and the caret stays in place.
    await page.getByLabel('Username').press('Home');
    await page.getByLabel('Username').pressSequentially('The.One_');
    // Lets the request reach the server and only then drops the answer, so the account exists
    // although the page reports a failure. As the route applies once, the second 'Next' gets
    // through, and it has to lead on instead of calling the handle taken by the account just made.
    const loseResponse = (route: Route) => route.fetch().then(() => route.abort());
    await page.route('**/api/auth/register', loseResponse, { times: 1 });
    await clickButton(page, 'Next');
    await page.getByRole('alert').filter({ hasText: "We couldn't create your Kelumi account." }).waitFor();
    await clickButton(page, 'Next');

    await clickButton(page, '😊 Happy');
    await clickButton(page, "Nice! Let's continue");
    await page.getByRole('textbox', { name: 'Your Name' }).fill('Amara Okafor');
    await clickButton(page, 'Continue');
    await clickButton(page, 'Music');
    await clickButton(page, 'Continue');
    await clickButton(page, 'Skip');
    await clickButton(page, 'Skip');
    await page.getByRole('textbox').fill('On a stage of my own');
    await clickButton(page, 'I am never giving up on myself');
    await page.getByText('@theone_amara').waitFor();
    await clickButton(page, 'Enter Kelumi');

    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // The guest pressed the button before there was an account. The pressed state and the count
    // show that the page caught up, and the request below shows that the server did too.
    await page.getByRole('button', { name: 'Like', pressed: true }).filter({ hasText: '1' }).waitFor();
    expect(await api('GET /api/posts/post_first/engagement')).toMatchObject({ likes: 1 });
    expect(errors).toEqual([]);
  });

  test('a new user is asked for an e-mail address and a phone number, and can then sign in with either', async () => {
    // Registered without onboarding, as the journey is to go through it after the sign-in.
    await register('kwame');
    const { page, errors } = await visit();
    await page.setViewportSize({ width: 360, height: 640 });
    // Must come before the app is opened, so that the app's timers run on the clock that the test
    // moves forward. Otherwise the waits of one and five minutes would be real.
    await page.clock.install();
    await openApp(page, '/register');
    await clickButton(page, 'Sign in');
    await signIn(page, 'kwame');
    await clickButton(page, '😊 Happy');
    await clickButton(page, "Nice! Let's continue");
    await clickButton(page, 'Continue');
    await skipToTheEnd(page);

    // One minute and one second: just past the delay after which the e-mail address is asked for.
    await page.clock.fastForward('01:01');
    await page.getByLabel('Email').fill('kwame@mail.test');
    await clickButton(page, "Let's go!");
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // Not while a text field has the focus.
    const search = page.getByPlaceholder('Search');
    await search.focus();
    await page.clock.fastForward('05:01');
    // More than five minutes have passed, yet the stored record says that the phone banner was not
    // shown. Checking the record is firmer than looking for a banner that might merely be late.
    expect(await page.evaluate(() => localStorage.getItem('kelumi_progressive_contact_records_v1'))).toContain('"phoneBannerShownAt":null');
    await search.blur();
    await page.clock.fastForward('00:01');
    await page.getByLabel('Country calling code').selectOption('+233');
    // Typed in the national form with a leading zero. Together with +233 it has to become the
    // number that signs in below as '+233 24 123 4567'.
    await page.getByLabel('Phone number').fill('024 123 4567');
    // The viewport is 360 pixels wide, so a button of at most 320 leaves 40 pixels for the
    // margins.
    expect((await page.getByRole('button', { name: "Let's go!" }).boundingBox())?.width).toBeLessThanOrEqual(320);
    await clickButton(page, "Let's go!");
    await page.getByText('Ghana dey be!').waitFor();

    for (const identifier of ['@kwame', 'kwame@mail.test', '+233 24 123 4567']) {
      await openSettings(page);
      await clickButton(page, 'Log Out');
      await clickButton(page, 'Log in');
      // Proves that the log-out took effect. Without it, the poll after the sign-in could be
      // satisfied by the token of the previous round.
      expect(await signedInAs(page)).toBeNull();
      await signIn(page, identifier);
      await expect.poll(() => signedInAs(page)).toBe('kwame');
    }
    // The sheet goes back in the history as it closes, which would cancel a reload. What remains is the way from the profile to Home.
    await expect.poll(() => page.evaluate(() => history.state.depth)).toBe(1);
    await page.reload();
    await openSwitcher(page);
    expect(errors).toEqual([]);
  });

  test('a session that is ended elsewhere leads to the sign-in form and keeps drafts; after a reload, the user reads on as a guest', async () => {
    const token = await addUser('ngozi');
    await addPost(token, 'post_ended');
    const { page, errors } = await visit();
    await page.clock.install();
    await openApp(page, '/register');
    await clickButton(page, 'Sign in');
    await signIn(page, 'ngozi');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page
      .locator('#post-card-post_ended')
      .getByRole('button', { name: /^View \d+ comments/ })
      .click();
    const draft = page.getByPlaceholder('Add a comment for');
    await draft.fill('Half a thought');

    // Used for both endings of the session. The form must also offer the handle of the user whose
    // session ended, so that only the password has to be typed.
    const expectToAskAgain = async () => {
      await page.getByRole('alert').filter({ hasText: 'Your session has ended. Please sign in again.' }).waitFor();
      await expect.poll(() => page.getByLabel('Username, Email, or Phone').inputValue()).toBe('@ngozi');
    };
    // Sent with the token from the preparation, not the page's own, so the page has to find out by
    // itself that its session is gone.
    await api('POST /api/auth/sessions/revoke-all', {}, token);
    await expectToAskAgain();
    const sent: string[] = [];
    page.on('request', (request) => sent.push(new URL(request.url()).pathname));
    await page.clock.fastForward('01:00');
    await page.evaluate(() => fetch('/api/health'));
    // A minute passes on the page's clock, and the only API request is the one made on purpose.
    // That one also proves that the listener works, so an empty list could not pass for silence.
    // Other paths, such as pictures, are ignored.
    expect(sent.filter((path) => path.startsWith('/api/'))).toEqual(['/api/health']);

    await signIn(page, 'ngozi');
    await page.getByText('Welcome back, ngozi!').waitFor();
    expect(await draft.inputValue()).toBe('Half a thought');
    // The first token was ended along with the other sessions, so a new sign-in over the API is
    // needed to get one that may end them again.
    await api(
      'POST /api/auth/sessions/revoke-all',
      {},
      (await api('POST /api/auth/login', { identifier: 'ngozi', password: PASSWORD })).token,
    );
    await expectToAskAgain();

    const notice = 'Your session has ended. Please sign in again.';
    // A full load after the session has ended: the reader now gets the post with a passing notice,
    // and no form in front of it. Only an action that needs an account, such as saving, asks for a
    // sign-in.
    await openApp(page, '/?post=post_ended');
    await seeToast(page, notice);
    await page.locator('#post-card-post_ended').getByRole('button', { name: 'Save post' }).click();
    await seeToast(page, 'Sign in to save posts to your bookmarks.');
    await clickButton(page, 'Profile');
    expect(await page.getByLabel('Username, Email, or Phone').inputValue()).toBe('@ngozi');
    await page.clock.fastForward('00:05');
    await page.reload();
    await clickButton(page, 'Profile');
    await page.getByRole('button', { name: 'Log in' }).waitFor();
    // The count is read once and does not wait, so it comes after the 'Log in' button has
    // appeared. Before that, it would be zero simply because nothing had been drawn.
    expect(await page.getByText(notice).count()).toBe(0);
    expect(errors).toEqual([]);
  });

  test('a second tab follows an account switch and a sign-out', async () => {
    await Promise.all(['nneka', 'yaw'].map(addUser));
    const { page, errors } = await visit();
    await openApp(page, '/register');
    await clickButton(page, 'Sign in');
    await signIn(page, 'nneka');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // The second tab is opened by the first so that both share one storage, which a separate
    // visitor would not. The wait for the popup starts before the window opens, or the event could
    // be missed. `void` keeps the window object from being returned to the test.
    const [other] = await Promise.all([page.waitForEvent('popup'), page.evaluate(() => void window.open('/api/health'))]);
    await other.waitForURL('**/api/health');
    await openApp(other);
    await openSwitcher(other);
    /** Opens the second tab's Accounts Center, which an account switch closes, and reads the account's id. */
    const openCenter = async () => {
      await other.bringToFront();
      await clickButton(other, 'Go to Accounts Center');
      return other.getByText(/^KLU-\w{10}$/).innerText();
    };
    const idOfNneka = await openCenter();

    await openSwitcher(page);
    await page.getByText('Sign in to existing account').click();
    await signIn(page, 'yaw', 'Sign In');
    // The second tab was not touched in between, so another id here means that it followed the
    // switch made in the first tab.
    expect(await openCenter()).not.toBe(idOfNneka);

    await openSwitcher(page);
    // No password is asked for: an account that has signed in before stays available in the
    // switcher.
    await page.getByRole('dialog').getByRole('button', { name: 'nneka' }).click();
    expect(await openCenter()).toBe(idOfNneka);
    expect(await signedInAs(other)).toBe('nneka');

    await openSettings(page);
    await clickButton(page, 'Log Out');
    await other.getByRole('button', { name: 'Log in' }).waitFor();
    // Not the name of the last user.
    await expect.poll(() => page.title()).toBe('Profile | Kelumi');
    expect(errors).toEqual([]);
  });

  test('a user resets a forgotten password, then adds a passkey and signs in with it', async () => {
    const email = 'zainab@mail.test';
    const token = await addUser('zainab');
    await api('POST /api/auth/otp/send', { channel: 'email', target: email }, token);
    // Proves the address, so that the password can be reset through it later. The code is read
    // from the mails in the product's data directory.
    await api('POST /api/auth/otp/verify', { channel: 'email', target: email, code: await mailedCode(product.data, email) }, token);
    ageAccounts(product.data);

    const { page, errors } = await visit();
    await openApp(page, '/register');
    await clickButton(page, 'Sign in');
    await page.getByLabel('Username, Email, or Phone').fill(email);
    await clickButton(page, 'Forgot password?');
    await clickButton(page, 'Send me a code');
    // The address already received one code during the preparation, hence the 2: the code wanted
    // here is in the second mail.
    await page.getByLabel('Code from the email').fill(await mailedCode(product.data, email, 2));
    await page.getByLabel('New password').fill('another long one');
    await clickButton(page, 'Save new password');
    await page.getByLabel('Password', { exact: true }).fill('another long one');
    await page.keyboard.press('Enter');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // Waits for the heading to hold the focus as well, so that a keyboard or screen reader user
    // starts at the top of Home once the sheet is gone.
    await page.getByRole('heading', { name: 'Home' }).and(page.locator(':focus')).waitFor();

    // The virtual authenticator is driven over the DevTools protocol, which ties this test to
    // Chromium. It acts as a device with built-in, successful user verification, so no system
    // prompt holds up the test.
    const devices = await page.context().newCDPSession(page);
    await devices.send('WebAuthn.enable');
    const options = { protocol: 'ctap2', transport: 'internal', hasResidentKey: true, hasUserVerification: true, isUserVerified: true };
    await devices.send('WebAuthn.addVirtualAuthenticator', { options: options as never });
    await openSwitcher(page);
    await clickButton(page, 'Go to Accounts Center');
    await clickButton(page, 'Add a passkey');
    const confirmation = page.getByLabel('Confirm with your password');
    await confirmation.waitFor();
    // The first click only opens the password field. An error about an empty password would be
    // premature at this point.
    expect(await page.getByText('Please enter your current password.').count()).toBe(0);
    await confirmation.fill('a wrong guess');
    await clickButton(page, 'Add a passkey');
    await page.getByText('Your current password is not correct.').waitFor();
    await confirmation.fill('another long one');
    await clickButton(page, 'Add a passkey');
    await page.getByText('Passkey added to this device.').waitFor();
    // The authenticator still holds the first passkey, so even the right password must end in the
    // notice that this device has one already.
    await clickButton(page, 'Add a passkey');
    await confirmation.fill('another long one');
    await clickButton(page, 'Add a passkey');
    await page.getByText('This device already has a passkey for your account.').waitFor();
    // Drops the session together with everything else the page has stored. The passkey survives,
    // as it lies in the virtual authenticator and not in the page's storage.
    await page.evaluate(() => localStorage.clear());
    await page.goto(`${product.origin}/register`);
    await clickButton(page, 'Sign in');
    await page.getByLabel('Username, Email, or Phone').fill('@zainab');
    await clickButton(page, 'Sign in with Passkey');
    await page.getByText('Welcome back, zainab!').waitFor();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('provider sign-in by redirect: an unknown account, a successful sign-up and a link from elsewhere', async () => {
    const { page, errors } = await visit();
    const sheet = page.getByRole('dialog');
    await openApp(page);
    await visitProvider(page, 'google', 'login', 'tobi');
    await sheet.getByText('No Kelumi account was found with this Google or Apple account. Please register first.').waitFor();

    // Set up before the redirect, because the request passes during it. It is awaited only at the
    // end, where its URL is opened in another browser.
    const handoff = page.waitForRequest((request) => request.url().includes('oauth_handoff='));
    await visitProvider(page, 'apple', 'register', 'tobi');
    await page.getByRole('button', { name: '😐 Just there' }).waitFor();
    // The answer from the provider must outlast a reload in the middle of the onboarding.
    await page.reload();
    await clickButton(page, '😐 Just there');
    await clickButton(page, "Fair enough, let's go");
    expect(await page.getByRole('textbox', { name: 'Your Name' }).inputValue()).toBe('Tobi Ade');
    // The provider supplied the name but neither a date of birth nor a gender, so there is no way
    // on until both are given.
    expect(await page.getByRole('button', { name: 'Continue' }).isDisabled()).toBe(true);
    await page.getByLabel('Date of birth').fill('1999-05-04');
    await clickButton(page, 'male');
    await clickButton(page, 'Continue');
    await skipToTheEnd(page);
    // The handoff parameter must be gone from the address bar.
    await expect.poll(() => page.url()).toBe(`${product.origin}/`);

    const elsewhere = await visit();
    // Cuts off the origin, as `openApp` takes a path. This visitor did not start the sign-in, so
    // the same link must not let them in.
    await openApp(elsewhere.page, (await handoff).url().slice(product.origin.length));
    await elsewhere.page.getByRole('alert').filter({ hasText: 'Please choose your sign-in provider again.' }).waitFor();
    expect([...errors, ...elsewhere.errors]).toEqual([]);
  });

  test('who proves an address that an account has typed is asked whether it is theirs: yes', async () => {
    const token = await addUser('kemi');
    // Records the address as typed, without a code that would prove it. That is what makes the
    // product ask whose account it is.
    await api('POST /api/auth/contact', { email: 'kemi@mail.test' }, token);
    const { page, errors } = await visit();
    const yes = page.getByRole('button', { name: 'Yes, @kemi' });
    await openApp(page);
    await visitProvider(page, 'google', 'login', 'kemi');
    await yes.waitFor();
    await page.reload();
    await yes.click();
    await page.getByLabel('Password', { exact: true }).fill('a wrong guess');
    await clickButton(page, 'Sign In to Kelumi');
    await page.getByRole('alert').filter({ hasText: 'Invalid credentials provided.' }).waitFor();
    // Back leads from the password to the question, so a wrong guess does not use up the proof
    // from the provider.
    await page.goBack();
    await yes.click();
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await clickButton(page, 'Sign In to Kelumi');
    await page.getByText('Welcome back, kemi!').waitFor();
    // The provider had proved the address, so confirming the account with its password also marks
    // the address as verified.
    expect((await api('GET /api/auth/me', undefined, token)).user).toMatchObject({ email: 'kemi@mail.test', emailVerified: true });

    await openSettings(page);
    await clickButton(page, 'Log Out');
    await page.getByRole('button', { name: 'Log in' }).waitFor();
    // The same provider account signs in directly this time, with neither question nor password.
    await visitProvider(page, 'google', 'login', 'kemi');
    await expect.poll(() => signedInAs(page)).toBe('kemi');
    expect(errors).toEqual([]);
  });

  test('who proves an address that an account has typed is asked whether it is theirs: no', async () => {
    const stranger = await addUser('stranger');
    await api('POST /api/auth/contact', { email: 'folake@mail.test' }, stranger);
    const { page, errors } = await visit();
    await openApp(page);
    await visitProvider(page, 'apple', 'register', 'folake');
    await clickButton(page, 'No, create a new account');
    await clickButton(page, '😊 Happy');
    await clickButton(page, "Nice! Let's continue");
    await page.getByRole('textbox', { name: 'Your Name' }).fill('Folake Ade');
    await page.getByLabel('Date of birth').fill('1999-05-04');
    await clickButton(page, 'female');
    await clickButton(page, 'Continue');
    await skipToTheEnd(page);
    expect(await signedInAs(page)).toBe('folake');
    // The address goes to the person who proved it, and the account that had only typed it loses
    // it. Signing in as that account shows its current state.
    expect((await api('POST /api/auth/login', { identifier: 'stranger', password: PASSWORD })).user.email).toBeNull();
    await page.reload();
    await expect.poll(() => signedInAs(page)).toBe('folake');
    expect(errors).toEqual([]);
  });

  test("a guest's like is sent after the sign-in, also over a reload or a redirect to a provider", async () => {
    await addPost(await addUser('efe'), 'post_liked');
    const { page, errors } = await visit();
    const like = page.locator('#post-card-post_liked').getByRole('button', { name: 'Like' });
    // Asks the server, so a like that is shown on the page but was never sent does not count.
    const countLikes = async () => (await api('GET /api/posts/post_liked/engagement')).likes;
    await openApp(page);
    await like.click();
    await page.getByLabel('Date of birth').waitFor();
    // Loads the app afresh between the like and the sign-in, so the pending like cannot live in
    // the page's memory alone.
    await openApp(page, '/register');
    await clickButton(page, 'Sign in');
    await signIn(page, 'efe');
    await expect.poll(countLikes).toBe(1);
    await openSettings(page);
    await clickButton(page, 'Log Out');
    await page.getByRole('button', { name: 'Log in' }).waitFor();

    await openApp(page);
    await like.click();
    await page.getByLabel('Date of birth').waitFor();
    await visitProvider(page, 'apple', 'register', 'kofi');
    // One like from 'efe' and one from 'kofi'. The second is sent although the new account's
    // onboarding has not been completed.
    await expect.poll(countLikes).toBe(2);
    expect(errors).toEqual([]);
  });
});

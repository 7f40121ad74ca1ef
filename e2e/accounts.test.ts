import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startTestProvider } from '../src/worker/testing/identityProvider.ts';
import { describeInBrowser, serveProduct } from './browser.ts';
import { press } from './home.ts';

let provider: Awaited<ReturnType<typeof startTestProvider>>;
let product: Awaited<ReturnType<typeof serveProduct>>;

async function serve() {
  provider = await startTestProvider();
  product = await serveProduct(provider.settings as Record<string, string>);
  return { ...product, stop: () => Promise.all([product.stop(), provider.stop()]) };
}

// biome-ignore lint/suspicious/noExplicitAny: answers of every shape
async function api(line: string, body?: object, token?: string): Promise<any> {
  const [method = '', path = ''] = line.split(' ');
  const isForm = body instanceof FormData;
  const headers = { ...(!isForm && { 'Content-Type': 'application/json' }), ...(token && { Authorization: `Bearer ${token}` }) };
  const answer = await fetch(product.address + path, { method, headers, body: isForm ? body : body && JSON.stringify(body) });
  const { success, data, error } = (await answer.json()) as { success: boolean; data: unknown; error?: { message: string } };
  if (!success) throw new Error(`${line}: ${error?.message}`);
  return data;
}

const PASSWORD = 'long enough';

const register = (username: string) =>
  api('POST /api/auth/register', { username, password: PASSWORD, confirmPassword: PASSWORD, birth_date: '1990-01-01', gender: 'female' });

/** Somebody who has been here for a while. */
async function addPerson(username: string): Promise<string> {
  const { token } = await register(username);
  await api('PUT /api/auth/onboarding', { step: 'completed' }, token);
  return token;
}

async function addPost(token: string): Promise<void> {
  const id = 'post_first';
  const form = new FormData();
  form.set('file', new Blob([readFileSync('public/demo/singer.jpg')], { type: 'image/jpeg' }), 'singer.jpg');
  form.set('postId', id);
  form.set('index', '0');
  const { mediaUrl } = await api('POST /api/posts/upload', form, token);
  await api('POST /api/posts', { id, caption: 'Tonight in Surulere', mediaUrls: [mediaUrl], mediaType: 'image', category: 'Music' }, token);
}

/** The code in the mail that came as the given one. */
async function codeOfMail(number: number): Promise<string> {
  const folder = join(product.data, 'mail');
  const read = () => {
    const name = readdirSync(folder).sort()[number - 1];
    return (name && /: (\d{6})\s/.exec(readFileSync(join(folder, name), 'utf8'))?.[1]) || '';
  };
  await expect.poll(read, { timeout: 5000 }).toHaveLength(6);
  return read();
}

/** The hello of the first start would cover everything for some seconds. */
async function enter(page: Page, path = '/'): Promise<void> {
  page.setDefaultTimeout(6000);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.evaluate(() => sessionStorage.setItem('kelumi_splash_shown', 'true'));
  await page.goto(product.address + path);
}

async function signIn(page: Page, identifier: string, button = 'Sign In to Kelumi'): Promise<void> {
  await page.getByLabel('Username, Email, or Phone').fill(identifier);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await press(page, button);
}

/** The onboarding from the interests on. */
async function skipToTheEnd(page: Page): Promise<void> {
  for (const _ of ['interests', 'future', 'content']) await press(page, 'Skip');
  await page.getByRole('textbox').fill('Still here');
  await press(page, 'I am never giving up on myself');
  await press(page, 'Enter Kelumi');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function openSwitcher(page: Page): Promise<void> {
  // A tab behind another is drawn seldom, and every press waits for that.
  await page.bringToFront();
  await press(page, 'Profile');
  await press(page, 'Switch or add account');
}

/** Whom the server takes the page for; null for a guest. */
async function whoIs(page: Page): Promise<string | null> {
  const token = await page.evaluate(() => localStorage.getItem('kelumi_token') ?? undefined);
  return (await api('GET /api/auth/me', undefined, token)).user?.username ?? null;
}

describeInBrowser('accounts', serve, ({ visit }) => {
  test('a guest who likes a post signs up, and the like is there', async () => {
    await addPost(await addPerson('amara'));
    const { page, errors } = await visit('/api/health');
    await enter(page);
    await page.getByRole('button', { name: 'Like' }).click();

    await page.getByLabel('Username').fill('Amara');
    await page.getByLabel('Date of birth').fill('1999-05-04');
    await press(page, 'female');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await page.getByLabel('Confirm Password').fill(PASSWORD);
    await press(page, 'Next');
    await page.getByRole('alert').filter({ hasText: 'The handle @amara is already taken on Kelumi.' }).waitFor();
    await page.getByLabel('Username').fill('amara_sings');
    await press(page, 'Next');

    await press(page, '😊 Happy');
    await press(page, "Nice! Let's continue");
    await page.getByLabel('Your Name').fill('Amara Okafor');
    await press(page, 'Continue');
    await press(page, 'Music');
    await press(page, 'Continue');
    await press(page, 'Skip');
    await press(page, 'Skip');
    await page.getByRole('textbox').fill('On a stage of my own');
    await press(page, 'I am never giving up on myself');
    await page.getByText('@amara_sings').waitFor();
    await press(page, 'Enter Kelumi');

    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.getByRole('button', { name: 'Like', pressed: true }).filter({ hasText: '1' }).waitFor();
    expect(await api('GET /api/posts/post_first/engagement')).toMatchObject({ likes: 1 });
    expect(errors).toEqual([]);
  });

  test('somebody new is asked for an address and a number, and later signs in with each of them', async () => {
    await register('kwame');
    const { page, errors } = await visit('/api/health');
    await page.setViewportSize({ width: 360, height: 640 });
    await page.clock.install();
    await enter(page, '/register');
    await press(page, 'Sign in');
    await signIn(page, 'kwame');
    await press(page, '😊 Happy');
    await press(page, "Nice! Let's continue");
    await press(page, 'Continue');
    await skipToTheEnd(page);

    await page.clock.fastForward('01:01');
    await page.getByLabel('Email').fill('kwame@mail.test');
    await press(page, "Let's go!");
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.clock.fastForward('05:01');
    await page.getByLabel('Country calling code').selectOption('+233');
    await page.getByLabel('Phone number').fill('024 123 4567');
    expect((await page.getByRole('button', { name: "Let's go!" }).boundingBox())?.width).toBeLessThanOrEqual(320);
    await press(page, "Let's go!");
    await page.getByText('Ghana dey be!').waitFor();

    await press(page, 'Profile');
    for (const identifier of ['@kwame', 'kwame@mail.test', '+233 24 123 4567']) {
      await press(page, 'Log Out');
      await press(page, 'Log in');
      expect(await whoIs(page)).toBeNull();
      await signIn(page, identifier);
      await expect.poll(() => whoIs(page), { timeout: 5000 }).toBe('kwame');
    }
    await page.reload();
    await openSwitcher(page);
    expect(errors).toEqual([]);
  }, 60_000);

  test('a second tab follows a switch of accounts and a sign-out', async () => {
    await Promise.all(['nneka', 'yaw'].map(addPerson));
    const { page, errors } = await visit('/api/health');
    await enter(page, '/register');
    await press(page, 'Sign in');
    await signIn(page, 'nneka');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    const [other] = await Promise.all([page.waitForEvent('popup'), page.evaluate(() => void window.open('/api/health'))]);
    await other.waitForURL('**/api/health');
    await enter(other);
    await openSwitcher(other);
    await press(other, 'Go to Accounts Center');
    const idOfNneka = await other.getByText(/^KLU-/).innerText();

    await openSwitcher(page);
    await page.getByText('Sign in to existing account').click();
    await signIn(page, 'yaw', 'Sign In');
    await press(other, 'Go to Accounts Center');
    expect(await other.getByText(/^KLU-/).innerText()).not.toBe(idOfNneka);

    await openSwitcher(page);
    await page.getByRole('dialog').getByRole('button', { name: 'nneka' }).click();
    await press(other, 'Go to Accounts Center');
    await other.getByText(idOfNneka).waitFor();
    expect(await whoIs(other)).toBe('nneka');

    await press(page, 'Log Out');
    await other.getByRole('button', { name: 'Log in' }).waitFor();
    expect(errors).toEqual([]);
  }, 60_000);

  test('a forgotten password and a passkey lead back in', async () => {
    const email = 'zainab@mail.test';
    const token = await addPerson('zainab');
    await api('POST /api/auth/otp/send', { channel: 'email', target: email }, token);
    await api('POST /api/auth/otp/verify', { channel: 'email', target: email, code: await codeOfMail(1) }, token);

    const { page, errors } = await visit('/api/health');
    await enter(page, '/register');
    await press(page, 'Sign in');
    await page.getByLabel('Username, Email, or Phone').fill(email);
    await press(page, 'Forgot password?');
    await press(page, 'Send me a code');
    await page.getByLabel('Code from the email').fill(await codeOfMail(2));
    await page.getByLabel('New password').fill('another long one');
    await press(page, 'Save new password');
    await page.getByLabel('Password', { exact: true }).fill('another long one');
    await press(page, 'Sign In to Kelumi');
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    const devices = await page.context().newCDPSession(page);
    await devices.send('WebAuthn.enable');
    const options = { protocol: 'ctap2', transport: 'internal', hasResidentKey: true, hasUserVerification: true, isUserVerified: true };
    await devices.send('WebAuthn.addVirtualAuthenticator', { options: options as never });
    await openSwitcher(page);
    await press(page, 'Go to Accounts Center');
    await press(page, 'Add a passkey');
    await page.getByText('Passkey added to this device.').waitFor();
    await page.evaluate(() => localStorage.clear());
    await page.goto(`${product.address}/register`);
    await press(page, 'Sign in');
    await page.getByLabel('Username, Email, or Phone').fill('@zainab');
    await press(page, 'Sign in with Passkey');
    await page.getByText('Welcome back, zainab!').waitFor();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('a trip to a provider in the only window ends signed up, refused or with a stale code', async () => {
    const { page, errors } = await visit('/api/health');
    const sheet = page.getByRole('dialog');
    await enter(page);
    /** Leaves for the provider, is somebody there and is sent back: by Google with an address, by Apple with a form. */
    const travel = async (name: 'google' | 'apple', intent: string) => {
      const { url, redirectUri } = await api(`GET /api/auth/${name}/url?intent=${intent}&client_origin=${product.address}`);
      const { code, state } = await provider.authorize(url, { sub: 'p-1', email: 'tobi@mail.test', name: 'Tobi Ade' });
      const fields = { code, state, user: '{"name":{"firstName":"Tobi","lastName":"Ade"}}' };
      const inputs = Object.entries(fields).map(([field, value]) => `<input name="${field}" value='${value}'>`);
      const method = name === 'apple' ? 'post' : 'get';
      const body = `<form method="${method}" action="${redirectUri}">${inputs.join('')}</form><script>document.forms[0].submit()</script>`;
      await page.route(url, (route) => route.fulfill({ contentType: 'text/html', body }));
      await page.goto(url);
    };
    await travel('google', 'login');
    await sheet.getByText('No Kelumi account was found with this Google account. Please register first.').waitFor();

    const handoff = page.waitForRequest((request) => request.url().includes('oauth_handoff='));
    await travel('apple', 'register');
    await press(page, '😐 Just there');
    await press(page, "Fair enough, let's go");
    expect(await page.getByLabel('Your Name').inputValue()).toBe('Tobi Ade');
    expect(await page.getByRole('button', { name: 'Continue' }).isDisabled()).toBe(true);
    await page.getByLabel('Date of birth').fill('1999-05-04');
    await press(page, 'male');
    await press(page, 'Continue');
    await skipToTheEnd(page);
    expect(page.url()).toBe(`${product.address}/`);

    const stale = await visit('/api/health');
    await enter(stale.page, (await handoff).url().slice(product.address.length));
    await stale.page.getByRole('alert').filter({ hasText: 'already been used' }).waitFor();
    expect([...errors, ...stale.errors]).toEqual([]);
  });
});

/*
 * Follows two new users through one long story against the product server and a test payment
 * provider: both sign up, one publishes, and the other finds her, pays in money, tips and writes.
 * The steps build on each other, so the follower count, the balances and the list of notifications
 * depend on what was done before, and adding or moving an action changes later expectations. The
 * providers live in module variables because `serve` starts them, while the test needs them again
 * to confirm the payment.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { WALLET_PIN } from '../scripts/demo/client.ts';
import { startTestProvider } from '../src/worker/testing/paymentProvider.ts';
import { describeInBrowser, serveProduct } from './testing/browser.ts';
import { row, send } from './testing/chat.ts';
import { cards, chooseFile, clickButton, openApp } from './testing/home.ts';
import { confirmPayment, enterPin } from './testing/payments.ts';
import { describePost, pick, press, wizard } from './testing/wizard.ts';

let provider: Awaited<ReturnType<typeof startTestProvider>>;
let product: Awaited<ReturnType<typeof serveProduct>>;

/**
 * The payment provider starts first, since the product server is configured with its settings. The
 * returned `stop` replaces the product's own, so that both servers end together.
 */
async function serve() {
  provider = await startTestProvider();
  product = await serveProduct(provider.settings);
  return { ...product, stop: () => Promise.all([product.stop(), provider.stop()]) };
}

async function signUp(page: Page, username: string, name: string, gender: string): Promise<void> {
  // The clock has to be in place before the app loads, so that the app's timers run on it and can
  // be moved forward below.
  await page.clock.install();
  await openApp(page);
  await clickButton(page, 'Profile');
  await clickButton(page, 'Sign up');
  await page.getByLabel('Username').fill(username);
  await page.getByLabel('Date of birth').fill('1999-05-04');
  await clickButton(page, gender);
  await page.getByLabel('Password', { exact: true }).fill('long enough');
  await page.getByLabel('Confirm Password').fill('long enough');
  await clickButton(page, 'Next');
  await clickButton(page, '😊 Happy');
  await clickButton(page, "Nice! Let's continue");
  await page.getByRole('textbox', { name: 'Your Name' }).fill(name);
  await clickButton(page, 'Continue');
  // One "Skip" for each of three optional steps. The words in the list merely say which step it
  // is.
  for (const _ of ['interests', 'future', 'content']) await clickButton(page, 'Skip');
  await page.getByRole('textbox').fill('On a stage of my own');
  await clickButton(page, 'I am never giving up on myself');
  await clickButton(page, 'Enter Kelumi');
  // The app asks for an e-mail address after a minute. Payments need one.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Jumps 61 seconds, just past the minute, instead of waiting for it.
  await page.clock.fastForward('01:01');
  await page.getByLabel('Email').fill(`${username}@mail.test`);
  await clickButton(page, "Let's go!");
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function publish(page: Page, kind: 'POST' | 'REELS', file: string, caption: string): Promise<void> {
  await clickButton(page, 'Home');
  await pick(page, file);
  await press(page, kind);
  await describePost(page, caption);
  await press(page, 'Post');
  // The wizard closing and the caption appearing in the main area together mark the end of
  // publishing, so that a second call can start from a settled page.
  await wizard(page).waitFor({ state: 'detached' });
  await page.getByRole('main').getByText(caption).waitFor();
}

describeInBrowser('a day on Kelumi', serve, ({ visit }) => {
  test('a singer joins and publishes, and a new fan finds, follows, tips and writes to her', async () => {
    const [singer, fan] = await Promise.all([visit(), visit()]);
    const [ada, emeka] = [singer.page, fan.page];
    // The two sign-ups run side by side on separate pages, which is why each has its own clock and
    // its own username.
    await Promise.all([signUp(ada, 'ada_sings', 'Ada Obi', 'female'), signUp(emeka, 'emeka', 'Emeka Eze', 'male')]);

    await chooseFile(ada, 'Add your profile photo', 'public/avatars/amara.jpg');
    await ada.getByText('Profile picture updated successfully').waitFor();
    await publish(ada, 'POST', 'public/demo/singer.jpg', 'First night on stage');
    await publish(ada, 'REELS', 'public/demo/dancer.mp4', 'Two left feet');

    await clickButton(emeka, 'Home');
    await emeka.getByPlaceholder('Search').fill('ada');
    await clickButton(emeka, 'Ada Obi @ada_sings');
    await clickButton(emeka, 'Follow');
    await emeka.getByRole('button', { name: '1 Followers' }).waitFor();
    await emeka.getByRole('button', { name: /^Two left feet/ }).waitFor();
    await clickButton(emeka, /^First night on stage/);
    // The label contains the current count, so this click also proves that nobody has liked the
    // post yet. The same goes for "View 0 comments" below.
    await clickButton(emeka, 'Like, 0');
    await clickButton(emeka, "let's support");
    await clickButton(emeka, 'View 0 comments');
    await emeka.getByRole('textbox', { name: 'Comment' }).fill('I was in the front row!');
    await clickButton(emeka, 'Post Comment');
    await emeka.getByRole('dialog', { name: '1 comments' }).waitFor();
    await clickButton(emeka, 'Close comments');

    // Answers the checkout address with a small local page, so the test never depends on the real
    // payment service.
    await emeka.route('https://checkout.paystack.com/**', (route) => route.fulfill({ contentType: 'text/html', body: 'Payment page' }));
    await clickButton(emeka, 'Creator Wallet & Earnings');
    await clickButton(emeka, 'Fund Wallet');
    await emeka.getByLabel('Amount (NGN)').fill('5000');
    await clickButton(emeka, 'Continue to Paystack');
    await emeka.getByText('Payment page').waitFor();
    // Plays the provider's part: the payment is confirmed first, which yields its reference, and
    // then the browser returns to the app with that reference in the address.
    await emeka.goto(`${product.origin}/?reference=${await confirmPayment(provider, product.origin)}`);
    await emeka.getByRole('region', { name: 'Balance' }).getByText('₦5,000').waitFor();

    await clickButton(emeka, 'Home');
    await cards(emeka).getByRole('button', { name: 'Tip Ada Obi' }).click();
    await clickButton(emeka, '₦500');
    await clickButton(emeka, 'Authorize Tip • ₦500');
    // This is the fan's first payment, so the wallet asks for a new PIN and its confirmation
    // before the tip can go through.
    await enterPin(emeka, 'CREATE 6-DIGIT WALLET PIN', WALLET_PIN);
    await enterPin(emeka, 'CONFIRM YOUR WALLET PIN', WALLET_PIN);
    await clickButton(emeka, 'I Have Saved My Code • Continue');
    await clickButton(emeka, 'Done');
    await clickButton(emeka, /^Ada Obi @ada_sings/);
    await clickButton(emeka, 'Message');
    await send(emeka, 'When do you sing next?');

    await clickButton(ada, 'Home');
    // Five is the sum of the fan's actions towards her: a follow, a like, a comment, a tip and a
    // message.
    await clickButton(ada, /^Notifications, 5/);
    // The expected order is newest first, the reverse of the order in which the fan acted.
    await expect
      .poll(() => ada.getByRole('dialog', { name: 'Notifications' }).getByRole('listitem').allInnerTexts())
      .toEqual(['message', 'tip', 'comment', 'like', 'follow'].map((kind) => expect.stringContaining(kind)));
    await clickButton(ada, 'Back');
    await clickButton(ada, 'Creator Wallet & Earnings');
    // The tip of ₦500 arrives as ₦450, a tenth less than the fan paid.
    await ada.getByRole('region', { name: 'Balance' }).getByText('₦450').waitFor();
    await clickButton(ada, /^Messages/);
    await ada
      .getByRole('region', { name: 'Inbox' })
      .getByRole('button', { name: /^Emeka/ })
      .click();
    await row(ada, 'When do you sing next?').waitFor();
    await send(ada, 'Friday at nine. Front row again?');
    // The fan's page is still in the conversation and is not reloaded, so the answer has to arrive
    // there by itself.
    await row(emeka, 'Friday at nine. Front row again?').waitFor();

    // Comparing the four lists at once shows in a single failure whose page or server log was not
    // empty.
    expect([singer.errors, singer.logged, fan.errors, fan.logged]).toEqual([[], [], [], []]);
  });
});

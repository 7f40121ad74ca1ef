/*
 * Drives tips, funding, subscriptions and the store in a browser, against a demo server that is
 * connected to a test payment provider. A typical test makes a user with `newFan`, prepares money
 * and PIN through the API, works through the page, and compares balances in kobo. A payment has
 * two steps: the server asks the provider for it, then `confirmPayment` or an entry in
 * `provider.payments` settles it. Failures come from routes in the page, which must be registered
 * before the action they affect. The tests share one provider, and the payment helpers take its
 * latest request.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { WALLET_PIN } from '../scripts/demo/client.ts';
import { startTestProvider } from '../src/worker/testing/paymentProvider.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, clickButton, createAccount, openApp, openHome, openSettings, reloadHome, see, seeToast } from './testing/home.ts';
import { confirmPayment, enterPin, paidPayment } from './testing/payments.ts';

type Api = Awaited<ReturnType<typeof apiAs>>;

/**
 * Both are set by `serve`, before the helpers below read them. Tests running at the same time
 * against this provider could confirm one another's payments, as the helpers look only at its last
 * request.
 */
let provider: Awaited<ReturnType<typeof startTestProvider>>;
let origin: string;

/**
 * The provider starts first because the server needs its settings. `stop` ends both, and resolves
 * when both are down.
 */
async function serve() {
  provider = await startTestProvider();
  const served = await serveDemo(provider.settings);
  ({ origin } = served);
  return { origin, stop: () => Promise.all([served.stop(), provider.stop()]) };
}

/**
 * Read from the server, not from the page, so it shows what was really charged. One naira is 100
 * kobo: ₦25 is 2500.
 */
const balanceKobo = async (api: Api): Promise<number> => (await api('GET', '/api/wallet/me')).availableKobo;
const tipSheet = (page: Page) => page.getByRole('dialog', { name: 'Tip to Amara Okafor' });
const openTipSheet = (page: Page) => page.getByRole('button', { name: 'Tip Amara Okafor' }).first().click();

/**
 * The first call makes the server ask the provider for a payment, and the second reports that
 * payment as paid. No other payment may be initialized between them, or that one would be
 * confirmed instead.
 */
async function fund(api: Api, amountNaira: number): Promise<void> {
  await api('POST', '/api/wallet/fund/initialize', { amountNaira });
  await confirmPayment(provider, origin);
}

/** Opens Home as a new user. */
async function newFan(page: Page, username: string, { naira = 0, hasPin = false, hasEmail = true } = {}) {
  // The order matters: the account must exist before the API can act for it, the email address is
  // set before funding, and Home opens last, when money and PIN are in place. Without `hasPin`
  // there is no recovery code, and `recoveryCode` is the text "undefined".
  await createAccount(page, username);
  const api = await apiAs(page, username);
  if (hasEmail) await api('POST', '/api/auth/contact', { email: `${username}@people.example` });
  if (naira) await fund(api, naira);
  const pin = hasPin ? await api('POST', '/api/wallet/pin/setup', { pin: WALLET_PIN, confirmPin: WALLET_PIN }) : {};
  await openHome(page, username);
  return { api, recoveryCode: String(pin.recoveryCode) };
}

/** What the page does when it is shown again. */
const returnToPage = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));

/**
 * The heading differs from those for creating and confirming a PIN, so this fails if the app shows
 * another step than the authorization.
 */
const authorizeWith = (page: Page, pin: string) => enterPin(page, 'WALLET PIN AUTHORIZATION', pin);

/** Lets the next request reach the server, and drops its response. */
const loseNextResponse = (page: Page, path: string) =>
  page.route(`**${path}`, (route) => route.fetch().then(() => route.abort()), { times: 1 });

async function openHub(page: Page): Promise<void> {
  await openSettings(page);
  await page.getByRole('dialog', { name: 'Settings' }).getByRole('button', { name: 'Kelumi Subscriptions' }).first().click();
  await see(page, 'Kelumi Benefits');
}

/** Stands in for the subscription services, which the server does not have. `undefined` drops the response. */
async function interceptSubscriptions(page: Page, replies: Record<string, (body: Record<string, string>) => object | undefined>) {
  await page.route(/\/api\/(subscriptions|creator-interaction)/, (route) => {
    // Cuts off what follows `/public/`, so that one entry in `replies` answers for every creator:
    // `/api/creator-interaction/public/x` becomes `/api/creator-interaction/public`.
    const path = new URL(route.request().url()).pathname.replace(/\/public\/.*/, '/public');
    // Paths without an entry get inactive settings, so a test lists only the replies that matter
    // to it.
    const reply = replies[path] ?? (() => ({ settings: { isActive: false } }));
    const data = reply(route.request().postDataJSON());
    return data ? route.fulfill({ json: { success: true, data } }) : route.abort();
  });
}

describeInBrowser('the wallet', serve, ({ visit }) => {
  test('a first tip sets up the PIN and reaches the creator to the kobo; the next needs no PIN', async () => {
    const { page, errors } = await visit();
    // The wait starts along with `newFan`, as a response that came earlier would be missed. Its
    // long timeout therefore also has to cover the creation of the account.
    const [{ api }] = await Promise.all([newFan(page, 'first_tipper'), page.waitForResponse('**/api/wallet/me', { timeout: 100_000 })]);
    const amara = await apiAs(page, 'amara');
    const before = await balanceKobo(amara);
    // Funded after the app loaded its balance.
    await fund(api, 1000);
    await openTipSheet(page);
    await tipSheet(page).getByText('₦1,000').waitFor();
    // One naira more than the balance, so the tip is refused before a PIN is asked for, and the
    // sheet stays open for another amount.
    await page.getByLabel('Custom amount').fill('1001');
    await clickButton(page, 'Authorize Tip • ₦1,001');
    await seeToast(page, 'Insufficient wallet balance. Top up your wallet first.');
    await page.getByLabel('Custom amount').fill('25');
    await page.getByLabel('Add a note (optional)').fill('For the drummer');
    await clickButton(page, 'Authorize Tip • ₦25');

    // No PIN exists yet, so authorizing leads to creating one. A mismatch repeats only the
    // confirmation, with an empty pad: `enterPin` waits for "0 of 6 digits entered" before it
    // types.
    await enterPin(page, 'CREATE 6-DIGIT WALLET PIN', WALLET_PIN);
    await enterPin(page, 'CONFIRM YOUR WALLET PIN', '482916');
    await see(page, 'PINs do not match. Please re-enter.');
    // The server sets the PIN, but its recovery code never arrives: the second try is issued a new one.
    await loseNextResponse(page, '/api/wallet/pin/setup');
    // This entry matches, but its response is lost, so the app starts again from the creation.
    // Both steps must be repeated.
    await enterPin(page, 'CONFIRM YOUR WALLET PIN', WALLET_PIN);
    await enterPin(page, 'CREATE 6-DIGIT WALLET PIN', WALLET_PIN);
    await enterPin(page, 'CONFIRM YOUR WALLET PIN', WALLET_PIN);
    await page.getByText(/^KELUMI(-\w{4}){3}$/).waitFor();
    // Neither Escape nor a click near the top edge may close the sheet, because the code would be
    // gone before the user has saved it. The buttons used next prove that it is still open.
    await page.keyboard.press('Escape');
    await page.mouse.click(195, 20);
    // Shadows the browser's method on this page, so that copying fails as it does without
    // permission.
    await page.evaluate(() => Object.assign(navigator.clipboard, { writeText: () => Promise.reject(new Error('Denied.')) }));
    await clickButton(page, 'Copy Code');
    await seeToast(page, 'Could not copy. Write the code down.');
    await clickButton(page, 'I Have Saved My Code • Continue');
    await page.getByRole('heading', { name: '₦25 Dispatched!' }).and(page.locator(':focus')).waitFor();
    await see(page, '₦22.5');
    // Of ₦1,000 the fan has ₦975 left, or 97,500 kobo. The creator gets 90% of the ₦25, which is
    // ₦22.50 or 2250 kobo. Her balance is compared with `before` because the demo data may already
    // have given her money.
    expect([await balanceKobo(api), await balanceKobo(amara)]).toEqual([97_500, before + 2250]);
    await clickButton(page, 'Done');
    // The old sheet must be gone, or the next steps could find its buttons instead of those of the
    // new one.
    await tipSheet(page).waitFor({ state: 'detached' });

    await openTipSheet(page);
    await clickButton(page, 'Authorize Tip • ₦50');
    await see(page, '₦50 Dispatched!');
    // The second click of a double click on the button that was there.
    const { x, y } = (await page.getByRole('button', { name: 'Done' }).boundingBox()) ?? { x: 0, y: 0 };
    await page.mouse.move(x + 9, y + 9);
    // A count of 2 gives the click a `detail` of 2, by which a page can tell it from a separate
    // click. It must not dismiss the result: the ordinary click on "Done" that follows still needs
    // the button.
    await page.mouse.down({ clickCount: 2 });
    await page.mouse.up({ clickCount: 2 });
    await clickButton(page, 'Done');
    expect(errors).toEqual([]);
  });

  test('the creator sees a tip that arrived after sign-in, and is not asked to tip herself', async () => {
    const { page } = await visit();
    // Her app is open before the tip is sent, so the entry can appear in the wallet only if the
    // app loads it afterwards.
    await openHome(page, 'amara');
    const { userId } = await (await apiAs(page, 'amara'))('GET', '/api/wallet/me');
    await (await apiAs(page, 'tobi'))('POST', '/api/wallet/tip', {
      creatorId: userId,
      amountNaira: 333,
      narration: 'Encore',
      pin: WALLET_PIN,
    });
    const tipButtons = page.locator('[id^=btn-tip-]');
    // `count` does not wait, and would also be 0 in a feed that is still empty. Once some tip
    // button is there, a 0 means that hers is missing.
    await tipButtons.first().waitFor();
    expect(await tipButtons.and(page.getByRole('button', { name: 'Tip Amara Okafor' })).count()).toBe(0);
    await clickButton(page, 'Creator Wallet & Earnings');
    // 90% of ₦333 is ₦299.70, shown without the last zero. Name and note must be in the same
    // entry.
    await page.getByRole('listitem').filter({ hasText: 'Tobi Ade' }).filter({ hasText: 'Encore' }).getByText('+₦299.7').waitFor();
  });

  test('five wrong PINs lock the keypad, also in the next sheet, until the lock ends', async () => {
    const { page } = await visit();
    const { api } = await newFan(page, 'guesser', { naira: 500, hasPin: true });
    await openTipSheet(page);
    await clickButton(page, 'Authorize Tip • ₦50');
    // Each wrong PIN lowers the count, from 4 to 1. The fifth, after the loop, brings the lock
    // instead of a "0 attempts" message.
    for (const remaining of [4, 3, 2, 1]) {
      await authorizeWith(page, '918273');
      await see(page, `Incorrect Wallet PIN. ${remaining} attempt(s) remaining.`);
    }
    await authorizeWith(page, '918273');
    await see(page, 'Too many failed attempts. Wallet PIN locked for 15 minutes.');
    const key = page.getByRole('button', { name: '1', exact: true });
    expect(await key.isDisabled()).toBe(true);
    await tipSheet(page).getByRole('button', { name: 'Close' }).click();
    await tipSheet(page).waitFor({ state: 'detached' });

    // A new sheet starts with a new keypad, so it has to learn of the lock from the server rather
    // than from the failed attempts of the previous one.
    await openTipSheet(page);
    await clickButton(page, 'Authorize Tip • ₦50');
    await page.getByText('Wallet is temporarily locked').waitFor();
    expect(await key.isDisabled()).toBe(true);
    // Still the full ₦500: none of the attempts has charged anything.
    expect(await balanceKobo(api)).toBe(50_000);

    // Only the status that the page sees is replaced, while the server keeps its lock. The test
    // can therefore check that the keypad is released, but could not complete a tip.
    const unlocked = { success: true, data: { hasPin: true, isLocked: false } };
    await page.route('**/api/wallet/pin/status', (route) => route.fulfill({ json: unlocked }));
    await returnToPage(page);
    // Polls because `isDisabled` returns the state of the moment, and the app first has to ask for
    // the status again.
    await expect.poll(() => key.isDisabled()).toBe(false);
    await page.getByText('Wallet is temporarily locked').waitFor({ state: 'detached' });
  });

  test('the recovery code replaces a forgotten PIN', async () => {
    const { page } = await visit();
    const { recoveryCode } = await newFan(page, 'forgetful', { naira: 500, hasPin: true });
    await openTipSheet(page);
    await clickButton(page, 'Authorize Tip • ₦50');
    await clickButton(page, 'Forgot PIN?');
    // Has the right form but is not the user's code, so it costs one of the attempts.
    await page.getByLabel('Recovery Code').fill('KELUMI-AAAA-BBBB-CCCC');
    await page.getByLabel('New 6-Digit PIN').fill('918273');
    await page.getByLabel('Confirm New PIN').fill('918273');
    await clickButton(page, 'Reset PIN with Recovery Code');
    await see(page, 'Invalid recovery code. 4 attempt(s) remaining.');
    // Lower case and surrounding spaces must not matter, as users type the code by hand or paste
    // it.
    await page.getByLabel('Recovery Code').fill(` ${recoveryCode.toLowerCase()} `);
    // The server uses up the code, but its replacement never arrives: the second try is issued another.
    await loseNextResponse(page, '/api/wallet/pin/recovery/use-code');
    await clickButton(page, 'Reset PIN with Recovery Code');
    await page.getByText('We could not confirm the reset.').waitFor();
    // Sends the same code again, although the server has already used it up. It has to be accepted
    // for this repeated reset, or a lost response would leave the user without a valid recovery
    // code.
    await clickButton(page, 'Reset PIN with Recovery Code');
    await see(page, 'NEW RECOVERY CODE ISSUED');
    await clickButton(page, 'Continue to Authorize Tip');
    // The old PIN must fail now, which proves that the reset took effect. The new one then
    // authorizes the tip.
    await authorizeWith(page, WALLET_PIN);
    await see(page, 'Incorrect Wallet PIN. 4 attempt(s) remaining.');
    await authorizeWith(page, '918273');
    await see(page, '₦50 Dispatched!');
  });

  test('a tip whose response is lost is charged once, even after a reload, a wrong PIN and another amount', async () => {
    const { page } = await visit();
    const { api } = await newFan(page, 'unlucky', { naira: 1000, hasPin: true });
    await loseNextResponse(page, '/api/wallet/tip');
    await openTipSheet(page);
    await clickButton(page, '₦200');
    await clickButton(page, 'Authorize Tip • ₦200');
    await authorizeWith(page, WALLET_PIN);
    await page.getByText('We could not confirm this tip.').waitFor();

    // Loads the app anew, so whatever it knows about the unconfirmed tip must have outlived the
    // page.
    await openHome(page, 'unlucky');
    await openTipSheet(page);
    await see(page, 'Your ₦200 tip is not confirmed yet');
    // The new amount must not replace the open tip. The app first repeats the ₦200 tip, and the
    // server recognizes it as already paid.
    await page.getByLabel('Custom amount').fill('300');
    await clickButton(page, 'Authorize Tip • ₦300');
    // A wrong PIN says nothing about the earlier tip, so the app must keep it open for the next
    // attempt.
    await authorizeWith(page, '918273');
    await see(page, 'Incorrect Wallet PIN. 4 attempt(s) remaining.');
    await authorizeWith(page, WALLET_PIN);
    await see(page, '₦200 Dispatched!');
    await see(page, 'Your earlier tip had already gone through. Nothing more was charged.');
    // ₦1,000 less a single ₦200 tip. A second charge would leave 60,000 kobo, and the ₦300 tip
    // 50,000.
    expect(await balanceKobo(api)).toBe(80_000);
  });

  test('funding goes through the provider, and the return opens the credited wallet', async () => {
    const { page, errors } = await visit();
    const { api } = await newFan(page, 'funder', { hasEmail: false });
    // The pattern matches the payment page of either provider, so the test never leaves for a real
    // one.
    await page.route('https://checkout.*/**', (route) => route.fulfill({ contentType: 'text/html', body: 'Payment page' }));
    await clickButton(page, 'Creator Wallet & Earnings');
    await see(page, 'No recorded transactions on your account.');
    await clickButton(page, 'Fund Wallet');
    // One naira below the minimum of ₦50, so the form refuses it.
    await page.getByLabel('Amount (NGN)').fill('49');
    await clickButton(page, 'Continue to Paystack');
    await see(page, 'Enter a whole naira amount of at least ₦50.');
    await page.getByLabel('Amount (NGN)').fill('2500');
    await clickButton(page, 'Continue to Paystack');
    await page.getByLabel('Email').fill('funder@people.example');
    const reason = page.getByText('Add an email address to your Kelumi account before funding your wallet.');
    await reason.waitFor();
    await clickButton(page, "Let's go!");
    await reason.waitFor({ state: 'detached' });
    // From here the provider refuses each request, until `reply` is cleared. The form must stay
    // usable and show the reason.
    provider.reply = () => ({ status: 400, body: { status: false } });
    await clickButton(page, 'Continue to Paystack');
    await page.getByRole('alert').filter({ hasText: 'Paystack' }).waitFor();
    provider.reply = undefined;
    // This error is answered in the page and does not reach the server. Unlike the refusal before,
    // it makes the form offer the other provider.
    const error = { code: 'FUNDING_UNAVAILABLE', message: 'Not configured' };
    await page.route('**/fund/initialize', (route) => route.fulfill({ status: 503, json: { success: false, error } }), { times: 1 });
    await clickButton(page, 'Continue to Paystack');
    await clickButton(page, 'Continue to Flutterwave');
    await see(page, 'Payment page');
    await page.goBack();
    await clickButton(page, 'Fund Wallet');
    await page.getByLabel('Amount (NGN)').fill('2500');
    // The choice of Flutterwave has outlived the visit to the payment page. The test then switches
    // back, because `confirmPayment` reports through Paystack's webhook.
    await page.getByRole('button', { name: 'Continue to Flutterwave' }).waitFor();
    await page.getByText('Paystack', { exact: true }).click();
    await clickButton(page, 'Continue to Paystack');
    await see(page, 'Payment page');

    // The payment is confirmed only after the return.
    await page.goto(`${origin}/?trxref=R&reference=R&status=successful&kept=1`);
    const balance = page.getByRole('region', { name: 'Balance' });
    await balance.getByText('₦0').waitFor();
    await confirmPayment(provider, origin);
    await balance.getByText('₦2,500').waitFor();
    await expect.poll(() => new URL(page.url()).search).toBe('?kept=1');
    // `textContent` throws if several elements match, so this also checks that there is just one
    // completed and one failed entry. Only money that arrived has a plus sign.
    const amountOf = (status: string) => page.getByRole('listitem').filter({ hasText: status }).getByText('₦').textContent();
    expect([await amountOf('completed'), await amountOf('failed')]).toEqual(['+₦2,500', '₦2,500']);

    await fund(api, 500);
    await returnToPage(page);
    await balance.getByText('₦3,000').waitFor();
    // Fails a single balance request. The app must keep showing ₦3,000 and say that it may be out
    // of date, rather than show zero or an error alone.
    await page.route('**/api/wallet/me', (route) => route.abort(), { times: 1 });
    await returnToPage(page);
    await see(page, 'Could not update your balance. This is the last known one.');
    await balance.getByText('₦3,000').waitFor();
    // A reload is no second return.
    await reloadHome(page);
    expect(errors).toEqual([]);
  });

  test('the settings drawer shows money whose webhook was lost', async () => {
    const { page } = await visit();
    const { api } = await newFan(page, 'paid');
    await api('POST', '/api/wallet/fund/initialize', { amountNaira: 5000 });
    const payment = paidPayment(provider);
    // The provider now knows the payment as paid, but no webhook is sent. The server can credit it
    // only by asking the provider.
    provider.payments.set(payment.reference, payment);
    await reloadHome(page);
    await openSettings(page);
    await see(page, '₦5,000');
  });

  test('a tip that exceeds the balance leads to the payment page and back', async () => {
    const { page } = await visit();
    const { api } = await newFan(page, 'broke', { hasPin: true });
    await page.route('https://checkout.paystack.com/**', (route) => route.fulfill({ contentType: 'text/html', body: 'Payment page' }));
    // The balance is ₦0, so even a small tip leads to funding. Amount and note are chosen before
    // that, and must survive the way to the payment page and back.
    await openTipSheet(page);
    await page.getByLabel('Add a note (optional)').fill('For the song');
    await clickButton(page, '₦200');
    await clickButton(page, 'Authorize Tip • ₦200');
    await seeToast(page, 'Insufficient wallet balance. Top up your wallet first.');
    await clickButton(page, 'Fund Wallet');
    await clickButton(page, 'Continue to Paystack');
    await see(page, 'Payment page');
    // Confirmed before the return, so the wallet is already credited when the page loads and the
    // tip can go on at once.
    await confirmPayment(provider, origin);

    await page.goto(`${origin}/?trxref=R&reference=R`);
    await clickButton(page, 'Authorize Tip • ₦200');
    await authorizeWith(page, WALLET_PIN);
    await see(page, '₦200 Dispatched!');
    await see(page, '"For the song"');
    // The sheet proposed a payment of ₦1,000, of which the ₦200 tip leaves ₦800.
    expect(await balanceKobo(api)).toBe(80_000);
    await clickButton(page, 'Done');

    // The rest is spent on another device while the sheet shows the old balance.
    await clickButton(page, 'Home');
    // The sheet reloads the balance when it opens.
    await Promise.all([page.waitForResponse('**/api/wallet/me'), openTipSheet(page)]);
    await tipSheet(page).getByText('₦800').waitFor();
    // The app checks for late deposits from time to time, which would show the new balance.
    const refused = Promise.withResolvers<void>();
    // Holds back each balance request until the server has refused the tip. Once the promise is
    // resolved, later requests pass without delay.
    await page.route('**/api/wallet/me', (route) => refused.promise.then(() => route.continue()));
    const { userId } = await (await apiAs(page, 'tobi'))('GET', '/api/wallet/me');
    await api('POST', '/api/wallet/tip', { creatorId: userId, amountNaira: 800, pin: WALLET_PIN });
    // The sheet still believes in ₦800 and lets the tip through to the server, which has the last
    // word and refuses it.
    await clickButton(page, 'Authorize Tip • ₦50');
    await see(page, 'Insufficient authoritative wallet balance.');
    refused.resolve();
    await clickButton(page, 'Change Amount');
    await page.getByRole('button', { name: 'Fund Wallet' }).waitFor();
  });

  test('after a payment that is confirmed late, the tip sheet waits for the money instead of asking for more', async () => {
    const { page } = await visit();
    await newFan(page, 'patient', { hasPin: true });
    await page.route('https://checkout.paystack.com/**', (route) => route.fulfill({ contentType: 'text/html', body: 'Payment page' }));
    // These helpers use `fundButton` and `notice`, which are declared below them. That works
    // because they are first called after both exist.
    const openCheckout = async () => {
      await fundButton.click();
      await clickButton(page, 'Continue to Paystack');
      await see(page, 'Payment page');
    };
    const returnFromCheckout = async () => {
      // The real reference is needed here, unlike in the tests above, because the app keeps track
      // of this particular payment.
      const reference = provider.requests.findLast(({ path }) => path === '/transaction/initialize')?.body.reference;
      await page.goto(`${origin}/?trxref=${reference}&reference=${reference}`);
      await notice.waitFor();
    };
    const fundButton = tipSheet(page).getByRole('button', { name: 'Fund Wallet' });
    const notice = tipSheet(page).getByText('Your ₦1,000 payment is being confirmed');
    await openTipSheet(page);
    await openCheckout();
    await page.goto(origin);
    // The user left the payment page without paying.
    await fundButton.waitFor();
    // The plain address carries no payment reference, so the app must not promise money. The
    // button is awaited first because `count` does not wait.
    expect(await notice.count()).toBe(0);

    // From here the page's time is under the test's control, and minutes of waiting pass at once.
    await page.clock.install();
    await openCheckout();
    await returnFromCheckout();
    // This payment is never confirmed.
    await page.clock.fastForward('20:00');
    await notice.waitFor({ state: 'detached' });

    await openCheckout();
    await returnFromCheckout();
    expect(await fundButton.count()).toBe(0);
    await clickButton(page, 'Authorize Tip • ₦50');
    await seeToast(page, 'Your payment is still being confirmed.');
    // After 70 seconds the notice must still be there: this is far from the twenty minutes after
    // which it went away above.
    await page.clock.fastForward('01:10');
    await notice.waitFor();
    await confirmPayment(provider, origin);
    // `exact` keeps the notice from matching, as its text contains "₦1,000" too.
    await tipSheet(page).getByText('₦1,000', { exact: true }).waitFor();
    expect(await notice.count()).toBe(0);

    // One naira more than the balance brings the funding button back.
    await page.getByLabel('Custom amount').fill('1001');
    await openCheckout();
    const { reference } = provider.requests.findLast(({ path }) => path === '/transaction/initialize')?.body ?? {};
    // The provider reports this payment as failed when asked. The return must then end in a
    // message, not in another wait.
    provider.payments.set(String(reference), { reference, status: 'failed' });
    await page.goto(`${origin}/?trxref=${reference}&reference=${reference}`);
    await seeToast(page, 'Your ₦1,000 payment failed. No wallet funds were added.');
    await fundButton.waitFor();
  });

  test('opening the tip sheet verifies a deposit whose webhook is late, and a double click on its button types no digit', async () => {
    const { page } = await visit();
    const { api } = await newFan(page, 'hasty', { hasPin: true });
    await api('POST', '/api/wallet/fund/initialize', { amountNaira: 700 });
    const payment = paidPayment(provider);
    // Paid but not reported, as with a late webhook. The sheet can show the ₦700 only if opening
    // it makes the server check with the provider.
    provider.payments.set(payment.reference, payment);
    await openTipSheet(page);
    await tipSheet(page).getByText('₦700').waitFor();
    const authorize = page.getByRole('button', { name: 'Authorize Tip • ₦50' });
    // The first click replaces the button with the keypad, so the second lands on whatever is
    // there now. The taps below repeat this by touch.
    await authorize.dblclick();
    await clickButton(page, 'Change Amount');
    const { x, y } = (await authorize.boundingBox()) ?? { x: 0, y: 0 };
    // In the middle of the row, where the pad has its "0". Sent together, because two slow taps are no double tap.
    const tap = () => page.touchscreen.tap(x + 179, y + 20);
    await Promise.all([tap(), tap()]);
    // `enterPin` waits for "0 of 6 digits entered", so this would time out if a click or tap had
    // typed a digit.
    await authorizeWith(page, WALLET_PIN);
    await see(page, '₦50 Dispatched!');
  });

  test('without a subscription service a checkout charges nothing, asks for no funding and says so', async () => {
    const { page, errors } = await visit();
    // ₦50 is less than the price of ₦100. The app must still not send the user to fund the wallet,
    // since nothing can be bought here.
    const { api } = await newFan(page, 'browser', { naira: 50 });
    await openHub(page);
    await clickButton(page, 'Community moderation tools');
    await page.getByText('Creator Pro · 5 of 6').waitFor();
    await clickButton(page, 'Next feature');
    await clickButton(page, 'Done exploring');
    await clickButton(page, 'Custom Like');
    await clickButton(page, 'Claim Custom Like Identity');
    await clickButton(page, 'Confirm & Pay ₦100');
    await seeToast(page, 'Not available yet. No change was made.');
    expect(await balanceKobo(api)).toBe(5000);
    expect(errors).toEqual([]);
  });

  test('a pass is bought under one reference, a short balance leads to the wallet, and a returned payment is verified', async () => {
    const { page, errors } = await visit();
    const orders: Record<string, string>[] = [];
    // Months count from 0, so 5 is June. At noon UTC the date is still 15 June in time zones from
    // UTC−12 to just short of UTC+12.
    const expiresAt = Date.UTC(2099, 5, 15, 12);
    const pass = { productType: 'comment_creator', planId: 'comment_creator_plus', status: 'active', expiresAt };
    await interceptSubscriptions(page, {
      '/api/subscriptions': () => ({ subscriptions: orders.length > 1 ? [pass] : [] }),
      '/api/subscriptions/comment-creator-eligibility': () => ({ eligible: true }),
      '/api/subscriptions/checkout': (order) => (orders.push(order) > 1 ? { availableKobo: 10_000 } : undefined),
      '/api/subscriptions/verify': ({ reference }) => ({ active: reference === 'R' }),
    });
    await newFan(page, 'commenter', { naira: 300 });
    await openHub(page);
    await clickButton(page, 'Comments');
    await see(page, 'Requirement met. You can continue to subscription checkout.');
    await clickButton(page, 'Claim Comment Creator Basic');
    await clickButton(page, 'Confirm & Pay ₦200');
    await page.getByText('We could not confirm this purchase.').waitFor();
    await clickButton(page, 'Confirm & Pay ₦200');
    await see(page, 'Active until 15 Jun 2099');
    await see(page, 'Paid from Kelumi Wallet (Available: ₦100)');
    expect(orders[0]).toEqual({ tier: 'comment_basic', cycle: 'monthly', clientReference: expect.stringMatching(/^subw_[0-9a-f]{32}$/) });
    // The equality includes the random `clientReference`, by which a service can recognize the
    // retry and charge once.
    expect(orders[1]).toEqual(orders[0]);

    await clickButton(page, /Pro · monthly/);
    await clickButton(page, 'Claim Comment Creator Pro');
    // The app now goes by the ₦100 from the checkout's reply, which is too little for this plan,
    // so it offers funding instead of payment.
    await clickButton(page, 'Fund Wallet');
    await see(page, 'Available Kelumi Wallet Balance');

    await page.goto(`${origin}/?kelumi_subscription=verify&reference=R&a=1`);
    await openSettings(page, 'Kelumi Subscriptions');
    // The parameters of the return are removed, so that a reload does not verify again, while the
    // unrelated `a` stays.
    await expect.poll(() => new URL(page.url()).search).toBe('?a=1');
    expect(errors).toEqual([]);
  });

  test('a test account activates a Custom Like theme without paying', async () => {
    const { page } = await visit();
    // The replies hand out this one object, so a change to it shows in each later response. Saving
    // the settings swaps in the new category and makes it active.
    const account = { userId: '', settings: { category: 'music', isActive: false } };
    const grants: object[] = [];
    await interceptSubscriptions(page, {
      '/api/subscriptions/test-mode': () => ({ enabled: true }),
      '/api/subscriptions/test-entitlement': (grant) => ({ count: grants.push(grant) }),
      '/api/creator-interaction': () => account,
      '/api/creator-interaction/public': () => account,
      '/api/creator-interaction/settings': ({ category }) => Object.assign(account, { settings: { category, isActive: true } }),
    });
    const { api } = await newFan(page, 'tester');
    // The id exists only once the account has been created, so it is filled in after the replies
    // were set up.
    account.userId = (await api('GET', '/api/wallet/me')).userId;
    await openHub(page);
    await clickButton(page, 'Custom Like');
    await page.getByRole('button', { name: 'Music', exact: true, pressed: true }).waitFor();
    // Typed without the hyphen, the search must still find "Hip-hop".
    await page.getByLabel('Search Custom Like themes').fill('hiphop');
    await clickButton(page, 'Hip-hop');
    await see(page, 'A person spat bars on your post.');
    await clickButton(page, 'Claim Custom Like Identity');
    await clickButton(page, 'Activate Test Access');
    await page.getByText('Your Hip-hop icon is now confirmed on the public creator profile.').waitFor();
    await clickButton(page, 'Done');
    await clickButton(page, 'Clear test benefits');
    // Polls because the request to clear may arrive after the click has returned. The order counts
    // too: one grant, then its removal.
    await expect.poll(() => grants).toEqual([{ productType: 'creator_interaction_identity', planId: 'weekly' }, { action: 'clear' }]);
  });

  test('the store filters by category and takes no money', async () => {
    const { page } = await visit();
    await openApp(page, '/', 'yaw');
    await clickButton(page, 'Store');
    await clickButton(page, 'LUTs & Presets');
    await expect
      .poll(() => page.getByRole('main').getByRole('heading', { level: 2 }).allTextContents())
      .toEqual(['Golden Hour Lagoon', 'Food that looks hot']);
    await page.getByRole('button', { name: 'Buy Asset' }).first().click();
    await clickButton(page, 'Pay & Download');
    await seeToast(page, /Your wallet has not been charged\.$/);
  });

  test('a guest can preview the support card, and is asked to sign in before tipping', async () => {
    const { page } = await visit();
    await openHome(page);
    await page.goto(`${origin}/?founder_qa=support`);
    await clickButton(page, 'Subscription');
    await clickButton(page, 'View creator');
    await clickButton(page, 'Dismiss support suggestion');
    // The panel has to be gone before the tip button is clicked, as it could cover the feed.
    await page.getByRole('dialog', { name: 'Founder QA Lab' }).waitFor({ state: 'detached' });
    await page.locator('[id^=btn-tip-]').first().click();
    await seeToast(page, 'Sign in to send tips.');
  });
});

import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, clickButton, openHome, seeToast } from './testing/home.ts';

describeInBrowser('Promote', serveDemo, ({ visit }) => {
  test('a post can be promoted up to the checkout, which takes no money', async () => {
    const { page, errors } = await visit();
    const api = await apiAs(page, 'amara');
    const balance = async () => (await api('GET', '/api/wallet/me')).availableKobo;
    const before = await balance();
    expect(before).toBeGreaterThan(0);
    const [post] = await api('GET', '/api/posts/mine?limit=1').then(({ posts }) => posts);
    await openHome(page, 'amara');
    const payments: string[] = [];
    page.on('request', (request) => request.method() !== 'GET' && /wallet|payment|ads/.test(request.url()) && payments.push(request.url()));

    // The card of an own video: its ad shows the poster.
    await page
      .locator(`#post-card-${post.id}`)
      .getByTitle(/^Promote post/)
      .click();
    await page.getByRole('button', { name: `Selected creative: ${post.caption}, ` }).waitFor();

    await page.getByRole('button', { name: /3K - 5.5K/ }).waitFor();
    await clickButton(page, 'Customize');
    await clickButton(page, /^₦790.00 Per day/);
    const budget = page.getByRole('spinbutton', { name: 'Daily budget in naira' });
    await budget.fill('1200');
    await budget.press('Enter');
    await page.getByText('Main Account Wallet').click();

    await clickButton(page, 'Preview');
    const preview = page.getByRole('dialog', { name: 'Ad Preview' });
    await preview.getByRole('img', { name: post.caption }).waitFor();
    await preview.getByRole('button', { name: 'Proceed to Pay · ₦38,700.00' }).click();

    const terms = page.getByRole('dialog', { name: 'Advertising Terms & Conditions' });
    const accept = terms.getByRole('button', { name: 'Agree & Proceed to Checkout' });
    const consent = terms.getByText(/^I have read and agree/);
    await consent.click();
    expect(await accept.isDisabled()).toBe(true);
    await consent.click();
    await accept.click();
    await seeToast(page, /^Ad payments and campaign delivery are temporarily unavailable .* No funds were deducted\.$/);
    await terms.waitFor({ state: 'hidden' });

    await page.getByText(`Balance: ₦${(before / 100).toLocaleString('en-NG', { minimumFractionDigits: 2 })}`).waitFor();
    expect(await balance()).toBe(before);
    expect(payments).toEqual([]);
    expect(errors).toEqual([]);
  });
});

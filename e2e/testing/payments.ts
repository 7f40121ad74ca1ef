import type { Page } from 'playwright-core';
import type { startTestProvider } from '../../src/worker/testing/paymentProvider.ts';
import { nextFrame } from './touch.ts';

/** Has the provider report the last payment that the server asked it for. Returns the payment's reference. */
export async function confirmPayment(provider: Awaited<ReturnType<typeof startTestProvider>>, origin: string): Promise<string> {
  const { reference, amount, metadata } = provider.requests.findLast(({ path }) => path === '/transaction/initialize')?.body ?? {};
  const payment = { reference, amount, metadata, status: 'success', currency: 'NGN' };
  const { body, headers } = await provider.paystackEvent('charge.success', payment);
  await fetch(`${origin}/api/webhooks/paystack`, { method: 'POST', body, headers });
  return String(reference);
}

export async function enterPin(page: Page, heading: string, pin: string): Promise<void> {
  await page.getByRole('heading', { name: heading }).waitFor();
  await page.getByText('0 of 6 digits entered').waitFor();
  // The pad listens for keys only after it has been painted.
  await nextFrame(page);
  await page.keyboard.type(pin);
}

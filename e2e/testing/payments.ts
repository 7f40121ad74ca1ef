import type { Page } from 'playwright-core';
import type { startTestProvider } from '../../src/worker/testing/paymentProvider.ts';
import { nextFrame } from './touch.ts';

type Provider = Awaited<ReturnType<typeof startTestProvider>>;

/** The last payment that the server asked the provider for, once it has been paid. */
export function paidPayment(provider: Provider) {
  const { reference, amount, metadata } = provider.requests.findLast(({ path }) => path === '/transaction/initialize')?.body ?? {};
  return { reference: String(reference), amount, metadata, status: 'success', currency: 'NGN' };
}

/** Has the provider report the last payment that the server asked it for. Returns the payment's reference. */
export async function confirmPayment(provider: Provider, origin: string): Promise<string> {
  const payment = paidPayment(provider);
  const { body, headers } = await provider.paystackEvent('charge.success', payment);
  await fetch(`${origin}/api/webhooks/paystack`, { method: 'POST', body, headers });
  return payment.reference;
}

export async function enterPin(page: Page, heading: string, pin: string): Promise<void> {
  await page.getByRole('heading', { name: heading }).waitFor();
  await page.getByText('0 of 6 digits entered').waitFor();
  // The pad listens for keys only after it has been painted.
  await nextFrame(page);
  await page.keyboard.type(pin);
}

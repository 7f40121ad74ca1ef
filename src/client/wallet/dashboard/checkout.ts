import { parseUrl } from '#/services/lib/index.ts';
import { newPaymentReference } from '#/services/paymentReference.ts';
import { walletService } from '#/services/walletService.ts';
import type { PaymentProvider } from '#/shared/wire/wallet.ts';

export const MINIMUM_NAIRA = 50;

interface Provider {
  name: string;
  label: string;
  /** Shown whichever provider is selected. */
  note?: string;
  checkoutHost: string;
}

export const PROVIDERS: Record<PaymentProvider, Provider> = {
  paystack: {
    name: 'Paystack',
    label: 'Paystack',
    checkoutHost: import.meta.env.VITE_PAYSTACK_CHECKOUT_HOST || 'checkout.paystack.com',
  },
  flutterwave: {
    name: 'Flutterwave',
    label: 'Flutterwave (NGN)',
    note: 'Flutterwave wallet funding is currently NGN-only.',
    checkoutHost: import.meta.env.VITE_FLUTTERWAVE_CHECKOUT_HOST || 'checkout.flutterwave.com',
  },
};

/** Returns the URL of the provider's payment page, or throws a message for the user. */
export async function requestCheckout(provider: PaymentProvider, amountText: string): Promise<string> {
  const amountNaira = Number(amountText);
  if (!Number.isSafeInteger(amountNaira) || amountNaira < MINIMUM_NAIRA) throw new Error('Enter a whole naira amount of at least ₦50.');
  const { authorizationUrl } = await walletService.initializeFunding({
    amountNaira,
    provider,
    clientReference: newPaymentReference('dep_'),
  });
  const url = parseUrl(authorizationUrl);
  if (url?.protocol !== 'https:' || url.host !== PROVIDERS[provider].checkoutHost.trim().toLowerCase()) {
    throw new Error('The payment provider returned an invalid checkout address. Your wallet has not been funded.');
  }
  return url.href;
}

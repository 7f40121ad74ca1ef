import type { PaymentProvider } from '../../shared/wire/wallet.ts';
import type { WorkerEnv } from '../env.ts';

/** A provider that does not answer must not hang a wallet screen. */
export const providerDeadline = (): AbortSignal => AbortSignal.timeout(5000);

const PROVIDERS = {
  paystack: {
    name: 'Paystack',
    key: 'PAYSTACK_SECRET_KEY',
    api: ['PAYSTACK_API_BASE_URL', 'https://api.paystack.co'],
    checkout: ['PAYSTACK_CHECKOUT_HOST', 'checkout.paystack.com'],
  },
  flutterwave: {
    name: 'Flutterwave',
    key: 'FLUTTERWAVE_SECRET_KEY',
    api: ['FLUTTERWAVE_API_BASE_URL', 'https://api.flutterwave.com'],
    checkout: ['FLUTTERWAVE_CHECKOUT_HOST', 'checkout.flutterwave.com'],
  },
} as const;

export type Fields = Record<string, unknown>;

/** The value when it is an object, else an object without fields. */
export const asFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

export interface ProviderAnswer {
  ok: boolean;
  /** Without fields when the body was no JSON object. */
  body: Fields;
}

export const providerName = (provider: PaymentProvider): string => PROVIDERS[provider].name;

/** One call to a provider's API with its key; null when the provider cannot be reached, or not before the deadline. */
export async function providerRequest(
  env: WorkerEnv,
  provider: PaymentProvider,
  path: string,
  init: { method?: string; body?: Fields; deadline?: AbortSignal } = {},
): Promise<ProviderAnswer | null> {
  const { key, api } = PROVIDERS[provider];
  const base = (env[api[0]] || api[1]).replace(/\/+$/, '');
  const headers: Record<string, string> = { Authorization: `Bearer ${env[key]}`, Accept: 'application/json' };
  if (init.body) headers['Content-Type'] = 'application/json';
  let ok: boolean;
  let text: string;
  try {
    const body = init.body && JSON.stringify(init.body);
    const response = await fetch(base + path, { method: init.method, headers, body, signal: init.deadline ?? providerDeadline() });
    ok = response.ok;
    text = await response.text();
  } catch {
    return null;
  }
  try {
    return { ok, body: asFields(JSON.parse(text)) };
  } catch {
    return { ok, body: {} };
  }
}

/** Whether the address that a provider answered is its own hosted checkout: people type card numbers there. */
export function isHostedCheckout(env: WorkerEnv, provider: PaymentProvider, address: unknown): address is string {
  const [setting, fallback] = PROVIDERS[provider].checkout;
  if (typeof address !== 'string' || !URL.canParse(address)) return false;
  const { protocol, host } = new URL(address);
  return protocol === 'https:' && host === (env[setting] || fallback).toLowerCase();
}

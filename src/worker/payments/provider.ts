import type { PaymentProvider } from '../../shared/wire/wallet.ts';
import type { WorkerEnv } from '../env.ts';

/** A timeout, so that an unresponsive provider cannot hang the wallet screen. */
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

/** Returns the value if it is a plain object, else `{}`. */
export const asFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};

export interface ProviderResponse {
  ok: boolean;
  /** Empty if the body was not a JSON object. */
  body: Fields;
}

export const providerName = (provider: PaymentProvider): string => PROVIDERS[provider].name;

/** Calls a provider's API with its secret key. Returns null on a network error or timeout. */
export async function providerRequest(
  env: WorkerEnv,
  provider: PaymentProvider,
  path: string,
  init: { method?: string; body?: Fields; deadline?: AbortSignal } = {},
): Promise<ProviderResponse | null> {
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

/** Whether a URL returned by the provider is on its own checkout host. Users enter card numbers there. */
export function isHostedCheckout(env: WorkerEnv, provider: PaymentProvider, url: unknown): url is string {
  const [setting, fallback] = PROVIDERS[provider].checkout;
  if (typeof url !== 'string' || !URL.canParse(url)) return false;
  const { protocol, host } = new URL(url);
  return protocol === 'https:' && host === (env[setting] || fallback).toLowerCase();
}

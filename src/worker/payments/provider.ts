import { asFields, type Fields } from '../../server/values.ts';
import type { PaymentProvider } from '../../shared/wire/wallet.ts';
import type { Settings } from '../env.ts';
import type { Call } from '../router.ts';
import type { DepositPayment, DepositRow, UnpaidStatus } from './deposits.ts';
import { warnHourly } from './warnHourly.ts';

export interface CheckoutRequest {
  reference: string;
  amountKobo: number;
  customer: { email: string; name: string };
  /** Attached to the payment at the provider. */
  metadata: Fields;
}

export interface Checkout {
  authorizationUrl: string;
  accessCode: string | null;
}

/** Everything that differs between payment providers. `providers.ts` lists them. */
export interface Provider {
  /** Also the last segment of its webhook's URL. */
  id: PaymentProvider;
  name: string;
  /** Begins the references of its deposits. */
  referencePrefix: string;
  /** Added to the metadata of its deposits in the ledger. */
  depositMetadata?: Fields;
  /** Whether wallets can be funded through it. */
  isConfigured(env: Settings): boolean;
  /** Requests a hosted checkout. Returns failures instead of throwing them. */
  openCheckout(env: Settings, request: CheckoutRequest): Promise<Checkout | 'unreachable' | 'refused'>;
  /**
   * Looks up the successful payment for a deposit, or else its status. Returns null if the provider does not say. Missing if it cannot
   * find payments by our reference.
   */
  verify?(env: Settings, deposit: DepositRow, deadline: AbortSignal): Promise<DepositPayment | UnpaidStatus | null>;
  /** Authenticates a webhook event, applies it, and responds as the provider expects. */
  receiveEvent(call: Call): Promise<Response>;
}

/** So that an unresponsive provider cannot hang the wallet screen. */
export const PROVIDER_TIMEOUT_MS = 5000;

export interface ProviderRequest {
  method?: string;
  body?: Fields;
  deadline?: AbortSignal;
}

interface ProviderResponse {
  ok: boolean;
  /** Empty if the body was not a JSON object. */
  body: Fields;
}

/** Calls a provider's API with its secret key. Returns null on a network error or timeout. */
export async function providerRequest(
  baseUrl: string,
  key: string | undefined,
  path: string,
  { method, body, deadline = AbortSignal.timeout(PROVIDER_TIMEOUT_MS) }: ProviderRequest = {},
): Promise<ProviderResponse | null> {
  const headers: Record<string, string> = { Authorization: `Bearer ${key}`, Accept: 'application/json' };
  if (body) headers['Content-Type'] = 'application/json';
  const host = URL.parse(baseUrl)?.host ?? 'A payment provider';
  let ok: boolean;
  let text: string;
  try {
    const response = await fetch(baseUrl.replace(/\/+$/, '') + path, {
      method,
      headers,
      body: body && JSON.stringify(body),
      signal: deadline,
    });
    ok = response.ok;
    if ([401, 403].includes(response.status)) warnHourly(`${host} responded with ${response.status}. Check its secret key.`);
    text = await response.text();
  } catch {
    warnHourly(`${host} did not respond.`);
    return null;
  }
  try {
    return { ok, body: asFields(JSON.parse(text)) };
  } catch {
    return { ok, body: {} };
  }
}

/** Whether a URL returned by a provider is on its own checkout host. Users enter card numbers there. */
export function isHostedCheckout(url: unknown, checkoutHost: string): url is string {
  if (typeof url !== 'string' || !URL.canParse(url)) return false;
  const { protocol, host } = new URL(url);
  return protocol === 'https:' && host === checkoutHost.toLowerCase();
}

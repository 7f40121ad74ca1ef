import { flutterwave } from './flutterwave.ts';
import { paystack } from './paystack.ts';
import type { Provider } from './provider.ts';

/** The first is used when a request names none. */
export const PROVIDERS: readonly [Provider, ...Provider[]] = [paystack, flutterwave];

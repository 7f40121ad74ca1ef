import type { Provider } from '../payments/provider.ts';
import { PROVIDERS } from '../payments/providers.ts';
import { warnHourly } from '../payments/warnHourly.ts';
import { type Call, defineRoutes, HttpError } from '../router.ts';

/** Also logs why an event was refused. Otherwise only the provider would know about a wrong key. */
const receive =
  ({ name, receiveEvent }: Provider) =>
  async (call: Call): Promise<Response> => {
    try {
      return await receiveEvent(call);
    } catch (error) {
      if (error instanceof HttpError) warnHourly(`A webhook event of ${name} was refused: ${error.message}`);
      throw error;
    }
  };

export const handleWebhooksRoutes = defineRoutes(
  '/api/webhooks',
  PROVIDERS.map((provider) => ['POST', `/${provider.id}`, receive(provider)]),
  { trailingSlash: true },
);

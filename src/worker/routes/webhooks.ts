import { PROVIDERS } from '../payments/providers.ts';
import { defineRoutes } from '../router.ts';

export const handleWebhooksRoutes = defineRoutes(
  '/api/webhooks',
  PROVIDERS.map(({ id, receiveEvent }) => ['POST', `/${id}`, receiveEvent]),
  { trailingSlash: true },
);

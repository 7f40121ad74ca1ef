import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';
import { withErrorCode } from '../withErrorCode.ts';
import { receiveFlutterwave } from './webhooks/flutterwave.ts';
import { receivePaystack } from './webhooks/paystack.ts';

export const handleWebhooksRoutes = defineRoutes(
  '/api/webhooks',
  [
    ['POST', '/flutterwave', receiveFlutterwave],
    ['POST', '/paystack', withErrorCode('WEBHOOK_ERROR', 'Error processing webhook.', receivePaystack)],
  ],
  {
    trailingSlash: true,
    notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/webhooks${path}`, 'NOT_FOUND', 404),
  },
);

/*
 * Runs a local HTTP server that answers like Paystack and Flutterwave, so payment code can be
 * tested without either service. A request is first recorded in `requests`, then answered by
 * `state.reply` or, if that gives `undefined`, by `defaultReply`, which looks up `payments`. Tests
 * steer it through the returned object, and should call `stop` at the end to free the port.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { hmacHex } from '../../server/crypto.ts';
import type { Fields } from '../../server/values.ts';

const PAYSTACK_KEY = 'sk_test_paystack';
const FLUTTERWAVE_HASH = 'hash of the tests';

export interface Reply {
  status?: number;
  /** Sent as JSON unless it is a string. */
  body: unknown;
}

/** A local server that fakes both payment providers. */
export async function startTestProvider() {
  const requests: { path: string; headers: IncomingMessage['headers']; body: Fields }[] = [];
  /** What the verify endpoints return: Paystack payments by reference, Flutterwave payments by transaction id. */
  const payments = new Map<string, Fields>();
  const state = {
    requests,
    /** Overrides the default reply. `null` drops the connection, "silence" leaves it open. */
    reply: undefined as ((path: string) => Reply | 'silence' | null | undefined) | undefined,
  };

  function defaultReply(path: string, body: Fields): Reply {
    if (path === '/transaction/initialize') {
      const data = { authorization_url: 'https://checkout.paystack.com/abc', access_code: 'abc', reference: body.reference };
      return { body: { status: true, data } };
    }
    if (path === '/v3/payments') return { body: { status: 'success', data: { link: 'https://checkout.flutterwave.com/pay/abc' } } };
    // Group 1 holds a Paystack reference, group 2 a Flutterwave id: "/v3/transactions/77/verify"
    // looks up "77". The choice of group also decides whether `status` is `true` or "success".
    const id = /^\/(?:transaction\/verify\/([^/]+)|v3\/transactions\/([^/]+)\/verify)$/.exec(path);
    const payment = payments.get(id?.[1] ?? id?.[2] ?? '');
    if (!payment) return { status: 404, body: { status: false } };
    return { body: { status: id?.[1] ? true : 'success', data: payment } };
  }

  const server = createServer(async (request, response) => {
    const path = request.url ?? '';
    const body = JSON.parse((await text(request)) || '{}') as Fields;
    // Recorded before the reply is chosen, so tests also see requests that are dropped or left
    // open.
    requests.push({ path, headers: request.headers, body });
    const override = state.reply?.(path);
    if (override === null) return request.socket.destroy();
    if (override === 'silence') return;
    const reply = override ?? defaultReply(path, body);
    response.writeHead(reply.status ?? 200).end(typeof reply.body === 'string' ? reply.body : JSON.stringify(reply.body));
  });
  // Port 0 lets the system pick a free port, which `address()` can tell only once the server
  // listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  // Must extend `state` itself: with a copy, the handler would not see a `reply` set later.
  return Object.assign(state, {
    payments,
    settings: {
      PAYSTACK_SECRET_KEY: PAYSTACK_KEY,
      PAYSTACK_API_BASE_URL: baseUrl,
      FLUTTERWAVE_SECRET_KEY: 'sk_test_flutterwave',
      FLUTTERWAVE_SECRET_HASH: FLUTTERWAVE_HASH,
      FLUTTERWAVE_API_BASE_URL: baseUrl,
    },
    /** Builds a signed Paystack webhook request. */
    paystackEvent: async (event: string, data: Fields) => {
      // The signature covers this exact text, so it must be sent unchanged, not serialized again.
      const body = JSON.stringify({ event, data });
      return { body, headers: { 'x-paystack-signature': await hmacHex('SHA-512', PAYSTACK_KEY, body) } };
    },
    flutterwaveEvent: (id: unknown, event = 'charge.completed') => ({
      body: { event, data: { id } },
      headers: { 'verif-hash': FLUTTERWAVE_HASH },
    }),
    stop: () => {
      // `close` waits for open connections, and a "silence" request would keep it waiting.
      server.closeAllConnections();
      return new Promise((closed) => server.close(closed));
    },
  });
}

/*
 * Tests the limits on request bodies, both through the whole app and by calling the body readers
 * directly. The app tests show which status a client gets for a given size, structure or
 * Content-Type. The direct tests show that a body is read and parsed once, then shared by later
 * readers, and that skipping the early check does not lift the limits.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { handleHttpRequest } from './http.ts';
import { checkBody, readBodyBytes } from './requestBody.ts';
import { readJson } from './router.ts';
import { createTestApp } from './testing/api.ts';

const MIB = 1024 * 1024;
const JSON_TYPE = 'application/json';
const FORM_TYPE = 'application/x-www-form-urlencoded';

describe('request bodies', () => {
  const { api, raw, person, env } = createTestApp();
  afterEach(() => vi.restoreAllMocks());

  // The limit is 20,000 bytes out of `{[,&`. The contacts use 10,001: four each, 1,999 commas
  // between them and two outer brackets. The empty objects use 20,002: 10,001 braces, 10,000
  // commas and one bracket.
  test.each([
    ['an empty JSON body', 200, JSON_TYPE, ''],
    ['a JSON array', 200, 'application/json; charset=utf-8', '[1]'],
    ['2,000 contacts', 200, JSON_TYPE, JSON.stringify({ contacts: Array(2000).fill({ name: 'Ada', phones: ['0801', '0802'] }) })],
    ['a bare JSON value', 400, JSON_TYPE, '1'],
    ['truncated JSON', 400, 'Application/JSON', '{"a":'],
    ['a form with 20,001 fields', 413, FORM_TYPE, 'a&'.repeat(20_001)],
    ['10,001 empty objects', 413, JSON_TYPE, JSON.stringify(Array(10_001).fill({}))],
    ['deep nesting declared as a file upload', 413, 'multipart/form-data; boundary=x', '['.repeat(20_001)],
  ])('%s gets %i', async (_, status, type, body) => {
    const response = await raw('POST /api/health', { headers: { 'Content-Type': type }, body });
    expect(response.status).toBe(status);
    if (status !== 200) expect(await response.text()).toBe(status === 400 ? 'Bad Request' : 'Payload Too Large');
  });

  // The limits are inclusive, so one byte more is refused. The 401 shows that a body of 15 MiB got
  // past the size check and failed only for lack of a session.
  test.each([
    ['POST /api/health', MIB, 200],
    ['POST /api/health', MIB + 1, 413],
    ['PUT /api/auth/profile', 15 * MIB, 401],
    ['PUT /api/auth/profile', 15 * MIB + 1, 413],
  ])('%s with %i bytes, which may be inline media only in a profile, gets %i', async (line, size, status) => {
    expect((await raw(line, { body: 'x'.repeat(size) })).status).toBe(status);
  });

  // Sixteen chunks of 64 KiB make exactly 1 MiB, so the 17th is over. Twenty chunks of 1,000
  // commas reach exactly 20,000, so the 21st is over.
  test.each([
    ['size', 'x'.repeat(MIB / 16), 17],
    ['structure', ','.repeat(1000), 21],
  ])('an endless body without Content-Length is cut off by its %s', async (_, chunk, expectedReads) => {
    let reads = 0;
    // Never closes the stream, so only a limit can end the reading.
    const pull = (controller: ReadableStreamDefaultController) => {
      reads++;
      controller.enqueue(new TextEncoder().encode(chunk));
    };
    // A `highWaterMark` of 0 stops the stream from pulling ahead, so `reads` equals the chunks
    // asked for. A stream body requires `duplex: 'half'`.
    const init = { method: 'POST', body: new ReadableStream({ pull }, { highWaterMark: 0 }), duplex: 'half' };
    const response = await handleHttpRequest(new Request('http://app.test/api/auth/login', init), env);
    expect([response.status, reads]).toEqual([413, expectedReads]);
  });

  test('JSON is parsed once, and its exact bytes stay available for signatures', async () => {
    // The odd spacing, the non-ASCII key and the final newline would not all survive parsing and
    // serializing again.
    const body = '{ "é" : 1 }\n';
    const request = new Request('http://app.test/', { method: 'POST', headers: { 'Content-Type': JSON_TYPE }, body });
    const parse = vi.spyOn(JSON, 'parse');
    await checkBody(request, '/api/webhooks/paystack');
    expect(await readJson(request)).toEqual({ é: 1 });
    // Filtered by text, so that unrelated `JSON.parse` calls do not count.
    expect(parse.mock.calls.filter(([text]) => text === body)).toHaveLength(1);
    expect(await readBodyBytes(request)).toEqual(new TextEncoder().encode(body));
  });

  test('the limits also apply if a route parses the body of an upload path', async () => {
    const request = new Request('http://app.test/', { method: 'POST', body: '['.repeat(20_001) });
    await checkBody(request, '/api/posts/upload');
    // The early check leaves an upload's stream unread for its route. `readJson` then reads it
    // through the same limits, and 20,001 brackets are one too many.
    expect(request.bodyUsed).toBe(false);
    await expect(readJson(request)).rejects.toMatchObject({ status: 413 });
  });

  test('broken JSON under another Content-Type is a 400 that does not quote the body', async () => {
    const { token } = await person('ada');
    // Without a declared JSON type the early check does not parse the body, so the error comes
    // from the route, in the envelope instead of as plain text.
    for (const line of ['POST /api/auth/login', 'POST /api/wallet/pin/verify']) {
      const { status, error } = await api(line, { token, body: '{"password": secret' });
      expect([status, error?.message]).toEqual([400, 'The request body is not valid JSON.']);
    }
  });
});
